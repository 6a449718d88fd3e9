#include "testing/interlocks.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <sstream>
#include <vector>

#include "core/firing/bullet_emmiter.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"
#include "engine/scene/scene.h"
#include "testing/pieces.h"
#include "testing/rounds.h"
#include "testing/survey.h"

namespace {

struct Rule {
    const DetailController* part;
    std::string leg;  // on which it is asked, if it is about one
    std::string about;
    std::function<bool()> holds;
    const RuleField* field = nullptr;  // that the weapon's game has filled in
    // The answer is another one as soon as the part is really on that leg.
    bool isOtherThere = false;
};

class Interlocks {
public:
    Interlocks(Scene& itsScene, DetailController& itsTrigger, const std::vector<ClipMove>& howFilled)
        : scene(itsScene), game(*scene.findOne<GameController>()), trigger(itsTrigger), filling(howFilled) {
        for (DetailController* part : game.details) {
            if (part->object->tag == "bulletShell") continue;
            addRules(*part);
            std::ranges::move(piecesOf(*part), std::back_inserter(pieces));
        }
        std::ranges::stable_sort(pieces, {}, &Piece::name);
        pieces.push_back(sideOf(game));
        pieces.push_back(modeOf(game));
    }

    std::string tell() {
        const std::string whatStepsWant = steps();
        const Survey ofRules = surveyRules();
        const std::string whatFires = firing();
        takeHoldOfAll();
        return "# Written by tools/interlocks. README.md tells how to read it.\n\n" + whatFires + "\n" +
               rulesOfParts(ofRules) + "\n" + whatStepsWant;
    }

private:
    // ---- What a part's table, its fields and the game say of it ----

    void addRules(DetailController& part) {
        const Legs& legs = part.way();
        std::map<std::string, int> known;
        const auto add = [&](const std::string& leg, std::string about, std::function<bool()> holds) {
            const int count = ++known[leg + " " + about];
            if (count > 1) about += " (" + std::to_string(count) + ")";
            rules.push_back({&part, leg, about, std::move(holds)});
        };
        for (const Transition& way : legs.transitions()) {
            const Leg& from = *legs.at(way.from);
            add(from.name, "-> " + legs.at(way.to)->name, [&part, &legs, &way, &from] {
                const bool isShare = way.place == Transition::lessThan || way.place == Transition::moreThan;
                const float exit = isShare ? way.fraction : way.place == Transition::end ? 1 : 0;
                const Legs::Imagining there(legs, {&from, exit});
                const bool wasHeld = std::exchange(part.touchedDown, true);
                const bool isAllowed = legs.isAllowed(way);
                part.touchedDown = wasHeld;
                return isAllowed;
            });
        }
        for (const Leg& leg : legs.all()) {
            for (const Leg::Stop& stop : leg.stops) {
                add(leg.name, stop.isRear ? "onwards" : "back", [&legs, &stop, &leg] {
                    const Legs::Imagining there(legs, {&leg, *stop.fraction});
                    return !stop.when();
                });
            }
            add(leg.name, "taken", [this, &part, &legs, &leg] {
                const Legs::Imagining there(legs, {&leg, 0});
                return game.hindrancesFor(part) == 0;
            });
        }
        if (legs.isEmpty()) add("", "taken", [this, &part] { return game.hindrancesFor(part) == 0; });
        add("", "turned on", [&part] { return part.heldUp().empty(); });
        for (const RuleField* field : part.rules())
            rules.push_back({&part, "", field->name, [field] { return field->holds(); }, field});
    }

    Survey surveyRules() {
        Survey survey = newSurvey();
        begin(GameController::firing);
        lookAround(survey);
        const TutorialAnimationController& tutor = *game.tutor_animation;
        for (const std::vector<ClipMove>& moves : {tutor.clipToFire().moves, filling}) {
            for (const ClipMove& move : moves) {
                lead(move);
                lookAround(survey);
            }
        }
        begin(GameController::detaching);
        lookAround(survey);
        for (const TutorClip& clip : tutor.detachingClips()) {
            play(clip);
            lookAround(survey);
        }
        return survey;
    }

    std::string rulesOfParts(const Survey& survey) const {
        // What is the same for several legs and rules of a part is said once.
        std::map<std::pair<std::string, std::string>, std::map<std::string, std::set<std::string>>> alike;
        for (size_t i = 0; i < rules.size(); ++i) {
            const Rule& rule = rules[i];
            const std::string& name = rule.part->object->name;
            std::string causes = survey.causesOf(i, rule.field ? "" : name);
            if (rule.isOtherThere)
                causes += std::string(causes.empty() ? "" : "; ") + "not so once it is there";
            if (causes.empty() && rule.about.starts_with("->")) causes = "always";
            const bool isUnused = rule.field && (causes == "never" || !rule.field->isObeyed());
            if (!causes.empty() && !isUnused) alike[{name, causes}][rule.about].insert(rule.leg);
        }
        std::vector<std::string> lines;
        for (const auto& [one, abouts] : alike) {
            std::string line;
            for (const auto& [about, legs] : abouts) {
                line += line.empty() ? " " : "; ";
                for (const std::string& leg : legs)
                    line += (leg == *legs.begin() ? "" : ", ") + leg;
                line += (legs.begin()->empty() ? "" : " ") + about;
            }
            lines.push_back(one.first + line + ": " + one.second + "\n");
        }
        std::ranges::sort(lines);
        return joined(lines);
    }

    Survey::Answers ask() const {
        Survey::Answers answers;
        for (const Rule& rule : rules)
            answers.push_back(rule.holds());
        return answers;
    }

    // Ask as things are, and with each of them elsewhere. What a rule asks besides is seen only from where it
    // holds, or where just that is missing: so look around from there, too.
    void lookAround(Survey& survey) {
        game.gameState = GameController::waiting_start;  // what is moved about here is no step
        const std::vector<size_t> places = placesNow();
        for (const Elsewhere& there : lookFrom(survey)) {
            if (!tellsMore(there.answers)) continue;
            const auto putBack = remember(pieces[there.piece].part);
            pieces[there.piece].places[there.place].take();
            lookFrom(survey, &pieces[there.piece]);
            pieces[there.piece].places[places[there.piece]].take();
            putBack();
        }
    }

    struct Elsewhere {
        size_t piece, place;
        Survey::Answers answers;
    };

    // Whether a rule has an answer there that it had nowhere yet from where it was looked around.
    bool tellsMore(const Survey::Answers& answers) const {
        for (size_t rule = 0; rule < answers.size(); ++rule)
            if (!lookedWhen[answers[rule]].empty() && !lookedWhen[answers[rule]][rule]) return true;
        return false;
    }

    // That one has been moved aside, and stays there.
    std::vector<Elsewhere> lookFrom(Survey& survey, const Piece* aside = nullptr) {
        std::vector<Elsewhere> all;
        const std::vector<size_t> places = placesNow();
        Survey::Answers usual = ask();
        for (const bool answer : {false, true}) {
            lookedWhen[answer].resize(usual.size());
            for (size_t rule = 0; rule < usual.size(); ++rule)
                if (usual[rule] == answer) lookedWhen[answer][rule] = true;
        }
        survey.lookAt(places, usual, aside);
        for (size_t i = 0; i < pieces.size(); ++i) {
            if (aside && pieces[i].part == aside->part) continue;
            const auto putBack = remember(pieces[i].part);
            for (size_t place = 0; place < pieces[i].places.size(); ++place) {
                if (place == places[i]) continue;
                pieces[i].places[place].take();
                const Survey::Answers answers = ask();
                survey.lookAgain(i, place, answers);
                all.push_back({i, place, answers});
                for (size_t rule = 0; rule < rules.size(); ++rule) {
                    const bool isThere = pieces[i].kind == Piece::onLegs &&
                                         rules[rule].part == pieces[i].part &&
                                         rules[rule].leg == pieces[i].part->way().current().name;
                    if (isThere && answers[rule] != usual[rule]) rules[rule].isOtherThere = true;
                }
            }
            pieces[i].places[places[i]].take();
            putBack();
            // Some remember what has been done to them.
            const Survey::Answers left = ask();
            if (left != std::exchange(usual, left)) survey.lookAt(places, usual, aside);
        }
        return all;
    }

    // ---- What becomes of it when it is loaded and fired ----

    std::string firing() {
        Survey survey = newSurvey();
        begin(GameController::firing);
        const Survey::Answers usual = fire();
        const std::vector<size_t> places = placesNow();
        survey.lookAt(places, usual);
        for (size_t i = 0; i < pieces.size(); ++i) {
            if (pieces[i].kind != Piece::onLegs) continue;
            for (size_t place = 0; place < pieces[i].places.size(); ++place) {
                if (place == places[i]) continue;
                begin(GameController::firing);
                survey.lookAgain(i, place, fire(&pieces[i], place));
            }
        }
        std::string all;
        const char* const events[] = {"loading chambers a round", "the trigger fires", "the trigger fires on",
                                      "a shot chambers the next round"};
        for (size_t i = 0; i < std::size(events); ++i) {
            const std::string causes = survey.causesOf(i);
            all += std::string(events[i]) + ": " + (causes.empty() ? "always" : causes) + "\n";
        }
        return all;
    }

    // Load it as its scene says, and pull the trigger, with that piece in that place.
    Survey::Answers fire(const Piece* piece = nullptr, size_t place = 0) {
        constexpr int kCloses = 20;  // steps
        constexpr int kPull = 50;
        if (piece) piece->places[place].take();
        for (const ClipMove& move : game.tutor_animation->clipToFire().moves) {
            lead(move);
            run(kCloses);
        }
        const auto* cartridge = game.BulletEmmiterObj;
        const auto isChambered = [&] {
            return cartridge && cartridge->state == BulletEmmiter::zatvor && !cartridge->isFired;
        };
        const bool isLoaded = isChambered();
        if (piece && piece->now() != place) piece->places[place].take();
        trigger.touchedDown = true;
        run(kPull);
        trigger.onTouchUp();
        const int shots = countShots(scene);
        return {isLoaded, shots > 0, shots > 1, shots > 0 && isChambered()};
    }

    // By small steps, as a hand does.
    void lead(const ClipMove& move) {
        constexpr int kSteps = 8;
        DetailController& part = *move.part;
        const Legs& legs = part.way();
        const std::vector<Legs::Place> ahead = legs.wayTo(legs.place(), move.leg, move.fraction);
        part.touchedDown = true;
        for (size_t i = 1; i < ahead.size(); ++i) {
            const Legs::Place& to = ahead[i];
            const float from = ahead[i - 1].leg == to.leg ? ahead[i - 1].fraction : to.fraction;
            const int count = from == to.fraction ? 1 : kSteps;
            for (int step = 1; step <= count; ++step) {
                put(part, *to.leg,
                    glm::mix(from, to.fraction, static_cast<float>(step) / static_cast<float>(count)));
                run(1);
            }
        }
        part.onTouchUp();
    }

    // Some fields matter only to a hand, or to a loose cartridge.
    void takeHoldOfAll() {
        begin(GameController::firing);
        for (const DetailController* part : game.details) {
            const Legs& legs = part->way();
            if (part->object->tag == "bulletShell")
                std::ranges::for_each(legs.transitions(),
                                      [&](const Transition& way) { legs.isAllowed(way); });
        }
        for (const Piece& piece : pieces) {
            if (!piece.part || std::ranges::all_of(piece.part->rules(), &RuleField::isObeyed)) continue;
            for (const Piece::Place& place : piece.places) {
                place.take();
                piece.part->touchedDown = true;
                run(1);
                piece.part->onTouchUp();
            }
        }
    }

    // ---- What is right in which step ----

    std::string steps() {
        std::map<std::string, std::string> all;
        for (const bool isDetaching : {true, false}) {
            begin(isDetaching ? GameController::detaching : GameController::attaching);
            const auto clips = game.tutor_animation->clipsFor(isDetaching);
            std::map<std::string, std::string> last;
            std::map<std::string, std::string> told;
            const int count = game.stepsOf(isDetaching).count();
            for (int step = 1; step <= count + 1; ++step) {
                if (static_cast<size_t>(step) <= clips.size()) play(clips[static_cast<size_t>(step - 1)]);
                game.gameState = GameController::waiting_start;
                game.progress_step = step - 1;
                for (const auto& [piece, places] : rightIn(step)) {
                    std::string& before = last.try_emplace(piece, "anywhere").first->second;
                    if (before == places || (step > count && places == "anywhere")) continue;
                    told[piece] += (step > count ? " to win" : ' ' + std::to_string(step)) + ' ' + places;
                    before = places.substr(0, places.find('*'));
                }
            }
            for (const auto& [piece, places] : told)
                all[piece] += (isDetaching ? "; taken apart" : "; put together") + places;
        }
        std::string lines;
        for (const auto& [piece, places] : all)
            lines += piece + " in steps: " + places.substr(2) + "\n";
        return lines;
    }

    // Where each part has to stand in that step, if that matters; with a star where its coming there does the
    // step.
    std::map<std::string, std::string> rightIn(int step) {
        const std::vector<Condition> wanted = game.wantedInNextStep();
        const Steps& all = game.stepsOf(game.isDetachingGame());
        const Survey names = newSurvey();
        std::map<std::string, std::string> found;
        for (size_t i = 0; i < pieces.size(); ++i) {
            const Piece& piece = pieces[i];
            if (piece.kind == Piece::other) continue;
            const size_t before = piece.now();
            const auto putBack = remember(piece.part);
            std::vector<Survey::Answers> answers;
            std::vector<bool> counts;
            int stood = DetailController::stateless;
            for (const Piece::Place& place : piece.places) {
                place.take();
                Survey::Answers& here = answers.emplace_back();
                for (const Condition& one : wanted)
                    here.push_back(one());
                const auto done = all.completedBy(*piece.part, std::exchange(stood, piece.part->standing()));
                counts.push_back(std::ranges::count(done, step) > 0);
            }
            piece.places[before].take();
            putBack();
            std::vector<bool> fits(answers.size(), true);
            for (size_t one = 0; one < wanted.size(); ++one) {
                const auto isRight = [one](const Survey::Answers& here) { return here[one]; };
                if (std::ranges::none_of(answers, isRight)) continue;  // another one doesn't stand right
                for (size_t place = 0; place < fits.size(); ++place)
                    fits[place] = fits[place] && answers[place][one];
            }
            const bool matters = std::ranges::count(fits, false) > 0;
            std::string& told = found[piece.name];
            told = matters ? names.namesOf(i, fits) : "anywhere";
            if (std::ranges::count(counts, true) == 0) continue;
            const bool isRight =
                std::ranges::equal(counts, fits, [](bool does, bool fit) { return !does || fit; });
            told += isRight ? "*" : ", wrong at " + names.namesOf(i, counts);
        }
        return found;
    }

    // ---- Moving about ----

    void begin(GameController::GameMode mode) {
        game.StartGame(mode);
        wait(1);
    }
    void wait(int count) {
        for (int i = 0; i < count; ++i)
            scene.step();
    }

    // Only its parts: nothing falls, and nothing is drawn.
    void run(int count) {
        for (int i = 0; i < count; ++i)
            game.frameUpdate();
    }

    // What it shows, done at once.
    void play(const TutorClip& clip) {
        constexpr int kSettling = 10;
        for (const ClipMove& move : clip.moves) {
            const Legs& legs = move.part->way();
            const std::vector<Legs::Place> ahead = legs.wayTo(legs.place(), move.leg, move.fraction);
            if (ahead.empty()) continue;
            put(*move.part, *ahead.back().leg, ahead.back().fraction);
            if (auto* body = move.part->object->get<RigidBody>())
                body->setKinematic(false);  // no hand holds it
        }
        wait(kSettling);
    }

    std::vector<size_t> placesNow() const {
        std::vector<size_t> places;
        for (const Piece& piece : pieces)
            places.push_back(piece.now());
        return places;
    }

    Survey newSurvey() const {
        std::vector<Survey::Thing> things;
        for (const Piece& piece : pieces) {
            Survey::Thing& thing = things.emplace_back();
            thing.name = piece.name;
            for (const Piece::Place& place : piece.places)
                thing.places.push_back(place.name);
        }
        return Survey(things);
    }

    static std::string joined(const std::vector<std::string>& lines) {
        std::string all;
        for (const std::string& line : lines)
            all += line;
        return all;
    }

    Scene& scene;
    GameController& game;
    DetailController& trigger;
    const std::vector<ClipMove> filling;
    std::vector<Piece> pieces;
    std::vector<Rule> rules;
    // By the answer, and then by the rule: things have been moved about from where it had that.
    std::vector<bool> lookedWhen[2];
};

// What each says; one for several rules, as "bolt attached, comingOut taken; canLeave", for each of them.
std::map<std::string, std::string> linesOf(const std::string& table) {
    std::map<std::string, std::string> lines;
    std::istringstream text(table);
    for (std::string line; std::getline(text, line);) {
        const size_t end = line.find(": ");
        if (end == std::string::npos) continue;
        const std::string part = line.substr(0, line.find(' '));
        std::istringstream rules(line.substr(part.size(), end - part.size()));
        for (std::string rule; std::getline(rules >> std::ws, rule, ';');) {
            const size_t lastComma = rule.rfind(", ");
            const size_t about = lastComma == std::string::npos ? 0 : rule.find(' ', lastComma + 2);
            std::istringstream legs(rule.substr(0, about));
            for (std::string leg; std::getline(legs >> std::ws, leg, ',');)
                lines[part + " " + leg + rule.substr(about)] = line.substr(end + 2);
            if (about == 0) lines[part + " " + rule] = line.substr(end + 2);
        }
    }
    return lines;
}

// Those causes that aren't among the others.
std::string besides(const std::string& causes, const std::string& others) {
    std::string own;
    std::istringstream text(causes);
    for (std::string cause; std::getline(text >> std::ws, cause, ';');) {
        if (("; " + others + ";").find("; " + cause + ";") == std::string::npos)
            own += (own.empty() ? "" : "; ") + cause;
    }
    return own.empty() ? "nothing more" : own;
}

}  // namespace

std::string interlocksOf(Scene& scene, DetailController& trigger, const std::vector<ClipMove>& filling) {
    return Interlocks(scene, trigger, filling).tell();
}

std::string unobeyedRules(Scene& scene) {
    std::string all;
    for (const DetailController* part : scene.findOne<GameController>()->details) {
        for (const RuleField* rule : part->rules())
            if (rule->isSaid() && !rule->isObeyed()) all += "\n" + part->object->name + ": " + rule->name;
    }
    return all;
}

std::string differences(const std::string& before, const std::string& now) {
    const std::map<std::string, std::string> old = linesOf(before);
    const std::map<std::string, std::string> current = linesOf(now);
    std::set<std::string> all;
    for (const auto* lines : {&old, &current})
        for (const auto& [rule, causes] : *lines)
            all.insert(rule);
    std::string told;
    for (const std::string& rule : all) {
        const auto was = old.find(rule);
        const auto is = current.find(rule);
        const std::string causesBefore = was == old.end() ? "" : was->second;
        const std::string causes = is == current.end() ? "" : is->second;
        if (causes == causesBefore) continue;
        told += "\n" + rule + "\n    was so: " + besides(causesBefore, causes) +
                "\n    is now: " + besides(causes, causesBefore);
    }
    return told;
}

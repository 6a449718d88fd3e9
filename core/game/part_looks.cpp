/*
 * Turns the scene's lines about looks into rules, each with three materials and a question, and
 * paints the parts by them at each physics step. read() takes a line to pieces, builds the
 * question from its words and files one rule for each named part; with "when passed" it hands the
 * rule to a DetailIntersectCtrl instead. It finds the game by itself, so it doesn't rely on
 * sceneStart(). Painting goes in layers, of which the later one wins: old veils solid, then the
 * rules that hold, then the present veils clear.
 */
#include "core/game/part_looks.h"

#include <algorithm>
#include <cmath>

#include "core/game/clip_player.h"
#include "core/game/detail_intersect_ctrl.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/followers/coil.h"
#include "core/parts/legs.h"
#include "engine/scene/scene.h"

COMPONENT(PartLooks);

namespace {

// There is at least one piece, so callers may use pieces[0] unchecked: a text without the
// separator comes back whole. Two separators in a row leave an empty piece between them.
std::vector<std::string> split(const std::string& text, const std::string& at) {
    std::vector<std::string> pieces;
    size_t begin = 0;
    for (size_t end; (end = text.find(at, begin)) != std::string::npos; begin = end + at.size())
        pieces.push_back(text.substr(begin, end - begin));
    pieces.push_back(text.substr(begin));
    return pieces;
}

int depth(const Object* object) {
    return object->parent() ? 1 + depth(object->parent()) : 0;
}

// Only children are checked for being parts, ghosts or coils, so it can start at a part. One that
// is left out takes all beneath it along.
void gatherViews(const Object& object, std::vector<ModelView*>& views) {
    if (auto* view = object.get<ModelView>()) views.push_back(view);
    for (const Object* child : object.allChildren()) {
        if (!child->get<DetailController>() && !child->get<Ghost>() && !child->get<Coil>())
            gatherViews(*child, views);
    }
}

}  // namespace

void PartLooks::read(const std::string& parts, const std::string& said, const Complaint& report) {
    constexpr std::string_view kPassed = " when passed";
    game = object->scene().findOne<GameController>();
    game->describeOnce();
    Look look;
    // The order of these cuts is the grammar: `while` comes after `for`, and both after the look.
    // From `faint for "case out" while lid open` the first cut takes "lid open", the second the
    // quoted step, and "faint" is left. Both questions must hold.
    std::vector<std::string> pieces = split(said, " while ");
    if (pieces.size() > 1) look.when = oneHolds(pieces[1], report);
    pieces = split(pieces[0], " for ");
    if (pieces.size() > 1) look.when = look.when && oneIsNext(pieces[1], report);
    std::string levels = pieces[0];
    const bool isPassed = levels.ends_with(kPassed);
    if (isPassed) levels.resize(levels.size() - kPassed.size());
    pieces = split(levels, " ");
    if (pieces.size() != 1 && pieces.size() != 3)
        return report("wants one look for all x-ray levels, or three: solid clear clear");
    // One word serves all three levels. Two words, or more than three, have been turned down
    // above, before any rule was filed.
    for (size_t level = 0; level < 3; ++level)
        look.levels[level] = material(pieces[pieces.size() == 1 ? 0 : level], report);
    // Without x-rays it still has to look like the weapon, of which one part is made of glass.
    Material*& asDrawn = look.levels[0];
    // So a lone "clear" ends as smokedGlass, clear, clear, while "solid clear clear" stays as it
    // is. The reference makes the change land in look.levels.
    if (!isPassed && (asDrawn == game->transparentMaterial || asDrawn == game->transparentMaterial2))
        asDrawn = findMaterial("smokedGlass");

    // All names share the look, and only its part changes. A name that isn't found is reported,
    // and the others still get theirs.
    for (const std::string& name : split(parts, ", ")) {
        look.part = object->scene().find(name);
        if (!look.part) {
            report("nothing here is called '" + name + "'");
        } else if (isPassed && !look.part->get<ModelView>()) {
            report("'" + name + "' has no 'shape' that could be seen through");
        } else if (isPassed) {
            seeThrough(look);
        } else {
            add(look);
        }
    }
}

Material* PartLooks::material(const std::string& word, const Complaint& report) const {
    if (word == "solid") return game->solidMaterial;
    if (word == "clear") return game->transparentMaterial;
    if (word == "faint") return game->transparentMaterial2;
    if (word == "unseen") return findMaterial("unseen");
    report("there is no look called '" + word + "': it is solid, clear, faint or unseen");
    return nullptr;
}

// "magazine out" or "magazine in", with the quotation marks
Question PartLooks::oneIsNext(const std::string& steps, const Complaint& report) const {
    std::vector<std::string> all = split(steps, " or ");
    // By reference, since the quotation marks are taken off in place: the question below compares
    // bare names.
    for (std::string& step : all) {
        if (step.size() > 2 && step.front() == '"' && step.back() == '"') {
            step = step.substr(1, step.size() - 2);
        } else {
            report("wants a step's name in quotation marks, not " + step);
            continue;
        }
        // It is enough that one of the two lists of steps knows the name; 0 stands for not found.
        if (game->stepsOf(true).numberOf(step) == 0 && game->stepsOf(false).numberOf(step) == 0)
            report("there is no step called '" + step + "'");
    }
    // The names are copied because the question is asked long after this call. It holds `this`
    // too, so it must not outlive the component.
    return Question([this, all] {
        return std::any_of(all.begin(), all.end(), [&](const auto& step) { return game->isNext(step); });
    });
}

Question PartLooks::oneHolds(const std::string& said, const Complaint& report) const {
    // `or` is cut first, so `and` binds closer: "a in and b off or c in" holds with c in alone.
    // There are no brackets. The sum starts from never, the product from an empty question, which
    // therefore has to count as yes.
    Question one = never;
    for (const std::string& together : split(said, " or ")) {
        Question all;
        for (const std::string& state : split(together, " and "))
            all = all && holds(state, report);
        one = one || all;
    }
    return one;
}

// "part off", "part not in", "part open", "firing", "not firing", "guided", "turnedOver"
Question PartLooks::holds(const std::string& said, const Complaint& report) const {
    // Read from the end: the state, then perhaps "not", then the name. "case not in" gives "in",
    // negated, and leaves "case"; "not firing" leaves nothing, which makes it a state of the game.
    // A name of two words leaves too many and is reported.
    std::vector<std::string> words = split(said, " ");
    const std::string state = words.back();
    words.pop_back();
    const bool isNegated = !words.empty() && words.back() == "not";
    if (isNegated) words.pop_back();
    Question isSo;
    if (words.empty() && state == "firing") {
        isSo = game->isFiringGame;
    } else if (words.empty() && state == "guided") {
        isSo = game->isGuided;
    } else if (words.empty() && state == "turnedOver") {
        isSo = game->isTurnedOver;
    } else if (words.size() == 1) {
        isSo = stands(words[0], state, report);
    } else {
        report("'" + said + "' tells no state of a part: \"cover off\", \"cover not in\", \"lever open\"");
    }
    return isNegated ? !isSo : isSo;
}

Question PartLooks::stands(const std::string& name, const std::string& state, const Complaint& report) const {
    const Object* named = object->scene().find(name);
    const auto* part = named ? named->get<DetailController>() : nullptr;
    if (!part) {
        report("there is no part called '" + name + "'");
        return {};
    }
    // These two words come before the legs, so a leg called "off" or "in" can't be asked for by
    // its name.
    if (state == "off") return off(part);
    if (state == "in") return in(part);
    const Leg* leg = part->way().at(state);
    if (!leg) report("'" + name + "' has no leg called '" + state + "'");
    return is(part, leg ? leg->state : 0);
}

// Parts that are named one after the other, as bolt and carrier are, get tints far from each other.
float PartLooks::tintOf(const Object* part) const {
    // Tints lie from -1 to just under 1. The first look gets 0; with one look known, 0.5 + 0.618 =
    // 1.118 keeps 0.118 and gives about -0.76; with two it is about 0.47. A part that has a look
    // already keeps its tint for further ones.
    constexpr float kGoldenSection = 0.618034f;
    const auto known = std::ranges::find(looks, part, &Look::part);
    if (known != looks.end()) return known->tint;
    const float turns = 0.5f + kGoldenSection * static_cast<float>(looks.size());
    return 2 * (turns - std::floor(turns)) - 1;
}

void PartLooks::add(Look look) {
    look.tint = tintOf(look.part);
    const auto liesDeeper = [](const Look& one, const Look& other) {
        return depth(one.part) < depth(other.part);
    };
    // A look may also name a child that is no part, which its parent's look paints as well, so the
    // deeper one has to come later. At equal depth upper_bound puts the new one last, which keeps
    // the scene's order for several looks of one part.
    const auto place = std::upper_bound(looks.begin(), looks.end(), look, liesDeeper);
    looks.insert(place, std::move(look));
}

void PartLooks::seeThrough(Look look) {
    auto* hint = object->scene().create("seenThrough", look.part)->add<DetailIntersectCtrl>();
    hint->shown = look.part;
    hint->matSolid = game->solidMaterial;
    // Only the first level is used, and read() has left it as it was said, without smoked glass.
    // This look never gets into `looks`, so physicsUpdate() doesn't paint it.
    hint->matTransparent = look.levels[0];
    hint->when = std::move(look.when);
}

void PartLooks::sceneStart() {
    game = object->scene().findOne<GameController>();
    veils = std::make_unique<Veils>(*game);
}

void PartLooks::setLook(const Object& part, Material* material, float tint) {
    // Gathered at the first painting of a part and kept, until physicsUpdate() drops them all
    // because the scene has changed.
    const auto [found, isNew] = views.try_emplace(&part);
    if (isNew) gatherViews(part, found->second);
    for (ModelView* view : found->second) {
        view->material = material;
        view->tint = tint;
    }
}

void PartLooks::physicsUpdate() {
    if (changes != object->scene().changes()) views.clear();
    changes = object->scene().changes();
    // The veils of the step before are reset ahead of watch(), while they are still known.
    // Otherwise one that hides nothing any more would stay clear, unless a rule happened to paint
    // it.
    for (Object* veil : veils->now())
        setLook(*veil, game->solidMaterial, 0);
    veils->watch();
    // Where several looks of a part hold, each paints over the one before. Where none holds, the
    // part keeps what it was painted with last.
    for (const Look& look : looks) {
        if (look.when()) {
            setLook(*look.part, look.levels[static_cast<size_t>(game->transparentLevel)], look.tint);
        }
    }
    for (Object* veil : veils->now())
        setLook(*veil, game->transparentMaterial, 0);
}

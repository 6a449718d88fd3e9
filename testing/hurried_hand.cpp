#include "testing/hurried_hand.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <stdexcept>

#include "catalogue/game_start.h"
#include "core/firing/bullet_shell.h"
#include "core/game/clip_player.h"
#include "core/game/gui_controller.h"
#include "core/game/tutor_text.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/legs.h"
#include "core/parts/root_detail.h"
#include "engine/base/text.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "testing/finger.h"

namespace {

constexpr int kStepsASecond = 60;
constexpr float kSpeed = 600;      // pixels a second
constexpr float kShortest = 0.3f;  // seconds from a press until it lets go
constexpr float kTremble = 3;      // pixels
constexpr float kMostMissed = 20;  // pixels by which it lets go too early or too late
constexpr float kReading = 1;      // seconds between two things that it does
constexpr int kMostThings = 12;    // in one step
constexpr float kCell = 3;         // pixels between two points of a way

float lengthOf(const std::vector<Vec2>& way) {
    float length = 0;
    for (size_t i = 1; i < way.size(); ++i)
        length += glm::distance(way[i - 1], way[i]);
    return length;
}

// So many pixels along the way; past its end it goes straight on.
Vec2 pointOn(const std::vector<Vec2>& way, float travelled) {
    for (size_t i = 1; i < way.size(); ++i) {
        const float piece = glm::distance(way[i - 1], way[i]);
        if (travelled <= piece) return glm::mix(way[i - 1], way[i], travelled / piece);
        travelled -= piece;
    }
    constexpr size_t kHeading = 4;
    const Vec2 heading = way.back() - way[way.size() - std::min(way.size(), kHeading)];
    return glm::length(heading) > 0 ? way.back() + glm::normalize(heading) * travelled : way.back();
}

// It doesn't cut them.
float nextCorner(const std::vector<Vec2>& way, float travelled) {
    float length = 0;
    for (size_t i = 1; i + 1 < way.size(); ++i) {
        length += glm::distance(way[i - 1], way[i]);
        const bool isCorner =
            glm::dot(glm::normalize(way[i] - way[i - 1]), glm::normalize(way[i + 1] - way[i])) < 0.5f;
        if (isCorner && length > travelled) return length;
    }
    return std::numeric_limits<float>::max();
}

float distanceToPiece(Vec2 point, Vec2 from, Vec2 to) {
    const Vec2 piece = to - from;
    const float share = glm::clamp(glm::dot(point - from, piece) / glm::dot(piece, piece), 0.0f, 1.0f);
    return glm::distance(point, from + piece * share);
}

bool worksItselfOut(const DetailController& part) {
    const Legs& legs = part.way();
    const Leg* off = legs.at("detached");
    if (!off) return false;
    const std::vector<const Transition*> all = legs.route(legs.current().number, off->number);
    return !all.empty() && std::ranges::all_of(all, [&](const Transition* next) {
        return !legs.at(next->from)->heldSprings.empty();
    });
}

// A bolt may have to be drawn back twice.
int timesAsked(const TutorClip& clip, const DetailController& part) {
    int most = 1;
    for (const ClipMove& move : clip.moves) {
        const auto isSame = [&](const ClipMove& other) {
            return other.part == &part && other.leg == move.leg && other.fraction == move.fraction;
        };
        most = std::max(most, static_cast<int>(std::ranges::count_if(clip.moves, isSame)));
    }
    return most;
}

}  // namespace

HurriedHand::HurriedHand(Scene& itsScene, Manner itsManner)
    : scene(itsScene),
      game(*itsScene.findOne<GameController>()),
      eye(*itsScene.findOne<Camera>()),
      sight(itsScene.sight()),
      manner(itsManner) {}

void HurriedHand::look(Vec2 wanted) {
    // It comes round after some time, but not in the rhythm of anything else.
    const float turn = 2.4f * static_cast<float>(++looks);
    mouse = wanted + Vec2(std::cos(turn), std::sin(turn)) * kTremble;
    mouse = glm::clamp(mouse, Vec2(0), input().screen - 1.0f);
    if (input().left.down) input().mousePosition = mouse;
    passPicture();
}

// The mouse moves on evenly meanwhile, and counts whole pixels.
void HurriedHand::passPicture() {
    const int steps = kStepsASecond / manner.pictures;
    const Vec2 before = input().mousePosition;
    for (int i = 1; i <= steps; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(steps);
        input().mousePosition = glm::round(glm::mix(before, mouse, share));
        scene.step();
        input().endFrame();
    }
}

void HurriedHand::wait(float seconds) {
    const int pictures = static_cast<int>(seconds * static_cast<float>(manner.pictures));
    for (int i = 0; i < pictures; ++i)
        passPicture();
}

// A screw that works itself out is held until it is, or stops.
void HurriedHand::holdWhileOnItsWay(const GhostTrack::Way& way) {
    constexpr float kThere = 0.2f;  // of the way
    constexpr float kLongest = 3;   // seconds
    const Object& part = *way.part->object;
    const Vec3 end = way.poses.back().place;
    const float near = std::max(kThere * glm::distance(end, way.poses.front().place), kThere / 2);
    for (int i = 0; i < static_cast<int>(kLongest * static_cast<float>(manner.pictures)); ++i) {
        const Vec3 place = part.position();
        const Quat turn = part.rotation();
        passPicture();
        const bool isMoving =
            glm::distance(place, part.position()) > 1e-3f || angleBetween(turn, part.rotation()) > 1;
        if (!isMoving || glm::distance(end, part.position()) < near) return;
    }
}

void HurriedHand::holdWhileItMoves(const DetailController& part) {
    constexpr float kLongest = 5;  // seconds
    constexpr float kResting = 0.3f;
    int rested = 0;
    const auto pictures = static_cast<float>(manner.pictures);
    for (int i = 0; i < static_cast<int>(kLongest * pictures); ++i) {
        const Vec3 place = part.object->position();
        const Quat turn = part.object->rotation();
        passPicture();
        const bool isAtRest = same(place, part.object->position()) && same(turn, part.object->rotation());
        rested = isAtRest ? rested + 1 : 0;
        if (static_cast<float>(rested) > kResting * pictures) return;
    }
}

std::optional<HurriedHand::Grip> HurriedHand::seenAt(Vec2 screen, const DetailController& part,
                                                     bool isShownThrough) const {
    const Ray ray = eye.rayThrough(screen);
    if (!sight.meets(ray, *part.object)) return std::nullopt;
    if (isShownThrough) return Grip{screen, ray.at(*distanceTo(*part.object, ray))};
    for (const Sight::Seen& seen : sight.along(ray)) {
        const Object* thing = seen.object;
        while (thing && !thing->get<Ghost>() && !thing->get<DetailController>())
            thing = thing->parent();
        if (thing == part.object) return Grip{screen, ray.at(seen.distance)};
    }
    return std::nullopt;
}

std::vector<Vec2> HurriedHand::wayOf(Vec3 place, const GhostTrack::Way& way) const {
    const GhostTrack::Pose& first = way.poses.front();
    const Vec3 arm = glm::inverse(first.turn) * (place - first.place);
    std::vector<Vec2> points;
    size_t newPoints = 0;
    for (const GhostTrack::Pose& pose : way.poses) {
        const Vec2 point = Vec2(eye.toScreen(pose.place + pose.turn * arm));
        if (!points.empty() && glm::distance(point, points.back()) < kCell) continue;
        bool isNew = true;
        for (size_t i = 1; i < points.size(); ++i)
            isNew &= distanceToPiece(point, points[i - 1], points[i]) >= kCell * 0.9f;
        points.push_back(point);
        if (isNew) newPoints = points.size();
    }
    points.resize(newPoints);
    return points;
}

Box HurriedHand::seenRegion(const DetailController& part) const {
    return eye.toScreen(sight.boundsOf(*part.object));
}

// The points of a grid over that part of the screen where the part is seen.
std::vector<HurriedHand::Grip> HurriedHand::seenIn(const Box& region, const DetailController& part,
                                                   bool isShownThrough) const {
    constexpr int kCells = 20;
    std::vector<Grip> seen;
    for (int cell = 0; cell < kCells * kCells; ++cell) {
        const Vec2 share = (Vec2(cell % kCells, cell / kCells) + 0.5f) / static_cast<float>(kCells);
        const Vec2 point = Vec2(region.min) + Vec2(region.size()) * share;
        const bool isInPicture =
            glm::all(glm::greaterThan(point, Vec2(0))) && glm::all(glm::lessThan(point, input().screen));
        if (const auto grip = isInPicture ? seenAt(point, part, isShownThrough) : std::nullopt)
            seen.push_back(*grip);
    }
    return seen;
}

// The same, more closely where there are such points.
std::vector<HurriedHand::Grip> HurriedHand::seenClosely(const DetailController& part,
                                                        bool isShownThrough) const {
    constexpr float kMargin = 5;
    Box visible;
    for (const Grip& grip : seenIn(seenRegion(part), part, isShownThrough)) {
        visible.add(Vec3(grip.screen - kMargin, 0));
        visible.add(Vec3(grip.screen + kMargin, 0));
    }
    return visible.isEmpty() ? std::vector<Grip>() : seenIn(visible, part, isShownThrough);
}

// The part itself, or its catch where the ghosts show that.
const DetailController& HurriedHand::heldBy(const DetailController& part) const {
    for (const auto& object : scene.objects()) {
        const auto* ghost = object->isActive() ? object->get<Ghost>() : nullptr;
        const auto* hold = ghost ? ghost->of->get<DetailController>() : nullptr;
        if (hold && hold->handsOnTo() == &part && !game.refusalOf(part).empty()) return *hold;
    }
    return part;
}

// Where there is room around it, and there where the ghost goes farthest: a lever is pulled at its end.
std::optional<HurriedHand::Grip> HurriedHand::findGrip(const GhostTrack::Way& way) const {
    constexpr float kFingertip = 6;  // pixels
    constexpr float kFromMiddle = 0.1f;
    const DetailController& held = heldBy(*way.part);
    std::vector<Grip> seen = seenClosely(held, false);
    // Its ghost is seen through what hides it.
    const bool isShownThrough = seen.empty();
    if (isShownThrough) seen = seenClosely(held, true);
    if (seen.empty()) return std::nullopt;
    Vec2 middle(0);
    for (const Grip& grip : seen)
        middle += grip.screen / static_cast<float>(seen.size());
    const auto roomAround = [&](const Grip& grip) {
        return std::ranges::count_if(
            seen, [&](const Grip& other) { return glm::distance(grip.screen, other.screen) < kFingertip; });
    };
    std::ptrdiff_t mostRoom = 0;
    for (const Grip& grip : seen)
        mostRoom = std::max(mostRoom, roomAround(grip));
    std::optional<Grip> best;
    float most = 0;
    for (const Grip& grip : seen) {
        if (3 * roomAround(grip) < 2 * mostRoom) continue;
        const float value =
            lengthOf(wayOf(grip.place, way)) - kFromMiddle * glm::distance(grip.screen, middle);
        if (best && value <= most) continue;
        // Where another part takes the press the next one goes elsewhere.
        if (isShownThrough && game.mtCtrl->takenAt(grip.screen).part != &held) continue;
        best = grip;
        most = value;
    }
    return best;
}

std::string HurriedHand::follow(const GhostTrack::Way& way, const Grip& grip) {
    const std::string& name = way.part->object->name;
    const std::vector<Vec2> points = wayOf(grip.place, way);
    const float length = lengthOf(points);
    const float end = std::max(length + glm::clamp(length * manner.beyond, -kMostMissed, kMostMissed), 1.0f);
    const auto told = [](Vec2 point) {  // as pictures count, from the top
        return toText(std::round(point.x)) + "," + toText(std::round(input().screen.y - point.y));
    };
    story += "    " + name + ": pressed at " + told(points.front()) + ", led " + toText(std::round(end)) +
             " pixels to " + told(pointOn(points, end));
    input().left = {.down = true, .held = true};
    look(grip.screen);
    const DetailController* taken = game.mtCtrl->touchedDetail_1;
    const std::string trouble =
        taken == way.part || !taken ? "" : name + " is wanted, " + taken->object->name + " takes the touch; ";
    if (manner.holdsStill && taken == way.part && worksItselfOut(*taken)) {
        holdWhileItMoves(*taken);
        if (taken->way().current().isLoose) {
            story += " (it came off before, held still)";
            input().left = {.up = true};
            passPicture();
            return trouble;
        }
    }
    const float onePicture = std::min(kSpeed, end / kShortest) / static_cast<float>(manner.pictures);
    for (float travelled = 0; travelled < end;) {
        travelled = std::min({travelled + onePicture, end, nextCorner(points, travelled)});
        look(pointOn(points, travelled));
    }
    holdWhileOnItsWay(way);
    input().left = {.up = true};
    look(mouse);
    return trouble;
}

bool HurriedHand::hasCounted(int stepBefore) const {
    return game.progress_step > stepBefore || game.gameState == GameController::win;
}

std::string HurriedHand::doStep() {
    input() = Input();
    story.clear();
    const int step = game.progress_step;
    std::map<const DetailController*, std::vector<GhostTrack::Pose>> done;
    const bool isDetaching = game.gameMode == GameController::tutorial_detach;
    const TutorClip clip = game.tutor_animation->clipsFor(isDetaching)[static_cast<size_t>(step)];
    std::string trouble;
    for (int i = 0; i < kMostThings; ++i) {
        GhostTrack::Way way = GhostTrack(game).firstWay();
        if (!way.part) return trouble + "the ghosts show nothing more, but the step isn't done";
        std::optional<Grip> grip = findGrip(way);
        if (!grip) {
            story += "    turns the weapon over\n";
            game.FlipRootDetail();
            wait(kReading);
            way = GhostTrack(game).firstWay();
            grip = way.part ? findGrip(way) : std::nullopt;
            if (!grip) return trouble + "what is to be moved can't be seen from either side";
        }
        DetailController& part = *way.part;
        const std::string& name = part.object->name;
        const auto place = [&part] {
            const std::string at = toText(std::round(part.way().progress() * 100));
            return "on '" + part.way().current().name + "' at " + at + "%";
        };
        constexpr float kSamePlace = 0.1f;
        constexpr float kSameTurn = 8;
        std::vector<GhostTrack::Pose>& ends = done[&part];
        const Object& frame = *game.rootDetail->object;
        const Quat back = glm::inverse(frame.rotation());
        const GhostTrack::Pose end{back * (way.poses.back().place - frame.position()),
                                   back * way.poses.back().turn};
        const auto isSame = [&](const GhostTrack::Pose& other) {
            return glm::distance(end.place, other.place) < kSamePlace &&
                   angleBetween(end.turn, other.turn) < kSameTurn;
        };
        if (std::ranges::count_if(ends, isSame) >= timesAsked(clip, part))
            return trouble + name + " has to be moved again: it is " + place();
        ends.push_back(end);
        trouble += follow(way, *grip);
        wait(kReading);
        story += ", then it is " + place() + "\n";
        if (game.gameState == GameController::game_over)
            return trouble + "moving " + name + " ends the game" + game.refusalOf(step + 1);
        if (hasCounted(step)) return manner.looksOn && game.gameState != GameController::win ? lookOn() : "";
    }
    return trouble + "it takes no end";
}

std::string HurriedHand::lookOn() {
    constexpr float kLooksOn = 2.5f;  // seconds
    constexpr float kHardly = 8;      // pixels
    std::map<const Object*, Vec2> before;
    const auto seen = [this](const Object& thing) { return Vec2(eye.toScreen(solidBounds(thing).centre())); };
    for (const auto& thing : scene.objects()) {
        const bool isToSee = thing->get<DetailController>() || thing->get<BulletShell>();
        if (isToSee && thing->isActive() && !solidBounds(*thing).isEmpty())
            before[thing.get()] = seen(*thing);
    }
    wait(kLooksOn);
    std::string moved;
    for (const auto& [thing, place] : before) {
        const float way = glm::distance(seen(*thing), place);
        if (way > kHardly) moved += ", " + thing->name + " by " + toText(std::round(way)) + " pixels";
    }
    return moved.empty() ? moved : "nobody touches it, and it moves" + moved;
}

bool HurriedHand::click(const DetailController& part, int pictures) {
    constexpr int kCells = 6;
    constexpr float kLooksOn = 0.15f;
    const Box region = seenRegion(part);
    std::optional<Vec2> place;
    for (int cell = 0; cell < kCells * kCells && !place; ++cell) {
        const Vec2 share = (Vec2(cell % kCells, cell / kCells) + 0.5f) / static_cast<float>(kCells);
        const Vec2 point = Vec2(region.min) + Vec2(region.size()) * share;
        if (game.mtCtrl->takenAt(point, 0).part == &part && game.mtCtrl->takenAt(point).part == &part)
            place = point;
    }
    if (!place) return false;
    mouse = input().mousePosition = *place;
    input().left = {.down = true, .held = true};
    for (int i = 0; i < pictures; ++i)
        passPicture();
    input().left = {.up = true};
    passPicture();
    wait(kLooksOn);
    return true;
}

bool HurriedHand::doNextThing() {
    input() = Input();
    if (game.guiCtrl->txtTutorHelp->text == TutorText::toldToTurn()) {
        story += "    turns the weapon over, as it is told\n";
        game.FlipRootDetail();
        wait(kReading);
    }
    for (const bool isTurned : {false, true}) {
        if (isTurned) {
            story += "    turns the weapon over\n";
            game.FlipRootDetail();
            wait(kReading);
        }
        const GhostTrack::Way way = GhostTrack(game).firstWay();
        if (!way.part) return false;
        const std::optional<Grip> grip = findGrip(way);
        if (!grip) continue;
        follow(way, *grip);
        wait(kReading);
        story += "\n";
        return true;
    }
    return false;
}

std::vector<Slip> playHurriedly(const std::string& weapon) {
    constexpr struct {
        const char* name;
        HurriedHand::Manner manner;
    } kManners[] = {{"short", {.pictures = 30, .beyond = -0.07f, .looksOn = true}},
                    {"beyond", {30, 0.07f}},
                    {"short at 10 a second", {10, -0.07f}},
                    {"beyond at 10 a second", {10, 0.07f}},
                    {"held still", {30, 0.07f, true}}};
    std::vector<Slip> slips;
    for (const GameStartMode mode : {GameStartMode::tutorial_detach, GameStartMode::tutorial_attach}) {
        for (const auto& [name, manner] : kManners) {
            MainMenuState::gameStartMode = mode;
            Report report;
            const auto scene = loadScene(sceneFile(weapon + "_game"), report);
            if (!report.isClean()) throw std::runtime_error(report.toText());
            GameController& game = *scene->findOne<GameController>();
            Finger finger(*scene);
            HurriedHand hand(*scene, manner);
            const std::vector<TutorClip> clips =
                game.tutor_animation->clipsFor(mode == GameStartMode::tutorial_detach);
            for (size_t step = 0; step < clips.size(); ++step) {
                const std::string why = hand.doStep();
                if (why.empty()) continue;
                slips.push_back({clips[step].name, name, why, hand.whatItDid()});
                // Others have done it, and it goes on.
                finger.restart();
                for (size_t i = 0; i <= step; ++i)
                    finger.play(clips[i]);
                finger.wait(kStepsASecond);
                if (game.progress_step != static_cast<int>(step) + 1) break;
            }
        }
    }
    return slips;
}

#include "testing/weapon_test.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <random>
#include <set>
#include <stdexcept>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/firing/bullet_emmiter.h"
#include "core/game/clip_player.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/cylinder/cylinder.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "core/mechanisms/feeding/tube_magazine.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/audio/voices.h"
#include "engine/base/files.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/footprint.h"
#include "engine/scene/loader.h"
#include "engine/scene/rigid_body.h"
#include "engine/scene/scenes.h"
#include "engine/scene/sight.h"
#include "studio/studio.h"
#include "testing/aside.h"
#include "testing/ghost_track.h"
#include "testing/hurried_hand.h"
#include "testing/obedient_finger.h"
#include "testing/recording.h"
#include "testing/rounds.h"

namespace {

constexpr float kStickingOut = 0.03f;
constexpr float kRoomAroundPart = 0.1f;
constexpr int kLongPull = 120;
constexpr int kShortPull = 45;  // time enough for three shots, even in slow motion

const std::string kWrongStep = "the click is itself a wrong step: ";

// Those that lie where the weapon hides them.
int countHiddenCases(Scene& scene) {
    constexpr float kAbove = 0.05f;
    int hidden = 0;
    for (const auto& object : scene.objects()) {
        const auto* shell = object->get<BulletShell>();
        if (!shell || !shell->isBulletFired || !object->isActive()) continue;
        const auto* round = object->get<DetailController>();
        if (round && !round->isOff()) continue;  // it sits in a cylinder
        const Vec3 place = object->position();
        const RayHit hit =
            scene.physics().cast({place + Vec3(0, 3, 0), -kUp}, 5, layerMask(Layer::touchable));
        const auto* above = hit.collider ? hit.collider->object->get<DetailController>() : nullptr;
        hidden += above && !liesLoose(*above) && hit.point.y > place.y + kAbove;
    }
    return hidden;
}

// Whether there is a point of the part that nothing covers.
bool isSeen(const DetailController& part) {
    constexpr int kCells = 12;
    Scene& scene = part.object->scene();
    for (int i = 0; const auto* collider = part.object->get<Collider>(i); ++i) {
        const Box box = collider->bounds();
        for (int cell = 0; cell < kCells * kCells; ++cell) {
            const Vec3 share((0.5f + static_cast<float>(cell % kCells)) / kCells, 0,
                             (0.5f + static_cast<float>(cell / kCells)) / kCells);
            const Vec3 above = box.min + box.size() * share + Vec3(0, 3, 0);
            const RayHit hit = scene.physics().cast({above, -kUp}, 5, layerMask(Layer::touchable));
            if (hit.collider && hit.collider->object == part.object) return true;
        }
    }
    return false;
}

int wantedRounds(int usual) {
    const char* wanted = std::getenv("ARMOURER_ROUNDS");
    return wanted ? std::atoi(wanted) : usual;
}

// Two fingers that take hold of whatever they meet, push it about and drop it.
class PlayfulFingers {
public:
    // Most of the time they reach for one of these parts.
    explicit PlayfulFingers(Scene& itsScene, std::vector<DetailController*> wantedParts = {})
        : scene(itsScene), wanted(std::move(wantedParts)) {}

    // One step of the game.
    void play() {
        input().touches.clear();
        for (int i = 0; i < 2; ++i) {
            Tip& it = tips[i];
            const bool changes = chance(0, 1) < (it.isDown ? 0.015f : 0.1f);
            Touch touch;
            touch.fingerId = i + 1;
            if (!it.isDown && changes) {
                it.at = choosePoint();
                touch.phase = Touch::began;
                it.isDown = true;
            } else if (it.isDown) {
                it.speed = it.speed * 0.9f + Vec2(chance(-4, 4), chance(-4, 4));
                it.at = glm::clamp(it.at + it.speed, Vec2(0), input().screen);
                touch.phase = changes ? Touch::ended : Touch::moved;
                it.isDown = !changes;
            } else {
                continue;
            }
            touch.position = it.at;
            input().touches.push_back(touch);
        }
        scene.step();
    }
    void letGo() {
        constexpr int kFollowing = 20;  // steps in which parts catch up with a quick finger
        for (Touch& touch : input().touches)
            touch.phase = Touch::ended;
        scene.step();
        input().touches.clear();
        for (int i = 0; i < kFollowing; ++i)
            scene.step();
        tips[0] = tips[1] = Tip();
    }

private:
    struct Tip {
        bool isDown = false;
        Vec2 at{0};
        Vec2 speed{0};
    };

    float chance(float from, float to) { return scene.randomBetween(from, to); }
    Vec2 choosePoint() {
        if (!wanted.empty() && chance(0, 1) < 0.8f) {
            const auto index = static_cast<size_t>(chance(0, static_cast<float>(wanted.size()) - 0.01f));
            const Box box = solidBounds(*wanted[index]->object);
            if (!box.isEmpty()) return Vec2(scene.findOne<Camera>()->toScreen(box.centre()));
        }
        return Vec2(chance(0.1f, 0.9f), chance(0.1f, 0.9f)) * input().screen;
    }

    Scene& scene;
    std::vector<DetailController*> wanted;
    Tip tips[2];
};

// Where the game keeps its settings meanwhile, and not among the user's.
struct OwnHome {
    OwnHome() { setenv("ARMOURER_HOME", folder.c_str(), 1); }
    ~OwnHome() {
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("armourer-" + std::to_string(getpid()));
};

}  // namespace

std::vector<ClipMove> movesOf(const std::vector<TutorClip>& clips) {
    std::vector<ClipMove> moves;
    for (const TutorClip& clip : clips)
        moves.insert(moves.end(), clip.moves.begin(), clip.moves.end());
    return moves;
}

void WeaponTest::SetUp() {
    static const OwnHome home;
    Voices::areOff = true;  // onClipPlayed tells what is played
    // Its texts are read here, and not anew in each copy of the process.
    i18nController::GetTutorDetour({}, "frame", "");
}

void WeaponTest::TearDown() {
    if (HasFailure()) leavePicture();
}

void WeaponTest::start(GameStartMode mode) {
    if (HasFailure()) leavePicture();
    MainMenuState::gameStartMode = mode;
    Report report;
    finger = nullptr;
    scene = loadScene(sceneFile(std::string(hints().weapon) + "_game"), report);
    if (!report.isClean()) throw std::runtime_error(report.toText());
    game = scene->findOne<GameController>();
    if (!given) given = std::make_shared<WeaponHints>(*GetParam());
    given->load = scene->findOne<TutorialAnimationController>()->toFire;
    finger = std::make_unique<Finger>(*scene);
}

Studio& WeaponTest::studio() {
    // It stays open to the end: whoever looks for leaks then still sees whose they are.
    static auto* const one = new Studio;
    return *one;
}

void WeaponTest::leavePicture() try {
    static bool isTaken = false;  // they take longer than many a test
    if (!finger || std::exchange(isTaken, true)) return;
    ContactSheet sheet;
    const auto take = [&](const std::string& title, const Box& region) {
        sheet.add(studio().photograph(*scene, region, ContactSheet::kWidth, ContactSheet::kHeight), title);
    };
    const Object& frame = *scene->find("frame");
    take("where it failed", seenBounds(frame));
    if (const DetailController* part = finger->lastPart()) {
        Box around = seenBounds(*part->object);
        around.min -= kRoomAroundPart;
        around.max += kRoomAroundPart;
        take("around " + part->object->name, around);
        game->transparentLevel = 1;
        game->ToggleTransparent();
        finger->wait();
        take("the same, x-rayed", around);
    }
    game->FlipRootDetail();
    finger->wait();
    take("from the other side", seenBounds(frame));
    const auto& test = *testing::UnitTest::GetInstance()->current_test_info();
    std::string name = std::string(test.name()) + ".png";
    std::ranges::replace(name, '/', '-');
    const std::filesystem::path folder = programFile("build/pictures");
    std::filesystem::create_directories(folder);
    if (savePng(sheet.image(), folder / name)) std::cout << "How it looked: " << (folder / name) << "\n";
} catch (const std::exception& failure) {
    std::cout << "There is no picture of it: " << failure.what() << "\n";
}

void WeaponTest::playTutorial(bool isDetaching, GameController::GameState atEnd) {
    const auto clips = game->tutor_animation->clipsFor(isDetaching);
    for (size_t i = 0; i < clips.size(); ++i) {
        ASSERT_NE(game->gameState, GameController::win) << "won before " << clips[i].name;
        ASSERT_EQ(finger->play(clips[i]), "") << whereParts();
        ASSERT_EQ(game->penalty, 0) << "after " << clips[i].name << game->refusalOf(static_cast<int>(i) + 1)
                                    << whereParts();
        ASSERT_NE(game->gameState, GameController::game_over) << "after " << clips[i].name << whereParts();
        if (i + 1 < clips.size()) {
            EXPECT_EQ(game->progress_step, static_cast<int>(i) + 1) << "after " << clips[i].name;
        }
        // Looking about must not disturb anything.
        game->ToggleTransparent();
        game->FlipRootDetail();
        finger->wait(5);
        if (i % 2) game->FlipRootDetail();
        finger->wait();  // what can be taken on this side
    }
    EXPECT_EQ(game->gameState, atEnd);
    expectSoundPlaces();
}

std::string WeaponTest::whereParts() const {
    std::string text = ", with";
    for (DetailController* part : game->details) {
        if (!part->way().isEmpty() && part->object->isActive())
            text += ' ' + part->object->name + ' ' + part->way().current().name;
    }
    return text;
}

void WeaponTest::expectSoundPlaces() {
    for (const auto& object : scene->objects()) {
        if (!object->get<DetailController>() || !object->isActive()) continue;
        const Vec3 place = object->position();
        ASSERT_TRUE(std::isfinite(place.x) && std::isfinite(place.y) && std::isfinite(place.z))
            << object->name;
        EXPECT_GT(place.y, -0.1f) << object->name << " lies below the table" << whereParts();
        EXPECT_LT(std::abs(place.x) + std::abs(place.z), 6) << object->name << " is out of reach";
    }
}

void WeaponTest::expectAllInReach() {
    for (DetailController* part : game->details) {
        if (!liesLoose(*part) || part->object->layer() != Layer::touchable) continue;
        const Vec3 place = solidBounds(*part->object).centre();
        const std::string where = part->object->name + " at " + std::to_string(place.x) + ' ' +
                                  std::to_string(place.y) + ' ' + std::to_string(place.z);
        EXPECT_FALSE(isLost(*part)) << where;
        if (!isSeen(*part)) {
            game->FlipRootDetail();
            finger->wait(60);
        }
        EXPECT_TRUE(isSeen(*part)) << where << " is hidden from both sides";
    }
}

void WeaponTest::expectTakenWhereSeen(const DetailController& part, const std::string& clip) {
    constexpr int kCells = 12;
    constexpr float kMostly = 0.5f;
    constexpr int kFew = 8;
    const auto isPartOf = [](const Object* thing, const DetailController& whole) {
        while (thing && !thing->get<Ghost>() &&
               !(thing->get<DetailController>() && thing->layer() == Layer::touchable))
            thing = thing->parent();
        return thing == whole.object;
    };
    const Camera& eye = *scene->findOne<Camera>();
    const Sight sight(*scene);
    for (const bool isTurned : {false, true}) {
        if (isTurned) game->FlipRootDetail();
        finger->wait(2);
        const Box onScreen = eye.toScreen(seenBounds(*part.object));
        int seen = 0;
        int seenAsGlass = 0;
        std::map<std::string, int> taken;
        const auto lookAt = [&](Vec2 point) {
            const auto things = sight.along(eye.rayThrough(point));
            for (const Sight::Seen& thing : things)
                seenAsGlass += thing.material->isTransparent() && isPartOf(thing.object, part);
            if (things.empty() || !isPartOf(things.back().object, part)) return;
            const DetailController* found = game->mtCtrl->takenAt(point, 0).part;
            if (found && found->handsOnTo() == &part) found = &part;
            ++seen;
            ++taken[found ? found->object->name : "nothing"];
        };
        const auto lookOver = [&](const Box& area, int cells) {
            for (int cell = 0; cell < cells * cells; ++cell) {
                const Vec2 share(0.5f + static_cast<float>(cell % cells),
                                 0.5f + static_cast<float>(cell / cells));
                lookAt(Vec2(area.min) + Vec2(area.size()) * share / static_cast<float>(cells));
            }
        };
        lookOver(onScreen, kCells);
        // Of a slender part few places are seen: they are looked at more closely.
        if (seen > 0 && seen < kFew) lookOver(onScreen, 2 * kCells);
        // Of the smallest parts only the middle may be seen.
        if (seen == 0) lookAt(Vec2(onScreen.centre()));
        // One that carries far larger ones is looked for where it is taken.
        const auto* itself = part.object->get<Collider>();
        if (seen == 0 && isTurned && itself) lookOver(eye.toScreen(itself->bounds()), kCells);
        if (seenAsGlass > seen) return;
        if (seen == 0 && !isTurned) continue;  // it is on the other side
        std::string instead;
        for (const auto& [name, count] : taken)
            instead += ' ' + name + ' ' + std::to_string(count);
        EXPECT_GT(taken[part.object->name], kMostly * static_cast<float>(seen))
            << clip << ": " << part.object->name << " is seen at " << seen << " places; taken is" << instead;
        if (isTurned) game->FlipRootDetail();
        return;
    }
}

std::string WeaponTest::stuckAfterClicksOn(const std::vector<const DetailController*>& parts) {
    input() = Input();  // the mouse
    HurriedHand hand(*scene, {.pictures = 30, .beyond = 0});
    const auto isStillHeld = [this](const DetailController* part) {
        return part->touchedDown && !game->tutor_animation->isToBeHeld(*part);
    };
    for (const DetailController* part : parts) {
        hand.click(*part);
        // It takes out a pin that works itself free.
        constexpr int kWorksFree = 180;
        for (int i = 0; i < kWorksFree && std::ranges::any_of(game->details, isStillHeld); ++i)
            finger->wait();
        if (game->gameState == GameController::game_over || shots() > 0)
            return kWrongStep + part->object->name;
        const auto held = std::ranges::find_if(game->details, isStillHeld);
        if (held != game->details.end())
            return (*held)->object->name + " is still held, though the hand has left";
    }
    // What a click has loosened may work itself out only a moment later. Of several it isn't known which.
    constexpr int kWorksOut = 60;
    finger->wait(kWorksOut);
    if (game->gameState == GameController::game_over)
        return kWrongStep + (parts.size() == 1 ? parts.front()->object->name : "one of them");
    input().handheld = true;
    return followGhosts(*game, *finger, game->progress_step);
}

void WeaponTest::holdTrigger() {
    auto* trigger = scene->find(hints().trigger)->get<DetailController>();
    const bool slides = !trigger->way().isEmpty() && trigger->way().current().turns == Leg::none;
    if (slides) {
        finger->drawOut(*trigger);
        return;
    }
    const bool restsAtEnd = dynamic_cast<Trigger*>(trigger) != nullptr;
    finger->turn(*trigger, restsAtEnd ? 0 : 1);
}

void WeaponTest::expectRoundsForOnePull(const std::map<std::string, int>& roundsAt,
                                        const std::function<void(const std::string& place)>& load) {
    constexpr int kStepsForARound[] = {10, 25, 90};
    for (int slowness = 0; slowness < static_cast<int>(std::size(kStepsForARound)); ++slowness) {
        for (const auto& [place, rounds] : roundsAt) {
            SCOPED_TRACE(place + ", slow motion " + std::to_string(slowness));
            start(GameStartMode::firing);
            load(place);
            for (int i = 0; i < slowness; ++i)
                game->ToggleTimeScale();
            const int steps = rounds * kStepsForARound[slowness] + 60;
            EXPECT_EQ(pullTrigger(steps), rounds);
            if (rounds < hints().capacity) {
                EXPECT_EQ(pullTrigger(steps), rounds) << "at the second pull";
            }
        }
    }
}

void WeaponTest::hold(const std::string& move) {
    std::string mistake;
    const TutorClip clip = TutorClip::parse(*scene, "hold: " + move + " held", mistake);
    ASSERT_EQ(finger->bring(clip.moves.front()), mistake);
}

void WeaponTest::unscrew(const std::string& device) {
    constexpr int kLongest = 200;
    auto* part = scene->find(device)->get<MuzzleDevice>();
    ASSERT_TRUE(finger->grab(*part));
    for (int i = 0; i < kLongest && part->isScrewedOn(); ++i)
        finger->wait();
    finger->letGo();
    ASSERT_EQ(part->AttachedPhase, MuzzleDevice::unscrewed);
}

void WeaponTest::pushDown(const std::string& lever) {
    ASSERT_EQ(finger->turn(*scene->find(lever)->get<DetailController>(), 1), "");
    finger->wait(5);
    finger->letGo();
    finger->wait(60);
}

int WeaponTest::shots() const {
    return countShots(*scene);
}

int WeaponTest::rounds() const {
    return countRounds(*scene);
}

int WeaponTest::pullTrigger(int steps) {
    const int before = shots();
    holdTrigger();
    finger->wait(steps);
    finger->letGo();
    finger->wait(30);
    return shots() - before;
}

void WeaponTest::drawMagazineOut() {
    ASSERT_EQ(finger->play(hints().frees), "");
    hold(std::string(hints().magazine) + " to detached");
}

void WeaponTest::refill() {
    auto& magazine = *scene->find(hints().magazine)->get<DetailController>();
    if (magazine.isOff()) {
        ASSERT_TRUE(finger->grab(magazine)) << "it has left the weapon, and is out of reach";
    } else {
        drawMagazineOut();
    }
    finger->carry(magazine, scene->find(hints().refill)->position());
    finger->letGoOfAll();
    finger->wait(60);
}

// Not every program that uses this suite tests a weapon.
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(WeaponTest);

// The menu shows weapons as they are drawn, without a game that would push everything into its place.
TEST_P(WeaponTest, IsDrawnAsItIsWhenAssembled) {
    start(GameStartMode::detaching);
    finger->wait(60);
    Report report;
    const auto drawing = loadScene(sceneFile(std::string(hints().weapon) + "_game"), report, Pose::assembled);
    const Box drawn = seenBounds(*drawing->find("frame"));
    const Box real = seenBounds(*scene->find("frame"));
    EXPECT_LT(glm::distance(drawn.min, real.min), kStickingOut);
    EXPECT_LT(glm::distance(drawn.max, real.max), kStickingOut);
}

// Else a magazine on its way there is pushed in again, or comes back to lie in the cartridges.
TEST_P(WeaponTest, CartonStandsClearOfPartsAndOfTheMagazinesWay) {
    if (!hints().refill) GTEST_SKIP() << "it is filled by hand";
    start(GameStartMode::firing);
    const Footprint carton(*scene->find("carton"));
    const auto expectClear = [&](const DetailController& part, const char* when) {
        const Footprint lying(*part.object,
                              [](const Object& other) { return other.get<RigidBody>() != nullptr; });
        if (lying.isEmpty()) return;
        EXPECT_GT(lying.gapTo(carton), 0)
            << part.object->name << ' ' << when << " lies from " << lying.low().x << ", " << lying.low().y
            << " to " << lying.high().x << ", " << lying.high().y;
    };
    for (const DetailController* part : game->details)
        expectClear(*part, "at the start");
    auto& magazine = *scene->find(hints().magazine)->get<DetailController>();
    ASSERT_EQ(finger->play(hints().unload), "");
    Box way = seenBounds(*magazine.object);
    drawMagazineOut();
    way.add(seenBounds(*magazine.object));
    const bool isBeside = carton.low().x > way.max.x || carton.high().x < way.min.x;
    EXPECT_TRUE(isBeside || carton.low().y > way.max.z || carton.high().y < way.min.z)
        << "the magazine comes out from " << way.min.x << ", " << way.min.z << " to " << way.max.x << ", "
        << way.max.z;
}

// From how many points of the picture, a pixel or two apart.
static int cartridgesSeenIn(const BoxMagazine& magazine) {
    constexpr float kApart = 2;
    const Scene& scene = magazine.object->scene();
    const Camera& eye = *scene.findOne<Camera>();
    const Sight sight(scene);
    const Box box = sight.boundsOf(*magazine.object);
    const Vec2 one = eye.toScreen(box.min);
    const Vec2 other = eye.toScreen(box.max);
    int seen = 0;
    for (float x = std::min(one.x, other.x); x < std::max(one.x, other.x); x += kApart) {
        for (float y = std::min(one.y, other.y); y < std::max(one.y, other.y); y += kApart) {
            seen += std::ranges::any_of(sight.along(eye.rayThrough({x, y})), [&](const Sight::Seen& thing) {
                return std::ranges::count(magazine.MagazineBulletsObj->bullets, thing.object) > 0;
            });
        }
    }
    return seen;
}

// What comes out of the weapon is carried straight on to the box. It lies free beside that then, is full, and
// goes in again.
TEST_P(WeaponTest, IsRefilledInOneGo) {
    if (!hints().refill) GTEST_SKIP() << "it is filled by hand";
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    const int roundsBefore = rounds();
    ASSERT_GT(pullTrigger(kShortPull), 0);
    auto& magazine = *scene->find(hints().magazine)->get<DetailController>();
    ASSERT_EQ(finger->play(hints().unload), "");
    drawMagazineOut();
    const Object& box = *scene->find("carton");
    finger->carry(magazine, box.position());
    EXPECT_TRUE(magazine.isOff()) << "it has gone in again on its way";
    finger->letGoOfAll();
    finger->wait(120);
    const Footprint lying(*magazine.object,
                          [](const Object& other) { return other.get<RigidBody>() != nullptr; });
    const float gap = lying.gapTo(Footprint(box));
    EXPECT_GT(gap, 0) << "it lies on the box";
    EXPECT_LT(gap, 0.5f) << "it has gone elsewhere";
    for (const DetailController* part : game->details) {
        if (part == &magazine || !liesLoose(*part)) continue;
        EXPECT_GT(lying.gapTo(Footprint(*part->object)), 0) << "it lies on " << part->object->name;
    }
    if (const auto* withBox = dynamic_cast<const BoxMagazine*>(&magazine); withBox && !hints().hasLid) {
        EXPECT_GT(cartridgesSeenIn(*withBox), 12) << "it looks like an empty one";
    }
    ASSERT_EQ(finger->play(hints().reload), "");
    EXPECT_GE(rounds(), roundsBefore) << "it is not full";
}

// Who sees the box draws the magazine there in one straight drag.
TEST_P(WeaponTest, AStraightDragToTheBoxTakesTheMagazineOut) {
    if (!hints().refill) GTEST_SKIP() << "it is filled by hand";
    start(GameStartMode::firing);
    auto* magazine = scene->find(hints().magazine)->get<BoxMagazine>();
    if (!magazine) GTEST_SKIP() << "it is filled on the weapon";
    ASSERT_TRUE(finger->grab(*magazine));
    finger->dragTo(scene->find("carton")->position());
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(magazine->isOff()) << "it stays on the weapon";
}

// A first pull on the trigger seldom fires a weapon. Then ghosts show what it needs, until it has fired.
TEST_P(WeaponTest, WhoFiresInVainIsShownWhatItNeeds) {
    start(GameStartMode::firing);
    const TutorialAnimationController& guide = *game->tutor_animation;
    if (pullTrigger(kShortPull) > 0) GTEST_SKIP() << "it fires at once";
    finger->wait(60);
    EXPECT_FALSE(guide.isHintDone()) << "nothing is shown";
    ASSERT_EQ(finger->play(hints().load), "");
    EXPECT_GT(pullTrigger(kShortPull), 0);
    EXPECT_TRUE(guide.isHintDone()) << "it is still shown";
}

// After the last shot they show what to do, one thing after the other, until it has been filled and fires.
TEST_P(WeaponTest, GhostsLeadFromTheLastShotToTheNext) {
    constexpr int kMostThings = 60;
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    while (pullTrigger(kLongPull) > 0)
        finger->play(hints().between);  // an empty magazine may keep the bolt from closing
    finger->wait(120);
    HurriedHand hand(*scene, {.pictures = 30, .beyond = 0.07f});
    int things = 0;
    do {
        ASSERT_TRUE(hand.doNextThing()) << "nothing is shown\n" << hand.whatItDid() << whereParts();
        while (hand.doNextThing())
            ASSERT_LT(++things, kMostThings) << "it takes no end\n" << hand.whatItDid() << whereParts();
    } while (pullTrigger(kLongPull) == 0);
}

// Whatever a hand fills it with now, and where that ghost lies in the end.
std::vector<ClipMove> WeaponTest::waysToFill() const {
    std::vector<ClipMove> ways;
    std::set<std::string> seen;
    for (const auto& object : scene->objects()) {
        auto* part = object->get<DetailController>();
        const auto* shell = object->get<BulletShell>();
        if (!part || !object->isActive() || (shell && shell->isBulletFired)) continue;
        if (!part->isOff()) continue;
        std::vector<ClipMove> own;
        if (auto* loose = object->get<LooseCartridge>()) {
            for (const CartridgePort* port : loose->port) {
                const int in = port->wayOn() ? loose->wayThrough(*port) : loose->wayInto(*port);
                if (port->takesOne()) own.push_back({loose, in, 0});
            }
        } else if (const auto* round = object->get<Round>()) {
            for (int chamber = 0; chamber < static_cast<int>(round->chambers.size()); ++chamber) {
                const bool isFree =
                    !round->cylinder->roundIn(chamber) && round->cylinder->takesRound(chamber);
                if (isFree) own.push_back({part, chamber, 1});
            }
        } else if (const auto* clip = object->get<StripperClip>()) {
            if (clip->goesIn()) own.push_back({part, StripperClip::seated, 0});
        }
        // Of those that are alike one is enough.
        for (const ClipMove& move : own) {
            const std::string kind = std::string(typeid(*part).name()) + part->way().at(move.leg)->name;
            if (seen.insert(kind).second) ways.push_back(move);
        }
    }
    return ways;
}

// What fills it by hand is dropped where its ghost lies in the end, a little beside that, or half-way in.
TEST_P(WeaponTest, WhatFillsItGoesInWhereItsGhostLies) {
    constexpr float kBeside = 0.06f;
    start(GameStartMode::firing);
    const auto isFilledByHand = [](const auto& object) {
        return object->template get<HandFilled>() != nullptr;
    };
    if (std::ranges::none_of(scene->objects(), isFilledByHand)) GTEST_SKIP() << "it has a magazine for that";
    if (scene->findOne<Cylinder>()) {
        for (const auto& object : scene->objects()) {
            auto* round = object->get<Round>();
            if (round && round->isInCylinder()) round->hide();
        }
    } else {
        ASSERT_EQ(finger->play(hints().load), "");
        while (pullTrigger(kLongPull) > 0)
            finger->play(hints().between);
    }
    for (const ClipMove& move : game->tutor_animation->clipToOpen().moves) {
        if (waysToFill().empty()) finger->bring(move);
    }
    finger->wait(60);

    const std::vector<ClipMove> ways = waysToFill();
    if (const auto* cylinder = scene->findOne<Cylinder>(); cylinder && cylinder->reloadObject && ways.empty())
        GTEST_SKIP() << "its cylinder is filled at the carton";
    EXPECT_FALSE(ways.empty()) << "nothing can be put in" << whereParts();
    for (const ClipMove& ghost : ways) {
        DetailController& part = *ghost.part;
        const Legs& legs = part.way();
        const Vec3 place = legs.spot(*legs.at(ghost.leg), ghost.fraction).position;
        const int before = rounds();
        const auto letGo = [&]() -> std::string {
            finger->letGoOfAll();
            finger->wait(120);
            const auto* clip = dynamic_cast<const StripperClip*>(&part);
            const bool isIn = clip ? clip->isIn() && clip->standsAt(clip->AttachedBounds) : rounds() > before;
            return isIn ? "" : "it doesn't go in" + whereParts();
        };
        SCOPED_TRACE(part.object->name + " to " + legs.at(ghost.leg)->name);
        for (const Vec3 aside : {Vec3(0), Vec3(kBeside, 0, 0), Vec3(-kBeside, 0, 0), Vec3(0, 0, kBeside)}) {
            const auto drop = [&]() -> std::string {
                if (!finger->grab(part)) return "it can't be taken";
                // In the hand it is higher than on the table.
                for (int look = 0; look < 3 && part.touchedDown && legs.current().isLoose; ++look)
                    finger->drag(finger->seenOver(part, place + aside) - part.object->position());
                return letGo();
            };
            EXPECT_EQ(tryAside(drop), "") << "beside it by " << aside.x << " " << aside.z;
        }
        const auto letGoHalfWay = [&]() -> std::string {
            const Transition& in = *legs.route(legs.current().number, ghost.leg).front();
            const std::string trouble = finger->bring({&part, in.to, -1, true});
            if (!trouble.empty()) return trouble;
            const DetailController* held = game->mtCtrl->touchedDetail_1;
            if (held) finger->drag((place - held->object->position()) / 2.0f);
            return letGo();
        };
        EXPECT_EQ(tryAside(letGoHalfWay), "") << "let go half-way in";
    }
}

std::string WeaponTest::playWithEvery(int count, int first) {
    std::string moved;
    int number = 0;
    for (DetailController* part : std::vector(game->details)) {
        const Legs& legs = part->way();
        const bool isInReach = part->object->layer() == Layer::touchable && part->object->isActive();
        const bool isHold = part->handsOnTo() || part->object->name == hints().trigger;
        if (legs.isEmpty() || legs.current().isLoose || !isInReach || isHold) continue;
        ++number;
        const auto next = std::ranges::find(legs.transitions(), legs.current().number, &Transition::from);
        if (number % count != first || next == legs.transitions().end()) continue;
        const bool isHalf = number / count % 2 && legs.current().path;
        finger->bring({part, isHalf ? legs.current().number : next->to, isHalf ? 0.5f : -1});
        finger->letGoOfAll();
        moved += " " + part->object->name + " " + legs.current().name;
    }
    finger->wait(60);
    return moved;
}

std::string WeaponTest::fireAsShown() {
    constexpr int kMostThings = 20;
    auto& trigger = *scene->find(hints().trigger)->get<DetailController>();
    const auto isFired = [&] {
        if (trigger.object->layer() == Layer::touchable) return pullTrigger(kShortPull) > 0;
        finger->grabAt(trigger, solidBounds(*trigger.object).centre());  // as nobody knows who sees it
        finger->letGo();
        return false;
    };
    HurriedHand hand(*scene, {.pictures = 30, .beyond = 0.07f});
    int things = 0;
    while (!isFired()) {
        finger->wait(60);
        const int before = things;
        while (hand.doNextThing() && things < kMostThings)
            ++things;
        if (things == before) return "nothing is shown\n" + hand.whatItDid();
        if (things == kMostThings) return "something is shown for ever\n" + hand.whatItDid();
    }
    return {};
}

// Whoever then does nothing but what they show gets a shot.
TEST_P(WeaponTest, GhostsLeadToAShotWhateverHasBeenMoved) {
    constexpr int kParts = 5;  // of so many one is moved
    start(GameStartMode::firing);
    for (int first = 0; first < kParts; ++first) {
        const std::string trouble = tryAside([&]() -> std::string {
            const std::string moved = playWithEvery(kParts, first);
            const std::string wrong = fireAsShown();
            return wrong.empty() ? wrong : "with" + moved + " " + wrong;
        });
        EXPECT_EQ(trouble, "");
    }
}

// Who loads it again and again throws out live cartridges. They lie where one sees them.
TEST_P(WeaponTest, LiveCartridgesThatAreThrownOutLieFree) {
    constexpr float kTouches = -0.05f;
    constexpr int kTimes = 4;
    start(GameStartMode::firing);
    const auto lying = [&] {
        std::set<const Object*> live;
        for (const auto& object : scene->objects()) {
            const auto* shell = object->get<BulletShell>();
            const bool isCartridge = shell && !shell->isBulletFired && object->get<RigidBody>();
            if (isCartridge && object->isActive()) live.insert(object.get());
        }
        return live;
    };
    const std::set<const Object*> before = lying();
    for (int i = 0; i < kTimes; ++i) {
        finger->play(hints().load);
        finger->letGoOfAll();
        finger->wait(60);
    }
    finger->wait(120);
    const Footprint weapon(*game->rootDetail->object,
                           [](const Object& other) { return other.get<RigidBody>() != nullptr; });
    const std::set<const Object*> after = lying();
    for (const Object* thrown : after) {
        if (before.contains(thrown)) continue;
        const Footprint own(*thrown);
        EXPECT_GT(own.gapTo(weapon), kTouches) << "one lies at the weapon";
        for (const Object* other : after)
            EXPECT_TRUE(other == thrown || own.gapTo(Footprint(*other)) > kTouches) << "one lies on another";
    }
}

TEST_P(WeaponTest, AClickFiresAlsoInTheSlowestMotion) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    for (int i = 0; i < 2; ++i)
        game->ToggleTimeScale();
    ASSERT_TRUE(finger->grab(*scene->find(hints().trigger)->get<DetailController>()));
    finger->wait(5);
    finger->letGo();
    finger->wait(120);
    EXPECT_GE(shots(), 1);
    EXPECT_LE(shots(), 3) << "a tap of an automatic";
}

TEST_P(WeaponTest, IsTakenApartAgainstTheClock) {
    start(GameStartMode::detaching);
    playTutorial(true, GameController::win);
}

TEST_P(WeaponTest, IsPutTogetherAgainstTheClock) {
    start(GameStartMode::attaching);
    playTutorial(false, GameController::win);
}

TEST_P(WeaponTest, IsTakenApartAndPutTogetherOnOneClock) {
    start(GameStartMode::detaching_attaching);
    playTutorial(true, GameController::playing);
    EXPECT_EQ(game->gameMode, GameController::detaching_attaching2);
    playTutorial(false, GameController::win);
    EXPECT_GT(game->timer, 0);
}

TEST_P(WeaponTest, TutorialsLeadToTheEnd) {
    start(GameStartMode::tutorial_detach);
    playTutorial(true, GameController::win);
    start(GameStartMode::tutorial_attach);
    playTutorial(false, GameController::win);
}

// Each part is let go where it has come off. The hand that draws it there never leaves the picture, nor does
// it come under the text; and no part hides another one then.
TEST_P(WeaponTest, WhatComesOffStaysInThePictureAndHidesNothing) {
    constexpr float kEdge = 25;  // pixels: a fingertip
    constexpr float kUnderText = 98;
    for (const Vec2 window : {Vec2(1280, 720), Vec2(1024, 768)}) {
        SCOPED_TRACE(std::to_string(static_cast<int>(window.x)) + " pixels wide");
        start(GameStartMode::tutorial_detach);
        input().screen = window;
        finger->wait(1);
        finger->dropsAtOnce = true;
        for (const TutorClip& clip : game->tutor_animation->detachingClips()) {
            struct Led {
                Vec2 hand{0};
                Vec2 inVain{0};  // so far it has gone while the part stood still, or moved by itself
                Vec3 place{0};
            };
            std::map<const DetailController*, Led> led;
            std::map<std::string, Vec2> outside;
            const auto watch = [&] {
                for (const Touch& touch : input().touches) {
                    const DetailController* part =
                        touch.fingerId == 1 ? game->mtCtrl->touchedDetail_1 : game->mtCtrl->touchedDetail_2;
                    if (!part || part->way().isEmpty() || part->way().current().isLoose) continue;
                    const Vec3 place = part->object->position();
                    auto [found, isNew] = led.try_emplace(part, Led{touch.position, Vec2(0), place});
                    Led& now = found->second;
                    const bool isLed = place != now.place && part->way().current().heldSprings.empty();
                    if (!isLed) now.inVain += touch.position - now.hand;
                    now.hand = touch.position;
                    now.place = place;
                    const Vec2 hand = now.hand - now.inVain;
                    if (hand != glm::clamp(hand, Vec2(kEdge), window - Vec2(kEdge, kUnderText)))
                        outside[part->object->name] = hand;
                }
                return false;
            };
            ASSERT_EQ(finger->playUntil(watch, clip), "") << whereParts();
            for (const auto& [name, hand] : outside)
                ADD_FAILURE() << clip.name << ": the hand on " << name << " comes to " << hand.x << ", "
                              << hand.y;
            finger->wait(60);
            for (const DetailController* part : game->details) {
                const bool isCartridge = part->object->get<BulletShell>();
                if (!liesLoose(*part) || part->object->layer() != Layer::touchable || isCartridge) continue;
                const Vec2 seen(scene->findOne<Camera>()->toScreen(solidBounds(*part->object).centre()));
                EXPECT_EQ(seen, glm::clamp(seen, Vec2(0), window)) << clip.name << ": " << part->object->name;
                EXPECT_TRUE(isSeen(*part)) << clip.name << ": " << part->object->name << " is hidden";
            }
        }
    }
}

// They go on a little after they have left the weapon.
TEST_P(WeaponTest, GhostsStayInThePicture) {
    constexpr float kHardly = 5;  // pixels
    start(GameStartMode::tutorial_detach);
    finger->dropsAtOnce = true;
    const Camera& eye = *scene->findOne<Camera>();
    const Sight sight(*scene);
    const Vec2 screen = input().screen;
    for (const TutorClip& clip : game->tutor_animation->detachingClips()) {
        for (const TutorClip& action : clip.actions()) {
            std::set<std::string> outside;
            const GhostTrack watched(*game, [&] {
                for (const auto& object : scene->objects()) {
                    const auto* ghost = object->isActive() ? object->get<Ghost>() : nullptr;
                    const Box box = ghost ? sight.boundsOf(*object) : Box();
                    if (box.isEmpty()) continue;
                    const Box seen = eye.toScreen(box);
                    if (std::min(seen.min.x, seen.min.y) < -kHardly || seen.max.x > screen.x + kHardly ||
                        seen.max.y > screen.y + kHardly)
                        outside.insert(ghost->of->name);
                }
            });
            EXPECT_THAT(outside, testing::IsEmpty()) << action.name;
            ASSERT_EQ(finger->play(action), "") << whereParts();
            finger->letGoOfAll();
            finger->wait(60);
        }
    }
}

TEST_P(WeaponTest, GhostsShowOnlyWhatIsLeftToDo) {
    start(GameStartMode::tutorial_detach);
    for (const TutorClip& clip : game->tutor_animation->detachingClips()) {
        for (const ClipMove& move : clip.moves) {
            ASSERT_EQ(finger->bring(move), "");
            if (&move == &clip.moves.back() || !move.part->way().current().isLoose) continue;
            for (const auto& object : scene->objects()) {
                const auto* ghost = object->get<Ghost>();
                const bool isOfIt = ghost && ghost->of == move.part->object;
                EXPECT_FALSE(isOfIt && object->isActive()) << clip.name << " shows " << ghost->of->name;
            }
        }
        finger->letGoOfAll();
    }
}

TEST_P(WeaponTest, GhostsAndTextsTellWhereThePartsHaveToGo) {
    for (const bool isDetaching : {true, false}) {
        start(isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach);
        const auto clips = game->tutor_animation->clipsFor(isDetaching);
        for (int step = 0; step < static_cast<int>(clips.size()); ++step) {
            for (const TutorClip& action : clips[static_cast<size_t>(step)].actions()) {
                const bool isShown = game->progress_step == step;
                const GhostTrack shown(*game);
                ASSERT_EQ(finger->play(action), "");
                finger->waitForRest();
                const std::string mistakes = isShown ? shown.mistakes(action) : "";
                EXPECT_EQ(mistakes, "");
            }
        }
    }
}

// It does each step only until that is counted, lets go at once, and goes on with the next. What is shown
// before that is done.
TEST_P(WeaponTest, ALazyFingerGetsThroughBothTutorials) {
    for (const bool isDetaching : {true, false}) {
        start(isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach);
        const auto clips = game->tutor_animation->clipsFor(isDetaching);
        for (int step = 0; step < static_cast<int>(clips.size()); ++step) {
            const TutorClip& clip = clips[static_cast<size_t>(step)];
            const auto isCounted = [&] {
                return game->progress_step > step || game->gameState >= GameController::game_over;
            };
            ASSERT_EQ(finger->playUntil(isCounted, clip), "") << whereParts();
            ASSERT_NE(game->gameState, GameController::game_over)
                << "after " << clip.name << game->refusalOf(step + 1) << whereParts();
            finger->wait(60);  // while the user reads on, and sees what has to be done before
            const TutorClip next = game->tutor_animation->clipAfter(step + 1, isDetaching);
            const std::vector<const ClipMove*> shown = game->tutor_animation->shown();
            const bool isLedFirst = shown.size() == 1 && (game->tutor_animation->isLeadingHome() ||
                                                          std::ranges::count(next.moves, shown.front()->part,
                                                                             &ClipMove::part) == 0);
            if (isLedFirst) {
                ASSERT_EQ(finger->bring(ClipMove(*shown.front())), "");
                finger->letGoOfAll();
                finger->wait(20);
            }
            EXPECT_FALSE(game->tutor_animation->isLeadingHome()) << clip.name << whereParts();
        }
        finger->wait(40);
        EXPECT_EQ(game->gameState, GameController::win) << whereParts();
    }
}

// Before each step the user plays with another part, and leaves it half way.
TEST_P(WeaponTest, GhostsLeadOnWhateverElseHasBeenMoved) {
    for (const bool isDetaching : {true, false}) {
        start(isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach);
        const auto clips = game->tutor_animation->clipsFor(isDetaching);
        for (int step = 0; step < static_cast<int>(clips.size()); ++step) {
            const TutorClip& clip = clips[static_cast<size_t>(step)];
            std::vector<DetailController*> others;
            std::ranges::copy_if(game->details, std::back_inserter(others), [&](DetailController* part) {
                const bool isOn = !part->way().isEmpty() && part->way().current().path &&
                                  !part->way().current().isLoose && part->object->isActive();
                return isOn && part->object->layer() == Layer::touchable && part->way().comesOff() &&
                       std::ranges::count(clip.moves, part, &ClipMove::part) == 0;
            });
            std::string played = "nothing";
            if (!others.empty()) {
                DetailController* other = others[static_cast<size_t>(step) % others.size()];
                played = other->object->name;
                finger->bring({.part = other, .leg = other->way().current().number, .fraction = 0.5f});
                finger->letGoOfAll();
                finger->wait(60);
            }
            // Playing may itself be a wrong step, such as to clear the chamber under a full magazine, or to
            // let a handguard slide off: that ends the game, and nobody is led on. He begins anew, and plays
            // less.
            if (game->gameState == GameController::game_over) {
                played = "nothing";
                finger->restart();
                for (int i = 0; i < step; ++i)
                    ASSERT_EQ(finger->play(clips[static_cast<size_t>(i)]), "");
            }
            ASSERT_EQ(followGhosts(*game, *finger, step), "")
                << clip.name << " after playing with " << played << whereParts();
        }
    }
}

// Before each step somebody clicks on everything that he sees, and then does what the ghosts show.
TEST_P(WeaponTest, ClicksLeaveNothingStuck) {
    std::set<std::string> risky;  // a click on these has been a wrong step before
    const auto isWrongStep = [](const std::string& trouble, const DetailController* part) {
        return trouble == kWrongStep + part->object->name;
    };
    for (const bool isDetaching : {true, false}) {
        start(isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach);
        const auto clips = game->tutor_animation->clipsFor(isDetaching);
        for (const TutorClip& clip : clips) {
            std::vector<const DetailController*> together, alone;
            for (const DetailController* part : game->details) {
                if (!part->object->isActive() || part->object->layer() != Layer::touchable) continue;
                (risky.contains(part->object->name) ? alone : together).push_back(part);
            }
            // One click after the other, in one go; only if that doesn't lead on, each by itself.
            std::string all;
            while (true) {
                all = tryAside([&] { return stuckAfterClicksOn(together); });
                const auto wrong = std::ranges::find_if(together, std::bind_front(isWrongStep, all));
                if (wrong == together.end()) break;
                risky.insert((*wrong)->object->name);
                together.erase(wrong);
            }
            if (!all.empty()) alone.insert(alone.end(), together.begin(), together.end());
            for (const DetailController* part : alone) {
                const std::string trouble = tryAside([&] { return stuckAfterClicksOn({part}); });
                if (isWrongStep(trouble, part)) risky.insert(part->object->name);
                EXPECT_TRUE(trouble.empty() || isWrongStep(trouble, part))
                    << "before " << clip.name << " a click on " << part->object->name << ": " << trouble;
            }
            ASSERT_EQ(finger->play(clip), "");
        }
    }
}

TEST_P(WeaponTest, AHurriedHandDoesEachStepAtTheFirstTry) {
    for (const Slip& slip : playHurriedly(hints().weapon))
        ADD_FAILURE() << slip.clip << ", " << slip.how << ": " << slip.why;
}

// As people do it: from the table straight to where the part belongs, a little too far, and let go.
TEST_P(WeaponTest, APartThatIsCarriedToItsPlaceGoesHome) {
    constexpr float kTooFar = 0.1f;
    constexpr float kHome = 0.05f;
    start(GameStartMode::tutorial_attach);
    for (const TutorClip& clip : game->tutor_animation->attachingClips()) {
        for (const ClipMove& move : clip.moves) {
            DetailController& part = *move.part;
            const Legs& legs = part.way();
            const bool goesOn = !legs.isEmpty() && legs.current().isLoose && !legs.at(move.leg)->isLoose;
            const auto carry = [&]() -> std::string {
                if (!finger->grab(part)) return {};
                const Vec3 seat = legs.spot(*legs.at(legs.first()), 0).position;
                const Vec3 start = part.object->position();
                // In the hand it is higher than on the table.
                for (int look = 0; look < 3 && part.touchedDown && legs.current().isLoose; ++look)
                    finger->drag(finger->seenOver(part, seat) - part.object->position());
                finger->drag(normalised(part.object->position() - start) * kTooFar);
                finger->letGo();
                finger->wait(60);
                if (legs.current().isLoose) return "it stays off";
                const auto* slide = dynamic_cast<const Slide*>(&part);
                const bool isToClose = slide && !slide->waitsOpen() && move.fraction == 0;
                return isToClose && part.travelled() > kHome ? "it stops short" + whereParts() : "";
            };
            // Aside, for it may go further home than the next move of the clip wants it.
            if (goesOn && !legs.isOverSeat()) {
                EXPECT_EQ(tryAside(carry), "") << part.object->name << " in " << clip.name;
            }
            ASSERT_EQ(finger->bring(move), "");
        }
        finger->letGoOfAll();
    }
}

TEST_P(WeaponTest, WhatAStepWantsCanBeTakenWhereItIsSeen) {
    for (const bool isDetaching : {true, false}) {
        start(isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach);
        const auto clips = game->tutor_animation->clipsFor(isDetaching);
        for (const TutorClip& clip : clips) {
            for (const ClipMove& move : clip.moves) {
                finger->wait(2);  // the looks of this step
                if (move.part->object->layer() == Layer::touchable)
                    expectTakenWhereSeen(*move.part, clip.name);
                // At the edge of a small part the fingertip may meet its neighbour; it tries another point
                // then.
                if (finger->bring(move) != "") {
                    ASSERT_EQ(finger->bring(move), "");
                }
            }
            finger->letGoOfAll();
        }
    }
}

TEST_P(WeaponTest, IsSilentWhileNobodyTouchesIt) {
    for (const GameStartMode mode : {GameStartMode::firing, GameStartMode::attaching}) {
        start(mode);
        finger->wait(90);  // all has come to rest
        int sounds = 0;
        onClipPlayed = [&](const Clip&, float, float) { ++sounds; };
        finger->wait(60);
        onClipPlayed = nullptr;
        EXPECT_EQ(sounds, 0) << (mode == GameStartMode::firing ? "assembled" : "in parts");
    }
}

TEST_P(WeaponTest, IsSilentWhileAPartIsHeldStill) {
    constexpr int kFalling = 4;  // what lay on it comes to rest
    for (const GameStartMode mode : {GameStartMode::detaching, GameStartMode::attaching}) {
        start(mode);
        for (DetailController* part : game->details) {
            if (part->object->name == hints().trigger) continue;  // held, it may go on firing
            if (!part->object->isActive() || !finger->grab(*part)) continue;
            finger->wait(120);  // some work themselves out while they are held
            int sounds = 0;
            onClipPlayed = [&](const Clip&, float, float) { ++sounds; };
            finger->wait(30);
            onClipPlayed = nullptr;
            EXPECT_LT(sounds, kFalling) << part->object->name;
            finger->letGo();
        }
    }
}

TEST_P(WeaponTest, AnswersWhatMustNotWork) {
    for (const Attempt& attempt : hints().attempts) {
        SCOPED_TRACE(attempt.what);
        start(attempt.mode);
        if (!attempt.before.empty()) {
            ASSERT_EQ(finger->play(attempt.before), "");
        }
        const float penalty = game->penalty;
        const std::string trouble = finger->play(attempt.tried);
        if (!attempt.isPenalised()) {
            EXPECT_THAT(trouble, testing::HasSubstr(attempt.refusal));
            EXPECT_EQ(game->penalty, penalty);
        } else {
            EXPECT_EQ(trouble, "");
            EXPECT_EQ(game->penalty, penalty + 0.5f);
        }
    }
}

// Half out it would still count as in its place, and the weapon fire like that.
TEST_P(WeaponTest, WhatIsLatchedStaysInItsSeat) {
    constexpr float kGives = 2;  // millimetres
    for (const GameStartMode mode : {GameStartMode::firing, GameStartMode::detaching}) {
        start(mode);
        for (DetailController* part : game->details) {
            const auto* latched = dynamic_cast<const LatchedPart*>(part);
            if (!latched || !latched->isLatched() || part->object->layer() != Layer::touchable) continue;
            const std::string trouble = tryAside([&]() -> std::string {
                const Object& path = *latched->AttachedBounds;
                if (!finger->grab(*part)) return "";
                if (path.child(0)) finger->drag(DetailController::alongPath(&path));
                const float out = glm::distance(part->object->position(), path.position()) * scene->scale;
                return latched->isLatched() && out > kGives ? "it comes out " + std::to_string(out) : "";
            });
            EXPECT_EQ(trouble, "") << part->object->name;
        }
    }
}

TEST_P(WeaponTest, EndsATutorialOnAWrongStep) {
    const std::pair<GameStartMode, GameStartMode> tutorials[] = {
        {GameStartMode::detaching, GameStartMode::tutorial_detach},
        {GameStartMode::attaching, GameStartMode::tutorial_attach}};
    for (const auto& [mode, tutorial] : tutorials) {
        for (const Attempt& attempt : hints().attempts) {
            if (!attempt.isPenalised() || attempt.mode != mode) continue;
            SCOPED_TRACE(attempt.what);
            start(tutorial);
            finger->play(attempt.before);
            const std::string trouble = finger->play(attempt.tried);
            // So near to what the tutorial shows a finger takes that.
            if (trouble.find("can't be grasped") != std::string::npos) continue;
            EXPECT_EQ(game->gameState, GameController::game_over) << trouble;
            return;
        }
    }
    FAIL() << "the weapon names no step out of order";
}

TEST_P(WeaponTest, FiresUntilEmptyAndAgainAfterARefill) {
    start(GameStartMode::firing);
    const auto* cartridge = scene->findOne<BulletEmmiter>();
    for (const int slowness : {0, 1}) {
        SCOPED_TRACE("slow motion " + std::to_string(slowness));
        if (slowness > 0 && hints().refill) refill();
        ASSERT_EQ(finger->play(slowness == 0 ? hints().load : hints().reload), "");
        if (slowness > 0 && !hints().slideStop.empty()) pushDown(hints().slideStop);
        if (cartridge && !scene->findOne<OpenBolt>()) {
            ASSERT_EQ(cartridge->state, BulletEmmiter::zatvor) << "nothing is chambered";
        }
        const int loaded = slowness > 0 && hints().refilled ? hints().refilled : hints().capacity;
        int fired = 0;
        const Recording heard(*scene);
        while (fired < loaded) {
            const int casesBefore = countCases(*scene);
            const int inPull = pullTrigger(hints().shotsPerPull == 1 ? kShortPull : kLongPull);
            ASSERT_GT(inPull, 0) << "after " << fired << " shots";
            if (hints().shotsPerPull == 1) {
                ASSERT_EQ(inPull, 1);
            }
            fired += inPull;
            if (!hints().between.empty()) {
                if (fired >= loaded) break;  // an empty magazine may keep the bolt from closing
                ASSERT_EQ(finger->play(hints().between), "");
            }
            // The oldest case is used again when all have been thrown out.
            ASSERT_EQ(countCases(*scene), std::min(casesBefore + inPull, mostCases(*scene)));
        }
        EXPECT_EQ(fired, loaded);
        EXPECT_LE(heard.peak(), 1) << "its sounds add up to more than a sound device can play";
        EXPECT_EQ(pullTrigger(kLongPull), 0) << "it fires without cartridges";
        EXPECT_LE(countHiddenCases(*scene), countCases(*scene) / 5) << "cases lie under the weapon";
        expectSoundPlaces();
        game->ToggleTimeScale();
    }
}

TEST_P(WeaponTest, FiresTurnedOver) {
    start(GameStartMode::firing);
    game->FlipRootDetail();
    finger->wait(60);
    ASSERT_EQ(finger->play(hints().load), "");
    if (!game->rootDetail->isFlipped) {  // what loads it is on the other side
        game->FlipRootDetail();
        finger->wait(60);
    }
    EXPECT_GT(pullTrigger(kShortPull), 0);
    EXPECT_TRUE(game->rootDetail->isFlipped) << "the trigger can't be pulled on this side";
}

TEST_P(WeaponTest, FiresSteadyBurstsWhenSetToAutomatic) {
    if (hints().automatic.empty()) GTEST_SKIP() << "it has no such selector";
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    const int burst = pullTrigger(20);
    EXPECT_GT(burst, 1);
    EXPECT_LT(burst, hints().capacity) << "it goes on when the trigger is let go";

    holdTrigger();
    const Recording heard(*scene);
    std::vector<int> pauses;
    for (int steps = 0; steps < 8 * hints().capacity && shots() < hints().capacity; ++steps) {
        const int before = shots();
        finger->wait();
        if (pauses.empty() || shots() > before) pauses.push_back(0);
        ++pauses.back();
    }
    EXPECT_EQ(shots(), hints().capacity);
    EXPECT_LE(heard.peak(), 1) << "its sounds add up to more than a sound device can play";
    ASSERT_GT(pauses.size(), 4u);
    const auto [least, most] = std::minmax_element(pauses.begin() + hints().quickShots, pauses.end() - 1);
    EXPECT_LE(*most - *least, 1) << "steps between two shots";
}

TEST_P(WeaponTest, MakingItSafeFiresNothing) {
    start(GameStartMode::firing);
    const std::string safe = movesToSafe();
    if (safe.empty()) GTEST_SKIP() << "it has no safety";
    for (const std::string& set : {std::string(), hints().automatic}) {
        for (const int slowness : {0, 1}) {
            SCOPED_TRACE("set by '" + set + "', slow motion " + std::to_string(slowness));
            start(GameStartMode::firing);
            ASSERT_EQ(finger->play(hints().load + (set.empty() ? "" : "; " + set)), "");
            if (slowness > 0) game->ToggleTimeScale();
            ASSERT_EQ(finger->play(safe), "");
            finger->wait(60);
            EXPECT_EQ(pullTrigger(kShortPull), 0);
            EXPECT_EQ(shots(), 0);
            finger->wait(120);
            EXPECT_TRUE(game->tutor_animation->isHinted(*movesOfText(safe).back().part))
                << "nothing tells why";
        }
    }
}

TEST_P(WeaponTest, NoStockFoldsIntoTheTable) {
    constexpr float kSunk = 0.05f;
    start(GameStartMode::firing);
    for (DetailController* part : game->details) {
        if (!dynamic_cast<SideFoldingStock*>(part) || liesLoose(*part)) continue;
        std::string mistake;
        const TutorClip fold =
            TutorClip::parse(*scene, "fold: " + part->object->name + " to folded", mistake);
        ASSERT_EQ(mistake, "");
        for (const bool isTurned : {false, true}) {
            SCOPED_TRACE(part->object->name + (isTurned ? ", turned over" : ""));
            game->Replay();
            if (isTurned) game->FlipRootDetail();
            finger->wait(60);
            float lowest = 0;
            const auto isSunk = [&] {
                lowest = std::min(lowest, solidBounds(*part->object).min.y);
                return lowest < -kSunk;
            };
            finger->playUntil(isSunk, fold);  // or as far as it goes
            EXPECT_GE(lowest, -kSunk);
        }
    }
}

TEST_P(WeaponTest, SurvivesTwoPlayfulFingers) {
    start(GameStartMode::firing);
    scene->setSeed(7);
    Object& eye = *scene->findOne<Camera>()->object;
    const Vec3 nearness = eye.localPosition();
    PlayfulFingers fingers(*scene);
    for (int step = 0; step < 60 * 120; ++step) {
        if (step % 500 == 499) game->FlipRootDetail();
        if (step % 700 == 699) game->ToggleTransparent();
        if (step % 900 == 899) game->ToggleTimeScale();
        fingers.play();
        if (step % 600 == 0) expectSoundPlaces();
    }
    fingers.letGo();
    game->timeScaleLevel = 2;
    game->ToggleTimeScale();
    game->gameMode = GameController::detaching_attaching1;
    game->Replay();
    // They may have left it too far away for thin parts, or too near for all.
    eye.setLocalPosition(nearness * 1.3f);
    finger->wait();
    playTutorial(true, GameController::playing);
    playTutorial(false, GameController::win);
}

// Somebody has put some parts on in any order, and left them there: it can always be taken apart again, and
// then be put together. ARMOURER_ROUNDS=1000 tries more often.
TEST_P(WeaponTest, OneFingerCanAlwaysWin) {
    start(GameStartMode::attaching);
    const std::vector<ClipMove> apart = movesOf(game->tutor_animation->detachingClips());
    const std::vector<ClipMove> together = movesOf(game->tutor_animation->attachingClips());
    std::mt19937 chance(1);
    const auto pushHome = [&] {
        for (DetailController* part : game->details) {
            constexpr float kHome = 0.02f;
            const bool comesOff = !part->way().isEmpty() && part->way().comesOff();
            if (!comesOff || part->standing() != 0 || part->travelled() < kHome) continue;
            finger->bring({.part = part, .leg = part->way().current().number, .fraction = 0});
            finger->letGoOfAll();
        }
    };
    // What doesn't go now may go when the slide has been pushed home, or after something else did.
    std::string trouble;
    const auto tryAll = [&](const std::vector<ClipMove>& moves, bool leavesSomeOut, bool closesFirst) {
        trouble = whereParts();
        for (const ClipMove& move : moves) {
            if (leavesSomeOut && chance() % 6 == 0) continue;
            game->gameState = GameController::playing;
            if (closesFirst) pushHome();
            const int before = move.part->way().current().number;
            if (finger->bring(move).empty()) continue;
            if (move.part->way().current().number != before) {
                // It has gone elsewhere, which may be as good, or not.
                if (chance() % 2) finger->bring({.part = move.part, .leg = before});
                continue;
            }
            pushHome();
            if (const std::string why = finger->bring(move); !why.empty()) trouble += "\n" + why;
        }
        finger->letGoOfAll();
        finger->waitForRest();
    };
    const auto wins = [&] {
        constexpr int kTries = 12;
        for (int i = 0; i < kTries; ++i) {
            tryAll(apart, i > 0, i % 2);  // one of them may be what stands in the way
            if (game->field_strip_state != GameController::all_detached) continue;
            tryAll(together, false, false);
            if (game->field_strip_state == GameController::all_attached) return true;
        }
        return false;
    };
    const int rounds = wantedRounds(4);
    for (int round = 0; round < rounds; ++round) {
        game->Replay();
        finger->wait();
        std::vector<ClipMove> some = together;
        std::shuffle(some.begin(), some.end(), std::mt19937(static_cast<unsigned>(round)));
        some.resize((some.size() + 1) / 2);
        std::string done;
        for (const ClipMove& move : some) {
            game->gameState = GameController::playing;
            if (finger->bring(move).empty()) done += move.part->object->name + "; ";
            finger->letGoOfAll();
        }
        ASSERT_TRUE(wins()) << "after " << done << "it doesn't go on" << trouble << "\nnow" << whereParts();
    }
}

// Somebody unloads it, makes it safe, and goes on; what doesn't go is tried again with the safety off.
TEST_P(WeaponTest, IsStrippedAndPutTogetherThoughMadeSafe) {
    start(GameStartMode::detaching_attaching);
    const TutorClip safe{"safe", movesOfText(movesToSafe()), {}};
    if (safe.moves.empty()) GTEST_SKIP() << "it has no safety";
    std::vector<ClipMove> unsafe;
    for (const ClipMove& move : safe.moves)
        unsafe.push_back({.part = move.part, .leg = move.part->way().current().number});
    const std::vector<TutorClip> apart = game->tutor_animation->detachingClips();
    const std::vector<TutorClip> rest(apart.begin() + 2, apart.end());
    for (size_t i = 0; i < 2; ++i)
        ASSERT_EQ(finger->play(apart[i]), "");
    finger->play(safe);

    std::string trouble;
    const auto reaches = [&](GameController::FieldStripState wanted,
                             const std::vector<std::vector<ClipMove>>& tries) {
        for (const std::vector<ClipMove>& moves : tries) {
            trouble.clear();
            for (const ClipMove& move : moves)
                trouble += finger->bring(move) + "\n";
            finger->letGoOfAll();
            if (game->field_strip_state == wanted) return true;
        }
        return false;
    };
    // The safety may have let the hammer down: then it is cocked again.
    ASSERT_TRUE(reaches(GameController::all_detached, {movesOf(rest), unsafe, movesOf(rest), movesOf(apart)}))
        << trouble << whereParts();
    const std::vector<ClipMove> together = movesOf(game->tutor_animation->attachingClips());
    EXPECT_TRUE(reaches(GameController::all_attached, {together, unsafe, together}))
        << trouble << whereParts();
}

TEST_P(WeaponTest, LosesNoPartHoweverItIsHandled) {
    const int rounds = wantedRounds(40);
    start(GameStartMode::attaching);
    scene->setSeed(11);
    PlayfulFingers fingers(*scene, game->details);
    for (int round = 1; round <= rounds; ++round) {
        for (int step = 0; step < 60; ++step)
            fingers.play();
        game->FlipRootDetail();  // often with parts in hand
        game->gameState = GameController::playing;
        if (round % 20 != 0) continue;
        SCOPED_TRACE("round " + std::to_string(round));
        fingers.letGo();
        finger->wait(120);  // what is thrown on the table as it is turned over comes to rest
        expectAllInReach();
        if (HasFailure()) return;
    }
}

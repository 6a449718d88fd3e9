#include "testing/weapon_test.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <stdexcept>

#include "catalogue/i18n_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/audio/voices.h"
#include "engine/base/files.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "studio/studio.h"
#include "testing/restless.h"
#include "testing/rounds.h"

namespace {

constexpr float kRoomAroundPart = 0.1f;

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

// Whether a shot has driven it all the way back.
bool isThrownOpen(const Breech* breech) {
    constexpr float kOpen = 0.7f;
    return !breech || (breech->getOpenPercent() > kOpen && !breech->isDriven());
}

}  // namespace

// Whether there is a point of the part that nothing covers.
bool WeaponTest::isSeen(const DetailController& part) {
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

std::vector<ClipMove> movesOf(const std::vector<TutorClip>& clips) {
    std::vector<ClipMove> moves;
    for (const TutorClip& clip : clips)
        moves.insert(moves.end(), clip.moves.begin(), clip.moves.end());
    return moves;
}

int wantedRounds(int usual) {
    const char* wanted = std::getenv("ARMOURER_ROUNDS");
    return wanted ? std::atoi(wanted) : usual;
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
    // What is seen is looked at here for the first time, and not anew in each copy of the process.
    scene->sight().along(Ray());
}

Studio& WeaponTest::studio() {
    // It stays open to the end: whoever looks for leaks then still sees whose they are.
    static auto* const one = new Studio;
    return *one;
}

void WeaponTest::leavePicture(const DetailController* part) try {
    static bool isTaken = false;  // they take longer than many a test
    if (!finger || std::exchange(isTaken, true)) return;
    ContactSheet sheet;
    const auto take = [&](const std::string& title, const Box& region) {
        sheet.add(studio().photograph(*scene, region, ContactSheet::kWidth, ContactSheet::kHeight), title);
    };
    const Object& frame = *scene->find("frame");
    take("where it failed", seenBounds(frame));
    if (!part) part = finger->lastPart();
    if (part) {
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
    Restless restless(*game);
    const Finger::LookingOn watching(*finger, [&] { restless.watch(); });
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
    EXPECT_EQ(restless.told(), "") << "they lay still, and nobody took them";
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
        EXPECT_LT(std::abs(place.x) + std::abs(place.z), 7) << object->name << " is out of reach";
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

void WeaponTest::fireSlowly(const std::function<void()>& look) {
    constexpr int kPatience = 900;
    start(GameStartMode::firing);
    scene->setSeed(1);
    const Finger::LookingOn watching(*finger, look);
    finger->wait();  // it is seen at rest first
    ASSERT_EQ(finger->play(hints().load), "");
    game->ToggleTimeScale();
    game->ToggleTimeScale();
    holdTrigger();
    for (int i = 0; i < kPatience && shots() == 0; ++i)
        finger->wait();
    ASSERT_GT(shots(), 0) << "it does not fire";
    const Breech* breech = nullptr;
    for (const auto& object : scene->objects()) {
        if (auto* found = object->get<Breech>(); found && hints().between.empty()) breech = found;
    }
    for (int i = 0; i < kPatience && !isThrownOpen(breech); ++i)
        finger->wait();
    if (hints().shotsPerPull == 1) finger->waitForRest();  // the disconnector holds what it holds
    finger->letGoOfAll();
    finger->waitForRest();
    ASSERT_EQ(finger->play(hints().between), "");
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

std::vector<ClipMove> WeaponTest::movesOfText(const std::string& text) const {
    std::string mistake;
    return TutorClip::parse(*scene, "moves: " + text, mistake).moves;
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

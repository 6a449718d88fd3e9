// Each weapon is played with by hands that take whatever they meet: nothing ends the program, and nothing
// gets lost.
#include <algorithm>
#include <array>
#include <random>

#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/base/text.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "testing/aside.h"
#include "testing/weapon_test.h"

namespace {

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

}  // namespace

std::string WeaponTest::playCuriously(unsigned number) {
    constexpr size_t kSteps = 3;
    constexpr size_t kParts = 6;
    std::mt19937 chance(number);
    std::string story;
    const auto say = [&story](const std::string& next) {
        tellIfCrashed(next + "; ");
        story += next + "; ";
    };
    const auto play = [&](const std::string& moves) {
        if (moves.empty()) return;
        say(moves);
        finger->play(moves);
        finger->letGoOfAll();
    };
    const auto shoot = [&] {
        say("pull the trigger");
        pullTrigger(static_cast<int>(chance() % 40));
    };
    const auto bring = [&](const ClipMove& move) {
        say(move.part->object->name + " to " + move.part->way().at(move.leg)->name);
        const bool isThere = finger->bring(move).empty();
        if (!move.isHeld) finger->letGoOfAll();
        return isThere;
    };
    const auto pull = [&](DetailController& part) {
        const Vec3 way(static_cast<float>(chance() % 7) / 10 - 0.3f, 0, 0.3f);
        say("pull " + part.object->name + " to and fro");
        if (finger->grab(part)) {
            finger->drag(way);
            finger->drag(way * -2.0f);
        }
        finger->letGoOfAll();
    };

    std::vector<DetailController*> parts;
    std::ranges::copy_if(game->details, std::back_inserter(parts), [](const DetailController* part) {
        return part->object->isActive() && !part->object->get<BulletShell>();
    });
    play(hints().load);
    shoot();
    const std::vector<TutorClip> clips = game->tutor_animation->clipsFor(game->isDetachingGame());
    for (size_t i = 0; i < std::min(clips.size(), kSteps) && !game->isFiringGame(); ++i) {
        const bool isForgotten = chance() % 6 == 0;
        for (const ClipMove& move : clips[i].moves)
            if (!isForgotten) bring(move);
        finger->letGoOfAll();
    }
    // A drum, or a silencer, takes the place of what is on the weapon.
    for (DetailController* part : parts) {
        if (!game->isFiringGame() || part->way().isEmpty() || !liesLoose(*part)) continue;
        const ClipMove home{.part = part, .leg = part->way().first()};
        if (!bring(home)) {
            play(hints().frees);
            if (scene->find(hints().magazine)) play(std::string(hints().magazine) + " to detached");
            play(hints().load);
            bring(home);
        }
        for (DetailController* hold : parts)
            if (hold != part && part->isFreedBy(*hold)) pull(*hold);
    }
    std::ranges::shuffle(parts, chance);
    parts.resize(std::min(parts.size(), kParts));  // another round takes others
    for (DetailController* part : parts) {
        if (game->gameState >= GameController::game_over) {
            say("again");
            game->Replay();
        }
        std::vector<int> next;
        for (const Transition& transition : part->way().transitions())
            if (transition.from == part->way().current().number) next.push_back(transition.to);
        if (next.empty() || chance() % 2) {
            pull(*part);
        } else {
            bring({.part = part, .leg = next[chance() % next.size()]});
        }
        if (chance() % 8 == 0) shoot();
    }
    return story;
}

// ARMOURER_ROUNDS=100 plays more of them.
TEST_P(WeaponTest, SurvivesCuriousHandsInEveryGame) {
    using Game = GameController;
    constexpr std::array kGames = {Game::firing,    Game::detaching,       Game::detaching_attaching1,
                                   Game::attaching, Game::tutorial_detach, Game::tutorial_attach};
    const int rounds = wantedRounds(1);
    start(GameStartMode::firing);
    for (size_t i = 0; i < kGames.size(); ++i) {
        // That one has rules of its own from the start; a scene takes long to load.
        if (kGames[i] == Game::tutorial_attach) start(GameStartMode::tutorial_attach);
        for (int round = 0; round < rounds; ++round) {
            const std::string trouble = tryAside([&]() -> std::string {
                game->StartGame(kGames[i]);
                finger->wait();
                const auto number = static_cast<size_t>(round) * kGames.size() + i;
                const std::string story = playCuriously(static_cast<unsigned>(number));
                finger->wait(60);
                const auto lost = std::ranges::find_if(game->details, [](const DetailController* part) {
                    return liesLoose(*part) && isLost(*part);
                });
                return lost == game->details.end() ? "" : story + (*lost)->object->name + " is lost";
            });
            EXPECT_EQ(trouble, "") << "game mode " << kGames[i] << ", round " << round;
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
    // The zoom stays. They may have left it too far away for thin parts, or too near for all.
    eye.setLocalPosition(nearness);
    finger->wait();
    playTutorial(true, GameController::playing);
    playTutorial(false, GameController::win);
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

// The tutorials of each weapon lead to the end, whatever a hand does in between.
#include <gmock/gmock.h>

#include <algorithm>
#include <set>

#include "core/firing/bullet_emmiter.h"
#include "core/game/clip_player.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/sight.h"
#include "testing/aside.h"
#include "testing/ghost_track.h"
#include "testing/hurried_hand.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"

namespace {

const std::string kWrongStep = "the click is itself a wrong step: ";

// What goes at a touch: it fires, sets how the weapon does that, or how much gas drives it, or is a button or
// a pin that lets something go.
bool goesAtATouch(const DetailController& part) {
    if (const auto* hold = dynamic_cast<const MagazineCatch*>(&part)) return hold->freesAtTouch;
    if (const auto* button = dynamic_cast<const ReleaseButton*>(&part)) {
        const bool isAskedFor = dynamic_cast<const GameController&>(*part.game).uses(part);
        return button->freesAtTouch || isAskedFor;
    }
    const Legs& legs = part.way();
    const bool isButton = !legs.isEmpty() && !legs.comesOff() && !legs.current().heldSprings.empty();
    const auto* lever = dynamic_cast<const Selector*>(&part);
    return isButton || setsFire(part) || (lever && lever->goesAtTouch) ||
           dynamic_cast<const Trigger*>(&part) || dynamic_cast<const TakeDownPin*>(&part) ||
           dynamic_cast<const GasPlug*>(&part);
}

}  // namespace

std::string WeaponTest::stuckAfterClicksOn(const std::vector<const DetailController*>& parts) {
    input() = Input();  // the mouse
    HurriedHand hand(*scene, {.pictures = 30, .beyond = 0});
    const auto isStillHeld = [this](const DetailController* part) {
        return part->touchedDown && !game->mtCtrl->keeps(*part);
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

std::string WeaponTest::loosenedByTaps() {
    constexpr int kShort = 3, kLong = 18;  // pictures
    input() = Input();                     // the mouse
    HurriedHand hand(*scene, {.pictures = 60, .beyond = 0});
    const float cost = game->penalty;
    finger->wait(60);
    const auto legOf = [](const DetailController* part) {
        return part->way().isEmpty() || !part->object->isActive() ? "" : part->way().current().name;
    };
    for (const DetailController* part : game->details) {
        const bool isInReach = part->object->isActive() && part->object->layer() == Layer::touchable;
        const bool isOfNoUse = game->isOfNoUse(*part);
        const bool isAskedFor = game->wants(*part);
        if (!isInReach || part == game->rootDetail || (goesAtATouch(*part) && !isOfNoUse)) continue;
        for (const int pictures : {kShort, kLong}) {
            std::vector<std::string> before;
            std::ranges::transform(game->details, std::back_inserter(before), legOf);
            if (!hand.click(*part, pictures)) break;
            finger->waitForRest();  // what comes off still later does so at the next tap
            const DetailController* taken = game->mtCtrl->lastHeld();
            if (taken != part && taken != part->handsOnTo()) break;  // a button right beside it
            const auto own =
                static_cast<size_t>(std::ranges::find(game->details, part) - game->details.begin());
            const std::string tapped = "a tap on " + part->object->name;
            if (game->gameState == GameController::game_over || game->penalty > cost)
                return tapped + " is a wrong step";
            // What ghosts ask for lets something go by that.
            if (isAskedFor && legOf(part) != before[own]) break;
            if (isOfNoUse && legOf(part) != before[own])
                return tapped + " does something, though no step wants that";
            // A sight, a lid or a leg may be set by a click.
            for (size_t i = 0; i < before.size(); ++i) {
                const auto* moved = dynamic_cast<const DetailDetachable*>(game->details[i]);
                if (moved && legOf(moved) != before[i] && moved->standing() != moved->home() &&
                    !setsFire(*moved))
                    return tapped + " takes " + moved->object->name + " to '" + legOf(moved) + "'";
            }
        }
    }
    return {};
}

std::string WeaponTest::putOnByTap(const DetailController& part) {
    finger->wait(30);
    if (!liesLoose(part)) return {};
    input() = Input();  // the mouse
    HurriedHand(*scene, {.pictures = 60, .beyond = 0}).click(part);
    return liesLoose(part) ? "" : "a tap puts " + part.object->name + " on again";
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
        const Object& eye = *scene->findOne<Camera>()->object;
        const Vec3 seenFrom = eye.position();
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
            if (!game->rootDetail->isFlipped) {
                EXPECT_EQ(eye.position(), seenFrom) << clip.name << " moves the picture";
            }
            for (const DetailController* part : game->details) {
                const bool isCartridge = part->object->get<BulletShell>();
                if (!liesLoose(*part) || part->object->layer() != Layer::touchable || isCartridge) continue;
                const Vec2 seen(scene->findOne<Camera>()->toScreen(solidBounds(*part->object).centre()));
                EXPECT_EQ(seen, glm::clamp(seen, Vec2(0), window)) << clip.name << ": " << part->object->name;
                EXPECT_FALSE(liesHidden(*part)) << clip.name << ": " << part->object->name << " is hidden";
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
    const Sight& sight = scene->sight();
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
                finger->wait(30);  // until it would tell what is in the way
                const std::string& told = game->guiCtrl->txtTutorHelp->text;
                EXPECT_FALSE(told.starts_with("First ")) << action.name << ", and then: " << told;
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
        for (const auto& object : scene->objects())
            EXPECT_FALSE(object->isActive() && object->get<Ghost>()) << object->name << " is still shown";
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

TEST_P(WeaponTest, ATapLoosensNothing) {
    for (const bool isDetaching : {true, false}) {
        start(isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach);
        for (const TutorClip& clip : game->tutor_animation->clipsFor(isDetaching)) {
            EXPECT_EQ(tryAside([this] { return loosenedByTaps(); }), "") << "before " << clip.name;
            for (const TutorClip& action : clip.actions()) {
                ASSERT_EQ(finger->play(action), "");
                finger->letGoOfAll();
                const DetailController& laid = *action.moves.back().part;
                if (!isLoose(laid)) continue;
                EXPECT_EQ(tryAside([&] { return putOnByTap(laid); }), "") << action.name;
            }
        }
    }
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(game->tutor_animation->clipToFire()), "");
    EXPECT_EQ(tryAside([this] { return loosenedByTaps(); }), "") << "loaded";
}

// Who is shown a lever that goes over clicks on it.
TEST_P(WeaponTest, AClickTurnsOverWhatAStepAsksFor) {
    for (const bool isDetaching : {true, false}) {
        start(isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach);
        for (const TutorClip& clip : game->tutor_animation->clipsFor(isDetaching)) {
            for (const TutorClip& action : clip.actions()) {
                const ClipMove& move = action.moves.front();
                const Legs& way = move.part->way();
                const auto isRest = [&](const Leg* leg) {
                    return leg->turns != Leg::none && way.wayToRest({leg, Legs::kAtRest}).back().leg == leg;
                };
                const bool isLever = !way.isEmpty() && !way.comesOff() && way.current().number != move.leg &&
                                     isRest(&way.current()) && isRest(way.at(move.leg));
                const auto click = [&] {
                    finger->wait(60);
                    input() = Input();  // the mouse
                    HurriedHand(*scene, {.pictures = 60, .beyond = 0}).click(*move.part);
                    finger->wait(60);
                    return way.current().name;
                };
                if (isLever) {
                    EXPECT_EQ(tryAside(click), way.at(move.leg)->name) << action.name;
                }
                ASSERT_EQ(finger->play(action), "");
                finger->letGoOfAll();
            }
        }
    }
}

// Who is told to press a button clicks on it.
TEST_P(WeaponTest, AClickIsEnoughForTheButtonThatAStepAsksFor) {
    start(GameStartMode::tutorial_detach);
    for (const TutorClip& clip : game->tutor_animation->detachingClips()) {
        for (const TutorClip& action : clip.actions()) {
            const auto* button = dynamic_cast<const ReleaseButton*>(action.moves.front().part);
            const bool isScrew = button && button->screwedAngle != DetailController::kNoAngle;
            // Where it has nothing to free the step doesn't show it.
            if (button && !isScrew && !button->hasFreed(action.moves.front().leg)) {
                const auto click = [&] {
                    finger->wait(60);
                    input() = Input();  // the mouse
                    HurriedHand(*scene, {.pictures = 60, .beyond = 0}).click(*button);
                    finger->wait(30);
                    return std::string(button->state == ReleaseButton::pressed ? "pressed" : "out");
                };
                EXPECT_EQ(tryAside(click), "pressed") << action.name << ": " << button->object->name;
            }
            ASSERT_EQ(finger->play(action), "");
            finger->letGoOfAll();
        }
    }
}

TEST_P(WeaponTest, AHurriedHandDoesEachStepAtTheFirstTry) {
    for (const Slip& slip : playHurriedly(hints().weapon))
        ADD_FAILURE() << slip.clip << ", " << slip.how << ": " << slip.why;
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
            // A finger so near to what the tutorial shows takes that: then this may not go well, either.
            const std::string notReady = finger->play(attempt.before);
            const std::string trouble = finger->play(attempt.tried);
            const bool isOver = game->gameState == GameController::game_over;
            if (!isOver && (notReady + trouble).find("can't be grasped") != std::string::npos) continue;
            EXPECT_TRUE(isOver) << trouble << (notReady.empty() ? "" : "; before that: ") << notReady;
            return;
        }
    }
    FAIL() << "the weapon names no step out of order";
}

// Each weapon is taken apart and put together.
#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>
#include <random>

#include "core/game/clip_player.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "engine/scene/sight.h"
#include "studio/studio.h"
#include "testing/aside.h"
#include "testing/weapon_test.h"

namespace {

constexpr float kStickingOut = 0.03f;

}  // namespace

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
    const Sight& sight = scene->sight();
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
    const auto countSounds = [&] {
        int sounds = 0;
        onClipPlayed = [&](const Clip&, float, float) { ++sounds; };
        finger->wait(30);
        onClipPlayed = nullptr;
        return sounds;
    };
    for (const GameStartMode mode : {GameStartMode::detaching, GameStartMode::attaching}) {
        start(mode);
        for (DetailController* part : game->details) {
            if (part->object->name == hints().trigger) continue;  // held, it may go on firing
            if (!part->object->isActive() || !finger->grab(*part)) continue;
            finger->wait(120);  // some work themselves out while they are held
            EXPECT_LT(countSounds(), kFalling) << part->object->name;
            finger->letGo();
        }
    }
    start(GameStartMode::firing);
    for (DetailController* part : game->details) {
        const Legs& legs = part->way();
        if (part->object->name == hints().trigger || !part->object->isActive() || legs.isEmpty() ||
            part->isOff())
            continue;
        const auto next = std::ranges::find(legs.transitions(), legs.current().number, &Transition::from);
        const bool isAtRest = !legs.current().path && next != legs.transitions().end();
        const Leg& leg = isAtRest ? *legs.at(next->to) : legs.current();
        if (!leg.path || leg.isLoose) continue;
        finger->bring({part, leg.number, 1, true});
        finger->wait(30);
        EXPECT_LT(countSounds(), kFalling) << part->object->name << " at the end of its way";
        finger->letGoOfAll();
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
        const bool isRefused = !attempt.isPenalised() && attempt.refusal != Attempt::costsNothing;
        if (isRefused) {
            EXPECT_THAT(trouble, testing::HasSubstr(attempt.refusal));
        } else {
            EXPECT_EQ(trouble, "");
        }
        EXPECT_EQ(game->penalty, penalty + (attempt.isPenalised() ? 0.5f : 0.0f));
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

// A spread leg leans outwards on one side of the weapon, and on the table it can't.
TEST_P(WeaponTest, AHandTurnsALegAboutItsPinAndNotIntoTheTable) {
    constexpr float kSunk = 0.01f;
    start(GameStartMode::firing);
    for (DetailController* leg : game->details) {
        if (!dynamic_cast<FoldingLeg*>(leg)) continue;
        for (const bool isTurned : {false, true}) {
            SCOPED_TRACE(leg->object->name + (isTurned ? ", turned over" : ""));
            game->Replay();
            if (isTurned) game->FlipRootDetail();
            finger->wait(60);
            float lowest = 0;
            const Finger::LookingOn look(*finger,
                                         [&] { lowest = std::min(lowest, snugBounds(*leg->object).min.y); });
            const Vec3 standing = leg->object->localEuler();
            ASSERT_TRUE(finger->grab(*leg));
            finger->wait(5);
            EXPECT_EQ(leg->object->localEuler(), standing);
            for (const int next : {FoldingLeg::folded, FoldingLeg::spread, FoldingLeg::folded})
                EXPECT_EQ(finger->bring({.part = leg, .leg = next}), "");
            EXPECT_GE(lowest, -kSunk);
        }
    }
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
    const TutorClip safe{"safe", movesOfText(hints().safe), {}};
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

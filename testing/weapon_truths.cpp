// What holds of every weapon, whatever it is made of: on safe nothing fires, nor does a weapon that lacks a
// part of its action. The levers and parts are found in its scene.
#include <algorithm>
#include <array>
#include <set>

#include "core/firing/bullet_emmiter.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/loading_port.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/striker.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/parts/legs.h"
#include "studio/studio.h"
#include "testing/aside.h"
#include "testing/weapon_test.h"

namespace {

constexpr int kPull = 45;  // steps

// A hand that does what it can of that, and passes over the rest.
void tryAll(Finger& finger, const std::vector<ClipMove>& moves, const DetailController* without = nullptr) {
    for (const ClipMove& move : moves) {
        if (move.part == without) continue;
        if (!finger.bring(move).empty()) finger.letGoOfAll();
    }
    finger.letGoOfAll();
}

// What it takes to fire a cartridge, by the names that all scenes give it.
constexpr std::array kAction = {"barrel", "receiver",  "bolt",    "boltHead", "boltCarrier", "slide",
                                "hammer", "firingPin", "striker", "cylinder", "trigger",     "cockingPiece"};

// What keeps it from leaving the weapon now, or from going on.
int hindrances(const DetailController& part) {
    const Legs& legs = part.way();
    int goal = legs.first();
    for (const Transition& way : legs.transitions()) {
        if (!part.isOff() && legs.at(way.to)->isLoose) goal = way.to;
    }
    return part.game->hindrancesFor(part) + legs.hindrancesTo(goal, part.isOff() ? 0 : -1);
}

// On the assembled weapon one of them rides on the other.
bool ridesOn(const DetailController& one, const DetailController& other) {
    const Object* carrier = one.carrierOn(*one.way().at(one.way().first()));
    while (carrier && carrier != other.object) {
        const auto* part = carrier->get<DetailController>();
        const bool isLoose = part && part->isOff();
        carrier = isLoose ? part->carrierOn(*part->way().at(part->way().first())) : carrier->parent();
    }
    return carrier != nullptr;
}

}  // namespace

TEST_P(WeaponTest, StaysSafeWhateverElseIsDrawn) {
    start(GameStartMode::firing);
    const std::vector<ClipMove> safe = movesOfText(hints().safe);
    if (safe.empty()) {
        for (const DetailController* part : game->details)
            EXPECT_FALSE(part->way().canBeSafe()) << part->object->name << " makes it safe";
        return;
    }
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_EQ(finger->play(hints().safe), "");
    for (DetailController* part : std::vector(game->details)) {
        const Legs& legs = part->way();
        const bool isInReach = part->object->layer() == Layer::touchable && part->object->isActive();
        const bool isOfSafety = std::ranges::count(safe, part, &ClipMove::part) > 0;
        if (legs.isEmpty() || part->isOff() || !isInReach || isOfSafety ||
            part->object->name == hints().trigger)
            continue;
        const auto next = std::ranges::find(legs.transitions(), legs.current().number, &Transition::from);
        const bool slides = legs.current().path != nullptr;
        if (!slides && next == legs.transitions().end()) continue;
        const ClipMove drawn{part, slides ? legs.current().number : next->to, slides ? 1.0f : -1.0f, true};
        const auto firesWhile = [&](const std::function<void()>& act) {
            const bool isSafeStill = std::ranges::all_of(
                safe, [](const ClipMove& move) { return move.part->way().current().number == move.leg; });
            const int before = shots();
            act();
            return isSafeStill && shots() > before;
        };
        const auto pull = [&] { pullTrigger(kPull); };
        const auto letGo = [&] {
            finger->letGoOfAll();
            finger->wait(30);
        };
        EXPECT_EQ(tryAside([&] {
                      finger->bring(drawn);
                      const bool fires = firesWhile(pull) || firesWhile(letGo) || firesWhile(pull);
                      return std::string(fires ? "it fires" : "");
                  }),
                  "")
            << "with " << part->object->name << " drawn";
    }
}

// Put together without it, and loaded as far as that goes; then it is moved past the weapon, and back.
TEST_P(WeaponTest, ShootsOnlyWithAllPartsOfItsAction) {
    start(GameStartMode::firing);
    const TutorialAnimationController& tutor = *game->tutor_animation;
    const std::vector<ClipMove> together = movesOf(tutor.attachingClips());
    tryAll(*finger, movesOf(tutor.detachingClips()));
    const auto* cartridge = scene->findOne<BulletEmmiter>();
    for (const char* name : kAction) {
        const Object* object = scene->find(name);
        auto* part = object ? object->get<DetailController>() : nullptr;
        if (!part || !part->isOff()) continue;
        const auto isWrong = [&]() -> std::string {
            tryAll(*finger, together, part);
            tryAll(*finger, movesOfText(hints().reload), part);
            tryAll(*finger, movesOfText(hints().load), part);
            if (!part->isOff()) return "";
            std::string wrong;
            const auto look = [&] {
                const bool isHolding = cartridge && cartridge->movesAfter() == part;
                if (isHolding && part->isOff() && cartridge->state == BulletEmmiter::zatvor)
                    wrong = "it chambers a round";
                if (part->isOff() && shots() > 0) wrong = "it fires";
            };
            const bool hasTrigger = scene->find(hints().trigger)->layer() == Layer::touchable;
            if (hasTrigger) pullTrigger(kPull);
            look();
            const Finger::LookingOn watching(*finger, look);
            const Box weapon = seenBounds(*game->rootDetail->object);
            for (const float end : {weapon.min.x, weapon.max.x, weapon.min.x}) {
                if (part->isOff() && finger->grab(*part)) finger->carry(*part, {end, 0, weapon.min.z});
            }
            finger->letGoOfAll();
            return wrong;
        };
        EXPECT_EQ(tryAside(isWrong), "") << "without " << name;
    }
}

// What is filled past its open bolt takes and gives cartridges there, and only then.
TEST_P(WeaponTest, AClosedBoltCoversTheLoadingPort) {
    start(GameStartMode::firing);
    auto* port = scene->findOne<LoadingPort>();
    if (!port) GTEST_SKIP() << "it is filled elsewhere";
    ASSERT_EQ(finger->play(hints().load), "");
    const int before = rounds();
    finger->play(port->object->name + " loaded 1 times");
    finger->letGoOfAll();
    EXPECT_EQ(rounds(), before) << "a cartridge has gone in";
    EXPECT_FALSE(finger->grab(*port)) << "one can be taken out";
    if (hints().between.empty()) return;

    finger->letGoOfAll();
    ASSERT_EQ(finger->play("bolt to drawn 100%; bolt to drawn 60%; bolt to drawn 100%"), "");
    ASSERT_EQ(scene->findOne<BulletEmmiter>()->state, BulletEmmiter::magazin);
    EXPECT_TRUE(finger->grab(*port)) << "the one on its way into the chamber can't be taken out";
}

// One hand holds the slide back, the other lifts the stop.
TEST_P(WeaponTest, AHandLiftsTheStopOfADrawnSlide) {
    start(GameStartMode::firing);
    auto* stop = scene->findOne<SlideStop>();
    if (!stop || hints().slideStop.empty()) GTEST_SKIP() << "it has none for a hand";
    ASSERT_EQ(finger->play(hints().load), "");
    if (finger->grab(*stop) && !stop->raisedByHandWhen()) GTEST_SKIP() << "no hand lifts it";
    finger->letGoOfAll();
    ASSERT_EQ(finger->bring({stop->slide, stop->slide->way().current().number, 1, true}), "");
    finger->play(stop->object->name + " to raised held");
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_TRUE(stop->isRaised());
    EXPECT_TRUE(stop->slide->isHeldOpen);
}

// What a sear holds in the weapon nothing holds on the table.
TEST_P(WeaponTest, WhatLiesOnTheTableIsNotCocked) {
    start(GameStartMode::detaching);
    for (const TutorClip& clip : game->tutor_animation->detachingClips()) {
        for (DetailController* part : game->details) {
            auto* striker = dynamic_cast<Striker*>(part);
            const Object* carrier = part->object->parent();
            while (carrier &&
                   !(carrier->get<DetailController>() && carrier->get<DetailController>()->isOff()))
                carrier = carrier->parent();
            if (!striker || part->isOff() || !carrier || striker->CockedPos->isPartOf(*carrier)) continue;
            EXPECT_EQ(tryAside([&] {
                          finger->bring({part, part->way().current().number, 1});
                          finger->wait(30);
                          return std::string(striker->isCocked ? "it is cocked" : "");
                      }),
                      "")
                << part->object->name << " on " << carrier->name << " before " << clip.name;
        }
        ASSERT_EQ(finger->play(clip), "");
    }
}

// Of a weapon in parts nothing goes on that has nothing to hold, or that nothing holds.
TEST_P(WeaponTest, PinsAndMagazinesWaitForWhatTheyGoInto) {
    // Their lower receiver takes the magazine wherever it lies.
    const bool isTakenByLoose =
        hints().weapon == std::string("l85a2") || hints().weapon == std::string("scar");
    start(GameStartMode::attaching);
    for (const DetailController* part : game->details) {
        const Legs& legs = part->way();
        if (!part->object->isActive() || !part->isOff() || legs.isEmpty()) continue;
        const std::string& name = part->object->name;
        const bool isFastener = (name.ends_with("Pin") || name.ends_with("Screw")) && name != "firingPin" &&
                                !dynamic_cast<const LatchedPart*>(part);
        const auto on = legs.route(legs.current().number, legs.first());
        if (on.empty()) continue;
        const Object* carrier = part->carrierOn(*legs.at(on.front()->to));
        while (carrier && !carrier->get<DetailController>())
            carrier = carrier->parent();
        const bool isCarrierOff = carrier && carrier->get<DetailController>()->isOff();
        const bool isUnheld = dynamic_cast<const BoxMagazine*>(part) && isCarrierOff && !isTakenByLoose;
        if (!isFastener && !isUnheld) continue;
        EXPECT_FALSE(legs.isAllowed(*on.front()) && game->hindrancesFor(*part) == 0) << name << " goes on";
    }
}

// Under a cover that keeps it on the weapon no part goes on, but for these few.
const std::set<std::string> kGoesOnUnderCover = {"BenelliM4 chargingHandle",
                                                 "af barrelCover",
                                                 "ak107 recoilSpring",
                                                 "arisaka38 mainspring",
                                                 "g3a3 grip",
                                                 "mossberg500 elevator",
                                                 "mp5 grip",
                                                 "nambu14 barrel",
                                                 "p90 buttPlate",
                                                 "rpg7 strikerCover",
                                                 "win1873 carrierPin",
                                                 "win1873 leverScrew",
                                                 "win1873 linkPin"};

// What covers a part does so whether that leaves or goes on; and what needs it to go on holds it from then
// on.
TEST_P(WeaponTest, PartsLeaveInTheOrderInWhichTheyGoOn) {
    start(GameStartMode::detaching);
    for (const TutorClip& clip : game->tutor_animation->detachingClips()) {
        for (const ClipMove& move : clip.moves) {
            DetailController& part = *move.part;
            if (part.isOff() || !part.way().at(move.leg)->isLoose) {
                ASSERT_EQ(finger->bring(move), "");
                continue;
            }
            const auto isHinderedBy = [](const DetailController& one, const DetailController& other,
                                         int leg) {
                const int before = hindrances(one);
                const Legs::Imagining isThere(other.way(), {other.way().at(leg), 0});
                return hindrances(one) > before;
            };
            // With that one on again it leaves, or goes on, all the same.
            const auto goesTo = [&](int leg, DetailController& other) {
                return tryAside([&] {
                    finger->letGoOfAll();
                    finger->bring({.part = &other, .leg = other.way().first()});
                    const bool isOn = !other.isOff();
                    finger->bring({.part = &part, .leg = leg});
                    const bool isThere = part.way().current().number == leg;
                    return std::string(isOn && isThere && !other.isOff() ? "it goes" : "");
                });
            };
            const std::string name = hints().weapon + (" " + part.object->name);
            std::vector<DetailController*> covers;
            for (DetailController* other : game->details) {
                const bool isGone = other->object->isActive() && other->isOff() && other->way().comesOff();
                if (!isGone || ridesOn(part, *other) || ridesOn(*other, part)) continue;
                if (isHinderedBy(part, *other, other->way().first())) {
                    covers.push_back(other);
                } else if (isHinderedBy(*other, part, move.leg)) {
                    EXPECT_EQ(goesTo(move.leg, *other), "")
                        << name << " can't go on with " << other->object->name
                        << " on, but comes off: `liesUnder` says both";
                }
            }
            ASSERT_EQ(finger->bring(move), "");
            for (DetailController* cover : covers) {
                const int home = part.way().first();
                const bool isFree =
                    hindrances(*cover) > 0 || isHinderedBy(part, *cover, cover->way().first());
                if (!part.isOff() || isFree || kGoesOnUnderCover.contains(name)) continue;
                EXPECT_EQ(goesTo(home, *cover), "") << name << " can't come off with " << cover->object->name
                                                    << " on, but goes on: `liesUnder` says both";
            }
        }
        finger->letGoOfAll();
    }
}

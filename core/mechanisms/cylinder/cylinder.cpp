#include "core/mechanisms/cylinder/cylinder.h"

#include <algorithm>
#include <cmath>

#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(Cylinder);
COMPONENT(CylinderStop);

namespace {

constexpr float kFriction = 2;    // so much of its spin it loses, in a second
constexpr float kReturn = 6;      // chambers a second, back to its stop
constexpr float kGoesOn = 0.33f;  // turned further than that by a finger, it goes on to the next chamber

}  // namespace

void Cylinder::describe(Legs& legs) {
    Leg& seat = legs.leg(inside).named("attached");
    if (!AttachedBounds) return;
    seat.standing(AttachedBounds);
    Leg& way = legs.leg(comingOff).named("comingOff").along(AttachedBounds).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    Transition& out = legs.go(inside, comingOff).held();
    Transition& in = legs.go(loose, comingOff).held().overZone().placed(0.95f);
    Transition& home = legs.go(comingOff, inside).atStart().orFree().sound(soundIn2);
    out.sound(soundOut1);
    in.sound(soundIn1);
    if (slipSpeed > 0) {
        way.whileHeld(Spring::toEnd(slipSpeed));
        out.anyPush();
        in.anyPush().letGo();
        home.notHeld();
    } else {
        out.onwards();
    }
    legs.go(comingOff, loose).held().atEnd().sound(soundOut2);
}

void Cylinder::afterOnStart() {
    rounds = {round};
    const size_t wanted = round->chambers.size() + rack->allChildren().size();
    while (rounds.size() < wanted) {
        Object* copy = object->scene().copy(*round->object, round->object->parent());
        copy->name = round->object->name + std::to_string(rounds.size());
        rounds.push_back(copy->get<Round>());
    }
    for (Round* each : rounds) {
        if (std::ranges::find(game->details, each) == game->details.end()) game->details.push_back(each);
        game->bar(each, !off(each) && !Condition([this, each] { return roundsMove(each->AttachedPhase); },
                                                 "its chamber must be open"));
    }
}

void Cylinder::onAllDetach() {
    if (AttachedBounds) return DetailDetachable::onAllDetach();
    beginOn(inside);
    afterOnAllDetach();
}

void Cylinder::onGameStart() {
    DetailDetachable::onGameStart();
    if (reloadObject) reloadObject->setActive(game->isFiringGame());
    if (game->isFiringGame()) {
        for (int i = isFirstEmpty ? 1 : 0; i < count(); ++i)
            rounds[static_cast<size_t>(i)]->load(i);
        layRounds();
    } else if (game->startsLoaded() && roundLeft >= 0) {
        round->load(roundLeft);
    }
}

void Cylinder::renewRounds() {
    if (!game->isFiringGame()) return;
    if (std::ranges::count_if(rounds, &Round::isFired) < spentToRenew) return;
    if (layRounds()) soundCtrl->PlaySound(soundRespawn);
}

bool Cylinder::layRounds() {
    const std::vector<Object*>& places = rack->allChildren();
    const auto isReady = [](const Round* each) {
        return !each->isInCylinder() && each->object->isActive() && !each->isFired();
    };
    const auto ready = static_cast<size_t>(std::ranges::count_if(rounds, isReady));
    std::vector<DetailController*> renewed;
    for (Round* each : rounds) {
        if (ready + renewed.size() >= places.size()) break;
        if (each->isInCylinder() || each->touchedDown || isReady(each)) continue;
        each->lie(*places[renewed.size()]);
        renewed.push_back(each);
    }
    // Where a round lies yet, the new one finds another place.
    layOnTable(renewed);
    return !renewed.empty();
}

void Cylinder::OnCollision(const Contact& contact) {
    DetailDetachable::OnCollision(contact);
    if (contact.other != reloadObject || !game->isFiringGame() || !fill()) return;
    leaveCarton();
    soundCtrl->PlaySound(soundReload);
}

bool Cylinder::fill() {
    bool wasFull = true;
    for (int chamber = 0; chamber < count(); ++chamber) {
        const auto isThere = [=](const Round* each) { return each->AttachedPhase == chamber; };
        const auto isSpent = [](const Round* each) {
            return !each->isInCylinder() && !each->touchedDown &&
                   (each->isFired() || !each->object->isActive());
        };
        const auto isLoose = [](const Round* each) { return !each->isInCylinder() && !each->touchedDown; };
        auto found = std::ranges::find_if(rounds, isThere);
        if (found != rounds.end() && !(*found)->isFired()) continue;
        if (found == rounds.end()) found = std::ranges::find_if(rounds, isSpent);
        if (found == rounds.end()) found = std::ranges::find_if(rounds, isLoose);
        if (found == rounds.end()) continue;
        (*found)->load(chamber);
        wasFull = false;
    }
    return !wasFull;
}

int Cylinder::wrapped(float chamber) const {
    const int index = static_cast<int>(std::round(chamber)) % count();
    return index < 0 ? index + count() : index;
}

int Cylinder::chamber() const {
    return wrapped(turn);
}

bool Cylinder::isAtChamber() const {
    return turn == std::round(turn);
}

float Cylinder::awayFromChamber() const {
    return AttachedPhase == inside && isClosed() ? std::abs(turn - std::round(turn)) : 0;
}

int Cylinder::chamberAt(float place) const {
    constexpr float kOff = 0.1f;
    const float there = turn + place;
    return AttachedPhase != inside || std::abs(there - std::round(there)) > kOff ? -1 : wrapped(there);
}

Round* Cylinder::roundIn(int chamber) const {
    const auto found =
        std::ranges::find_if(rounds, [=](const Round* each) { return each->AttachedPhase == chamber; });
    return found == rounds.end() ? nullptr : *found;
}

bool Cylinder::isLive() const {
    const Round* next = roundIn(chamber());
    return next && !next->isFired();
}

bool Cylinder::areRoundsSeated() const {
    return std::ranges::all_of(rounds,
                               [](const Round* each) { return !each->isInCylinder() || each->isSeated(); });
}

void Cylinder::takeBlow() {
    // Between two chambers the hammer is still before the old one.
    constexpr float kNearly = 0.1f;
    const int hit = std::abs(turn - std::round(turn)) < kNearly ? chamber() : wrapped(tooth);
    for (Round* each : rounds) {
        if (each->AttachedPhase != hit || each->isFired()) continue;
        each->fire();
        BulletFiredObj->Fire(bulletSpeed);
        isBulletInBarrel = kicksAtMuzzle;
        if (!kicksAtMuzzle) shakerObj->Kick();
    }
}

void Cylinder::kickAtMuzzle() {
    if (!isBulletInBarrel || !BulletFiredObj->isBulletOutTheBarrel) return;
    isBulletInBarrel = false;
    shakerObj->Kick();
}

void Cylinder::standStill(float at) {
    turn = tooth = sentTo = at;
    spin = 0;
}

void Cylinder::open() {
    spin = openingTurn * kFriction / (1 - kFriction * kFrameTime);
}

void Cylinder::close() {
    standStill(std::round(turn));
    tooth = std::round(turn - hand());  // one that is up already has turned it
}

// The hand has to come back behind the next tooth to catch there.
void Cylinder::turnOn(float raised) {
    if (turn >= tooth + 1 + raised) {
        ++tooth;
        onCaught();
    }
    turn = std::max(turn, tooth + raised);
}

// The side that lies up goes with the finger.
float Cylinder::turnedByFinger() const {
    const Vec3 way = glm::cross(object->right(), kUp);
    return glm::degrees(glm::dot(moveDelta, way) / radius) / 360 * static_cast<float>(count());
}

void Cylinder::turnClosed() {
    const float raised = hand();
    if (touchedDown && turnsOnwards()) {
        const float most = std::max(turn, tooth + raised + roomToTurn());
        turn = std::min(turn + std::max(turnedByFinger(), 0.0f), most);
        isTurnedOn = true;
    }
    if (touchedDown && raised == 0 && turnsBack()) turn = std::min(turn + turnedByFinger(), tooth);
    if (turn >= tooth || raised > 0) {
        turnOn(raised);
        // What holds it now ends that.
        if (sentTo > tooth && (!turnsOnwards() || roomToTurn() < 1)) sentTo = tooth;
        const bool isSent = sentTo > tooth;
        if (!isSent && (isStopped() || (touchedDown && turnsOnwards()))) return;
        const float caught = tooth + raised;
        isTurnedOn &= turn > caught;
        const bool goesOn = isSent || (isTurnedOn && turn - caught > kGoesOn && turnsOnwards());
        turn = moveTowards(turn, goesOn ? caught + 1 : caught, kReturn * kFrameTime);
        return;
    }
    if (!touchedDown) {
        const float goal = tooth - turn > kGoesOn ? tooth - 1 : tooth;
        turn = moveTowards(turn, goal, kReturn * kFrameTime);
    }
    if (turn > tooth - 1) return;
    standStill(tooth - 1);
    soundCtrl->PlaySound(soundNext);
}

void Cylinder::turnOpen() {
    const float before = turn;
    spin = touchedDown ? turnedByFinger() / kFrameTime : spin * (1 - kFriction * kFrameTime);
    turn += spin * kFrameTime;
    constexpr float kLoud = 8;  // chambers a second
    if (std::floor(turn) != std::floor(before)) click(std::min(std::abs(spin) / kLoud, 1.0f));
}

void Cylinder::click(float volume) {
    const float chance = object->scene().randomBetween(0, 3);
    soundCtrl->PlaySound(chance < 1 ? soundNext : chance < 2 ? soundNext2 : soundNext3, volume);
}

void Cylinder::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    kickAtMuzzle();
    if (isOff()) return;
    if (AttachedPhase == inside) {
        if (isClosed()) {
            turnClosed();
        } else {
            turnOpen();
        }
    }
    const float degrees = turn / static_cast<float>(count()) * 360;
    object->setLocalEuler({fromAngle.x + degrees, fromAngle.y, fromAngle.z});
}

void CylinderStop::follow() {
    constexpr float kNotch = 0.12f;  // chambers on which it is drawn out, and drops in
    setFromToAnglePercentRotation(1, std::min(cylinder->awayFromChamber() / kNotch, 1.0f));
}

#include "core/parts/detail_controller.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/parts/fingers.h"
#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "core/parts/table_room.h"
#include "core/parts/workbench.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"

COMPONENT(DetailController);

namespace {

constexpr float kFeltStep = 0.005f;
constexpr float kLongestTouchStep = 0.2f;
constexpr float kSmallLever = 0.12f;
constexpr float kLeastLever = 0.04f;
constexpr float kThrow = 5;
constexpr float kImpactRise = 0.5f;
constexpr float kImpactVolume = 0.25f;

}  // namespace

DetailController::DetailController() : table(std::make_unique<Legs>(*this)) {}
DetailController::~DetailController() = default;

void DetailController::created() {
    const Object* controller = object->scene().find("GameController");
    game = controller ? controller->get<Workbench>() : nullptr;
    const bool hasOwnSound = object->tag == "bulletShell";
    if (!soundFallDown && !hasOwnSound && body()) soundFallDown = soundOfFall(body()->mass);
}

const Clip* DetailController::soundOfFall(float mass) const {
    const Object* room = object->scene().find(TableRoom::name);
    return room ? room->get<TableRoom>()->soundOfFall(*object, mass) : nullptr;
}

void DetailController::onStart() {
    audioSource = object->get<AudioSource>();
    if (!audioSource) audioSource = object->add<AudioSource>();
    if (game) audioSource->pitch *= game->soundPitch;
    soundCtrl = std::make_unique<SoundCtrl>(audioSource);
    touchPivotObj = object->scene().create("touch_pivot", object);
    touchPivotObj->setLocalPosition(Vec3(0));
    isOnlyToFire = !object->activeSelf();
    startDetachedPos = object->position();
    StartDetachedLocalRot = object->localEuler();
    RigidBody* rigid = body();
    if (!rigid) return;
    rigid->angularDrag = kAngularDrag;
    const float lift = std::max(0.0f, heightOverWeapon(*this) - onTouchYDelta1);
    onTouchYDelta1 += lift;
    onTouchYDelta2 += lift;
}

bool DetailController::isMovedByGame() const {
    return typeid(*this) != typeid(DetailController) || object->layer() == Layer::touchable;
}

Legs& DetailController::describedWay() const {
    if (!std::exchange(isDescribed, true)) table->mover().describe(*table);
    return *table;
}

// How a carrier stands in the frame when all is at home.
static Quat turnAtHome(const Object* carrier) {
    Quat turn = kNoRotation;
    for (; carrier && !carrier->get<RootDetail>(); carrier = carrier->parent()) {
        const auto* part = carrier->get<DetailController>();
        if (!part) continue;
        const Legs& legs = part->way();
        turn =
            fromEuler(legs.isEmpty() ? part->fromAngle : legs.spot(*legs.at(legs.first()), 0).angles) * turn;
    }
    return turn;
}

// Angles are told in the axes of what carries a part. Where that stands turned about its y axis, a part that
// turns about another one swings round in a cone, unless its own angles undo that. What leans otherwise is
// drawn so.
static bool turnsAslant(const DetailController& part, const Vec3& from, const Vec3& to) {
    constexpr float kSeen = 12;  // degrees, of the turn and of how far that is off
    const Quat home = turnAtHome(part.object->parent());
    const Quat turn = fromEuler(to) * glm::inverse(fromEuler(from));
    if (angleBetween(kNoRotation, turn) < kSeen || angleBetween(kNoRotation, home) < kSeen) return false;
    if (std::abs(glm::axis(home).y) < std::cos(glm::radians(1.0f))) return false;
    const Vec3 axis = glm::abs(home * glm::axis(turn));
    return std::max({axis.x, axis.y, axis.z}) < std::cos(glm::radians(kSeen));
}

void DetailController::check(const Complaint& report) {
    if (game) game->describeOnce();  // it may add to the table
    Legs& legs = way();
    for (const RuleField* rule : rules()) {
        const std::string name = std::string("'") + rule->name + "'";
        if (rule->isMissing()) report("the weapon has to say when " + name + " holds");
        if (rule->isSaid() && rule->isForTables() && !rule->isObeyed())
            report("the weapon says when " + name + " holds, but nothing asks that");
    }
    legs.findMistakes(report);
    const bool isAslant = legs.isEmpty()
                              ? turnsAslant(*this, fromAngle, toAngle)
                              : std::ranges::any_of(legs.all(), [this](const Leg& leg) {
                                    return leg.from && leg.to && turnsAslant(*this, *leg.from, *leg.to);
                                });
    if (isAslant)
        report("it turns aslant: '" + object->parent()->name +
               "' stands turned, which the angles have to undo");
}

const Object* DetailController::carrierOn(const Leg& leg) const {
    return leg.carrier ? leg.carrier : object->parent();
}

int DetailController::axisOf(Vec3 turn) {
    const Vec3 size = glm::abs(turn);
    return size.x > std::max(size.y, size.z) ? 0 : size.y > size.z ? 1 : 2;
}

float DetailController::travelled() const {
    // A part that slides may have a `toAngle` that it only takes off the weapon.
    if (!way().isEmpty()) {
        const Leg& leg = way().current();
        if (leg.path && !leg.isLoose && leg.turns == Leg::none) return clamp01(way().progress());
    }
    const Vec3 turn = toAngle - fromAngle;
    const bool isPath = moveBoundsObj && moveBoundsObj->child(0);
    if (turn == Vec3(0)) return isPath ? clamp01(getInCurrentBoundsPercentPosition()) : 0;
    const int axis = axisOf(turn);
    if (!way().isEmpty() && way().isForetold()) {
        const Vec3 there = way().spot(way().current(), way().progress()).angles;
        return clamp01((there[axis] - fromAngle[axis]) / turn[axis]);
    }
    return clamp01(getFromToAnglePercentRotation(axis));
}

int DetailController::foundIn() const {
    return foretoldState ? *foretoldState : table->imaginedState().value_or(standing());
}

int DetailController::home() const {
    return way().isEmpty() ? 0 : way().at(way().first())->state;
}

bool DetailController::isOffIn(int state) const {
    const Leg* leg = way().inState(state);
    return leg && leg->isLoose;
}

std::string DetailController::stateName(int state) const {
    const Leg* leg = way().inState(state);
    return leg ? leg->name : std::to_string(state);
}

void DetailController::reached(int stateBefore) {
    game->hasReached(*this, stateBefore);
}

void DetailController::onAllDetach() {
    // What never comes off lies with the weapon, which may lie lower now.
    if (way().comesOff())
        object->setPosition(game->rootDetail ? game->rootDetail->placeNow(startDetachedPos)
                                             : startDetachedPos);
    object->setLocalEuler(StartDetachedLocalRot);
    RigidBody* rigid = body();
    if (!rigid || rigid->isKinematic()) return;
    rigid->setVelocity(Vec3(0));
    rigid->setAngularVelocity(Vec3(0));
}

void DetailController::onGameStart() {
    if (isOnlyToFire) object->setActive(game->isFiringGame());
}

Vec3 DetailController::leverTo(Vec3 point) const {
    const Vec3 axis = object->parent()->up();
    const Vec3 arm = point - object->position();
    return arm - axis * glm::dot(arm, axis);
}

void DetailController::holdAnew() {
    const Vec3 held = leverTo(touchPivotObj->position());
    touchToLever = object->position() + held - touch_next;
    armToMiddle = armTo(solidBounds(*object).centre());
    smallLever = Vec3(0);
    if (glm::length(held) >= kSmallLever) return;
    // There the finger would turn the part by leaps, and on the far side of the pivot the other way.
    const Vec3 middle = leverTo(solidBounds(*object).centre());
    const Vec3 lever = glm::length(middle) > glm::length(held) ? middle : held;
    const float length = glm::clamp(glm::length(lever), kLeastLever, kSmallLever);
    smallLever = glm::inverse(object->rotation()) * normalised(lever) * length;
}

void DetailController::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    touchFingerIndex = touchIndex;
    touchHeight = touchIndex == 1 ? onTouchYDelta1 : onTouchYDelta2;
    moveDelta = heading = Vec3(0);
    touch_current = touch_next = touchStart = touchWanted = touch_position;
    takenFrom = object->position();
    dragged = slipped = 0;
    isNewPress = true;
    isTakenAgain = isWorkingFree = waits = false;
    touchPivotObj->setPosition(pivot_point);
    leadAnew();
    holdAnew();
    touchedDown = true;
    if (RigidBody* rigid = body()) rigid->setKinematic(true);
}

void DetailController::leadAnew() {
    ledFrom = touch_next;
    followsFrom = heldAt();
}

void DetailController::onTouch(Vec3 touch_position) {
    if (!touchedDown) return;
    noticeFinger(touch_position);
    touch_current = touch_next;
    const Vec3 next = moveTowards(touch_next, touch_position, kLongestTouchStep);
    const Vec3 step = next - touch_current;
    heading = blend(heading, step, kHandTurnsAway);
    isLedByFinger = true;
    waits = std::exchange(isWorkingFree, false);
    if (waits) {  // it only feels which way the hand goes
        moveDelta = normalised(step) * std::min(glm::length(step), kFeltStep);
        return;
    }
    touch_next = next;
    moveDelta = step / static_cast<float>(game->UpdateMultiplier);
}

void DetailController::noticeFinger(Vec3 touch_position) {
    touchWanted = touch_position;
    dragged = std::max(dragged, glm::length(drag()));
    slipped = std::max(slipped, handFrom(touchStart));
}

bool DetailController::hasFollowedTo(Vec3 touch_position) const {
    if (touchedDown && isClick() && isWorkingFree) return false;
    return !touchedDown || glm::distance(touch_next, touch_position) <= (waits ? kHandLeavesBehind : 0);
}

Vec3 DetailController::heldAt() const {
    return touchPivotObj->position();
}

Vec3 DetailController::thrown() const {
    return moveDelta * kThrow;
}

float DetailController::handFrom(Vec3 place) const {
    constexpr float kHeight = 720;
    const Vec2 way(camera().toScreen(touchWanted) - camera().toScreen(place));
    return glm::length(way) * kHeight / input().screen.y;
}

bool DetailController::isMeantToMove() const {
    return slipped > kHandRests;
}

bool DetailController::isMeantToMoveFrom(Vec3 place) const {
    return handFrom(place) > kHandRests;
}

bool DetailController::isCarried() const {
    return slipped > kHandNudgesAside;
}

bool DetailController::isClick() const {
    return isNewPress && !isMeantToMove();
}

void DetailController::onTouchUp() {
    if (!touchedDown) return;
    touchFingerIndex = 0;
    if (RigidBody* rigid = body()) {
        rigid->setKinematic(false);
        rigid->addForceAt(thrown() / kFrameTime * rigid->mass, touchPivotObj->position());
    }
    touch_current = touch_next;
    moveDelta = Vec3(0);
    touchedDown = false;
    touchedDownByOther = false;
}

void DetailController::unsetTouchingLayer(bool isUnTouching) {
    object->setLayer(isUnTouching ? Layer::untouchable : Layer::touchable);
}

void DetailController::ToggleTouchToOther(DetailController* otherObj) {
    if (!touchedDown) return;
    if (!otherObj->touchedDown && !otherObj->touchedDownByOther) {
        otherObj->touchedDownByOther = true;
        otherObj->onTouchDown(touch_next, touchPivotObj->position(), touchFingerIndex);
        otherObj->isNewPress = false;
        otherObj->unsetTouchingLayer(false);
        game->fingers()->give(touchFingerIndex, *otherObj);
    }
    isNewPress = false;  // the hand goes on with that one: it hasn't clicked this one
    onTouchUp();
}

bool DetailController::isInHand() const {
    return touchedDown || game->fingers()->hold(*this);
}

void DetailController::takeAgain(Vec3 touch_position) {
    if (touchedDown || object->layer() != Layer::touchable) return;
    // It has clicked into place ahead of the finger, or behind it: only where that has caught up with it, the
    // finger takes it on.
    Vec3 ahead = object->position() + leverTo(touchPivotObj->position()) - (touch_next + touchToLever);
    ahead.y = 0;
    const float length = glm::dot(ahead, ahead);
    const float caughtUp = length > 0 ? clamp01(glm::dot(touch_position - touch_next, ahead) / length) : 0;
    const Vec3 start = touch_next + ahead * caughtUp;
    if (glm::distance(touch_position, start) <= kHandGoesOn) return;
    onTouchDown(start, touchPivotObj->position(), game->fingers()->touchedDetail_2 == this ? 2 : 1);
    isNewPress = false;
    isTakenAgain = true;
}

void DetailController::physicsUpdate() {
    if (touchedDown && object->layer() == Layer::untouchable) {
        isNewPress = false;  // the hand has lost it: that is no click
        onTouchUp();
    }
    if (liesLoose(*this) && isLost(*this)) layOnTable({this});
}

void DetailController::onContactStay(const Contact& contact) {
    const float speed = glm::length(contact.relativeVelocity);
    const bool isHit = speed > kImpactRise && speed - prevSoundForce > kImpactRise;
    // Straight on the source: the latches of soundCtrl are for clicks.
    if (audioSource && isHit && contact.other->tag != "bulletShell") {
        audioSource->playOneShot(soundFallDown, clamp01(speed * kImpactVolume));
    }
    prevSoundForce = speed;
    OnCollision(contact);
}

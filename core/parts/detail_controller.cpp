#include "core/parts/detail_controller.h"

#include "core/game/game_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/scene/scene.h"

COMPONENT(DetailController);

namespace {

constexpr float kLongestTouchStep = 0.2f;
constexpr float kLeastArm = 0.12f;
constexpr float kRound = 0.02f;  // a part whose middle is so near its pivot has no lever
constexpr float kThrow = 5;
constexpr float kImpactRise = 0.5f;
constexpr float kImpactVolume = 0.25f;

}  // namespace

DetailController::DetailController() = default;
DetailController::~DetailController() = default;

void DetailController::created() {
    const Object* controller = object->scene().find("GameController");
    game = controller ? controller->get<GameController>() : nullptr;
}

void DetailController::onStart() {
    audioSource = object->get<AudioSource>();
    if (!audioSource) audioSource = object->add<AudioSource>();
    soundCtrl = std::make_unique<SoundCtrl>(audioSource);
    touchPivotObj = object->scene().create("touch_pivot", object);
    touchPivotObj->setLocalPosition(Vec3(0));
    startDetachedPos = object->position();
    StartDetachedLocalRot = object->localEuler();
    RigidBody* rigid = body();
    if (!rigid) return;
    rigid->angularDrag = kAngularDrag;
    const float lift = std::max(0.0f, heightOverWeapon(*this) - onTouchYDelta1);
    onTouchYDelta1 += lift;
    onTouchYDelta2 += lift;
}

Legs& DetailController::way() {
    if (!table) {
        table = std::make_unique<Legs>(*this);
        describe(*table);
    }
    return *table;
}

void DetailController::check(const Complaint& report) {
    if (game) game->describeOnce();  // it may add to the table
    way().findMistakes(report);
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
    return clamp01(getFromToAnglePercentRotation(axisOf(turn)));
}

int DetailController::home() const {
    return way().isEmpty() ? 0 : way().at(way().first())->state;
}

bool DetailController::isOff(int state) const {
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
    object->setPosition(startDetachedPos);
    object->setLocalEuler(StartDetachedLocalRot);
    RigidBody* rigid = body();
    if (!rigid || rigid->isKinematic()) return;
    rigid->setVelocity(Vec3(0));
    rigid->setAngularVelocity(Vec3(0));
}

Vec3 DetailController::leverAt(Vec3 heldPoint) const {
    const Vec3 axis = object->parent()->up();
    const auto fromPivot = [&](Vec3 point) {
        const Vec3 arm = point - object->position();
        return arm - axis * glm::dot(arm, axis);
    };
    const Vec3 held = fromPivot(heldPoint);
    if (glm::length(held) >= kLeastArm) return held;
    // There the finger would turn the part by leaps, and on the far side of the pivot the other way.
    const Vec3 middle = fromPivot(solidBounds(*object).centre());
    return normalised(glm::length(middle) > kRound ? middle : held) * kLeastArm;
}

void DetailController::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    touchFingerIndex = touchIndex;
    touchHeight = touchIndex == 1 ? onTouchYDelta1 : onTouchYDelta2;
    moveDelta = Vec3(0);
    touch_current = touch_next = touch_position;
    touchPivotObj->setPosition(pivot_point);
    armToMiddle = armTo(solidBounds(*object).centre());
    touchToLever = object->position() + leverAt(pivot_point) - touch_position;
    const float reach = glm::length(pivot_point - object->position());
    vTouchIntent = object->position() + object->forward() * reach - touch_current;
    touchedDown = true;
    if (RigidBody* rigid = body()) rigid->setKinematic(true);
    rotateByMoveTmpVector = object->localEuler();
}

void DetailController::onTouch(Vec3 touch_position) {
    if (!touchedDown) return;
    touch_current = touch_next;
    touch_next = touch_position;
    Vec3 step = touch_next - touch_current;
    const float length = glm::length(step);
    if (length > kLongestTouchStep) step *= kLongestTouchStep / length;
    moveDelta = step / static_cast<float>(game->UpdateMultiplier);
    isLedByFinger = true;
}

void DetailController::onTouchUp() {
    if (!touchedDown) return;
    touchFingerIndex = 0;
    if (RigidBody* rigid = body()) {
        rigid->setKinematic(false);
        rigid->addForceAt(moveDelta / kFrameTime * kThrow * rigid->mass, touchPivotObj->position());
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
    if (!otherObj->touchedDown && !otherObj->touchedDownByOther) {
        otherObj->touchedDownByOther = true;
        otherObj->onTouchDown(touch_next, touchPivotObj->position(), touchFingerIndex);
        otherObj->unsetTouchingLayer(false);
        MultiTouchController& fingers = *game->mtCtrl;
        (touchFingerIndex == 1 ? fingers.touchedDetail_1 : fingers.touchedDetail_2) = otherObj;
    }
    onTouchUp();
}

void DetailController::physicsUpdate() {
    if (touchedDown && object->layer() == Layer::untouchable) onTouchUp();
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

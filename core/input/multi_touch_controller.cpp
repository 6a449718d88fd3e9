#include "core/input/multi_touch_controller.h"

#include <algorithm>
#include <utility>

#include "catalogue/prefs_controller.h"
#include "core/input/camera_controller.h"
#include "core/input/exercise.h"
#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"

COMPONENT(MultiTouchController);

namespace {

bool isMoving(const Touch& touch) {
    return touch.phase == Touch::moved || touch.phase == Touch::stationary;
}
bool hasEnded(const Touch& touch) {
    return touch.phase == Touch::ended || touch.phase == Touch::cancelled;
}
// A small lever is turned across its length; one that goes half round is also pushed over along it.
bool isPulledAlongLever(const DetailController& part, Vec3 direction) {
    constexpr float kSmall = 0.3f;
    const Vec3 arm = solidBounds(*part.object).centre() - part.object->position();
    return part.way().current().turns == Leg::byFinger && glm::length(arm) < kSmall &&
           (glm::length(direction) < kHandTrembles ||
            std::abs(glm::dot(normalised(direction), DetailController::seenWay(arm))) > kHandDrawsAlongLever);
}
// Where the part is, and its turn: on a loose thing that carries it, else on the table.
std::pair<Vec3, Quat> standOf(const DetailController& part) {
    const Object& it = *part.object;
    return liesApart(part) ? std::pair(it.localPosition(), it.localRotation())
                           : std::pair(it.position(), it.rotation());
}
// On that way over the table a loose part comes to its place on the weapon.
bool leadsToSeat(const DetailController& part, Vec3 direction) {
    const Vec3 seat = part.way().spot(part.way().all().front(), 0).position;
    return glm::dot(normalised(direction), DetailController::seenWay(seat - part.object->position())) >
           kHandLeads;
}
}  // namespace

bool MultiTouchController::Grip::hasMoved(const DetailController& part, float slack) const {
    const auto [at, turn] = standOf(part);
    return (!same(at, stand.first) && glm::distance(at, stand.first) > slack) ||
           angleBetween(turn, stand.second) > kHandHardlyTurns;
}

void MultiTouchController::onStart() {
    game = object->scene().findOne<Exercise>();
    eye = object->scene().findOne<Camera>();
    grasp = std::make_unique<Grasp>(object->scene());
    touchedDetail_1 = touchedDetail_2 = nullptr;
}

void MultiTouchController::onUpdate() {
    if (game->gameState >= Exercise::paused) {
        release(touchedDetail_1);
        release(touchedDetail_2);
        release(kept.part);
    }
    const Input& user = input();
    const bool isMouseUsed = user.left.held || user.right.held || user.middle.held || user.wheel != 0;
    const bool staysTouched = PrefsController::winDesktopForceTouchInput && wasByTouch && !isMouseUsed;
    const bool byTouch = user.handheld || !user.touches.empty() || staysTouched;
    if (byTouch != wasByTouch) changeOver();
    wasByTouch = byTouch;
    for (const int finger : {1, 2}) {
        if (!leftAt[finger - 1]) ++grips[finger - 1].frames;
    }
    ++lastPress.frames;
    letGoOfWhatHasFollowed();
    if (byTouch) {
        OnHandheld();
    } else {
        OnDesktop();
    }
}

void MultiTouchController::changeOver() {
    leftAt[0].reset();
    leftAt[1].reset();
    release(touchedDetail_1);  // whoever held it would not be heard letting go
    release(touchedDetail_2);
    release(kept.part);
    mouseLastPos = input().mousePosition;
    game->cameraCtrl->KeepZoom();
}

std::vector<Touch> MultiTouchController::fingers() const {
    std::vector<Touch> touches = input().touches;
    std::erase_if(touches, [](const Touch& touch) { return touch.isTaken; });
    return touches;
}

void MultiTouchController::letGo(int finger, Vec2 screenPoint) {
    DetailController*& slot = slotOf(finger);
    std::optional<Vec2>& left = leftAt[finger - 1];
    left.reset();
    if (!slot || givesBack(finger)) return;
    const Vec3 hand = GetTouchToMovePlanePoint(screenPoint);
    // Only a click of the mouse is lengthened. A trigger has its own way to finish a pull.
    const bool isPressed = slot->isClick() && (wasByTouch || grips[finger - 1].frames > kLongestClick ||
                                               slot->way().comesOff() || slot->isTrigger());
    if (isPressed) return keepForMouse(slot, hand);
    const Vec3 place = whereLed(*slot, hand);
    if (slot->hasFollowedTo(place)) return keepForMouse(slot, place);
    left = screenPoint;
    slot->onTouch(place);
}

bool MultiTouchController::givesBack(int finger) {
    const std::optional<Vec3> place = std::exchange(grips[finger - 1].heldBefore, std::nullopt);
    DetailController& part = *slotOf(finger);
    if (!place || part.isMeantToMove() || slotOf(3 - finger)) return false;
    const int other = finger == 1 ? touch2ID : touch1ID;
    const auto isOther = [other](const Touch& touch) { return touch.fingerId == other && isMoving(touch); };
    if (std::ranges::none_of(fingers(), isOther)) return false;
    give(3 - finger, part);
    part.onTouchDown(*place, part.heldAt(), 3 - finger);
    return true;
}

void MultiTouchController::keepForMouse(DetailController*& slot, Vec3 place) {
    // The hand that has just done a step isn't at the next one yet.
    const bool isForStep = stepAtPress == game->progress_step;
    if (wasByTouch || !slot || !isForStep || !isToBeKept(*slot, nullptr)) return release(slot);
    release(kept.part);
    kept = {std::exchange(slot, nullptr), place, game->progress_step, 0, false};
}

bool MultiTouchController::isToBeKept(DetailController& part, DetailController* moved) const {
    // Who pushes the other one home wants no more of that: a bolt would close without being cocked.
    const bool goesHome = moved && part.way().movesWhenHeld() && !isLoose(*moved) &&
                          moved->draggedBy() > kHandTells && !moved->way().isWayOff(moved->drag());
    return !goesHome && game->isToBeHeld(part, moved);
}

void MultiTouchController::holdForMouse() {
    if (!kept.part) return;
    // While the other part is moved it waits.
    if (!touchedDetail_1) ++kept.frames;
    kept.hasServed |= touchedDetail_1 != nullptr;
    const bool isOver =
        kept.step != game->progress_step || (kept.hasServed && !isToBeKept(*kept.part, touchedDetail_1));
    if (kept.frames > kLongestKept || isOver) return release(kept.part);
    kept.part->onTouch(kept.place);
}

void MultiTouchController::letGoOfWhatHasFollowed() {
    for (const int finger : {1, 2}) {
        if (const std::optional<Vec2> left = leftAt[finger - 1]) letGo(finger, *left);
    }
}

void MultiTouchController::release(DetailController*& slot) {
    if (!slot) return;
    DetailController* part = slot;
    wasTapped = isTapping(*part);
    slot = nullptr;
    lastReleased = part;
    lastPress.frames = 0;
    part->onTouchUp();
}

bool MultiTouchController::isTapping(const DetailController& part) const {
    if (&part == lastReleased && !part.touchedDown) return wasTapped;
    return isJustTaken(part) && part.draggedBy() < kHandTrembles;
}

bool MultiTouchController::isJustTaken(const DetailController& part) const {
    const int finger = &part == touchedDetail_2 ? 2 : 1;
    return &part == (finger == 1 ? touchedDetail_1 : touchedDetail_2) &&
           grips[finger - 1].frames <= kLongestTap;
}

bool MultiTouchController::isAskedFor(const DetailController& part) const {
    const DetailController* by = part.handsOnTo();
    return game->uses(part) || (by && game->uses(*by));
}

bool MultiTouchController::isMereTap(const DetailController& part) const {
    const bool isTapped = isTapping(part) || (keeps(part) && !kept.hasServed);
    return isTapped && !isAskedFor(part);
}

bool MultiTouchController::isTapInVain(const DetailController& part) const {
    // A lever goes over as at a click also when a hand has pressed it for longer.
    const bool isOnlyPressed = !part.touchedDown && part.isClick();
    // What lies loose is only nudged until a hand has carried it some way.
    const bool isOnlyNudged = part.touchedDown && isLoose(part) && !part.isCarried();
    const bool hasOnlySlipped = isJustTaken(part) && !part.isMeantToMove();
    return (isTapping(part) || hasOnlySlipped || isOnlyPressed || isOnlyNudged) && game->isOfNoUse(part);
}

std::optional<int> MultiTouchController::askedOf(const DetailController& part) const {
    return game->legWantedOf(part);
}

const DetailController* MultiTouchController::lastHeld() const {
    if (touchedDetail_1) return touchedDetail_1;
    return touchedDetail_2 ? touchedDetail_2 : lastReleased;
}

Vec3 MultiTouchController::GetTouchToMovePlanePoint(Vec2 screenPoint) const {
    const Ray ray = eye->rayThrough(screenPoint);
    return ray.at(Plane({0, -1, 0}, Vec3(0)).distanceAlong(ray));
}

void MultiTouchController::give(int finger, DetailController& part) {
    DetailController*& other = slotOf(3 - finger);
    if (other == &part) other = nullptr;
    slotOf(finger) = &part;
    if (unasked[2 - finger] == &part) unasked[2 - finger] = nullptr;
    unasked[finger - 1] = game->isOfNoUse(part) ? &part : nullptr;
}

bool MultiTouchController::clicksAgain(Vec3 place) const {
    const DetailController* part = lastPress.hold.part;
    return part && part == lastReleased && part->isClick() && lastPress.frames <= kLongestClick &&
           !isLoose(*part) && part->object->layer() == Layer::touchable &&
           glm::distance(place, lastPress.start) < kHandGoesOn;
}

bool MultiTouchController::wouldTakeBack(const DetailController& part, Vec3 place) const {
    if (&part != lastPress.hold.part || !clicksAgain(place)) return false;
    const Legs& way = part.way();
    const bool isLever = !way.isEmpty() && !way.comesOff() && !part.isCatch() && !part.isTrigger();
    if (!isLever || !lastPress.hasMoved(part)) return false;
    return way.all().size() == 2 || std::ranges::any_of(way.transitions(), [&](const Transition& next) {
               return next.from == way.current().number && next.to == lastPress.leg && next.goesAtClick &&
                      next.mayBeClicked();
           });
}

MultiTouchController::Hold MultiTouchController::justMissed(Vec2 screenPoint) const {
    // Two fingers that come down beside the weapon zoom. A tutorial knows itself what a hand means that
    // misses it, and against the clock a wrong part costs time.
    if (wasByTouch || !game->isFiringGame()) return {};
    const std::optional<Vec2> beside = grasp->partBeside(screenPoint, kMouseMisses);
    const Hold hold = beside ? grasp->takenAt(*beside) : Hold();
    return hold.part == game->rootDetail ? Hold() : hold;
}

void MultiTouchController::grab(int finger, Vec2 screenPoint) {
    DetailController*& slot = slotOf(finger);
    if (std::exchange(leftAt[finger - 1], std::nullopt)) release(slot);
    grips[2 - finger].heldBefore.reset();  // by a finger that has left meanwhile
    const Vec3 start = GetTouchToMovePlanePoint(screenPoint);
    // A trigger may not have come back yet.
    const bool isOnTrigger = clicksAgain(start) && lastPress.hold.part->isTrigger();
    Hold hold = isOnTrigger ? lastPress.hold : grasp->takenAt(screenPoint);
    if (!hold.part) hold = justMissed(screenPoint);
    if (hold.part && wouldTakeBack(*hold.part, start)) hold = Hold::of(game->rootDetail, hold.point);
    if (!hold.part) return;
    if (hold.part == kept.part) release(kept.part);
    if (game->gameState == Exercise::waiting_start) game->gameState = Exercise::playing;
    // By the other finger; but one that has only pressed what frees the part leaves it to this one.
    const bool isOnlyFreed = hold.part->touchedDownByOther && !hold.part->isMeantToMove();
    const bool isHeld = hold.part->touchedDown;
    if (isHeld && !isOnlyFreed) return;
    give(finger, *hold.part);
    stepAtPress = game->progress_step;
    const Legs& way = hold.part->way();
    grips[finger - 1] =
        lastPress = {hold, start, standOf(*hold.part), way.isEmpty() ? 0 : way.current().number};
    grips[finger - 1].under = grasp->under(hold);
    if (isHeld) grips[finger - 1].heldBefore = hold.part->handAt();
    slot->onTouchDown(start, hold.point - hold.ahead, finger);
}

void MultiTouchController::drag(int finger, Vec2 screenPoint) {
    const Vec3 place = GetTouchToMovePlanePoint(screenPoint);
    if (isMeantForCarrier(finger, place) || isMeantForCatch(finger, place)) return;
    takeWhatFollows(finger, place);
    DetailController& part = *slotOf(finger);
    part.onTouch(whereLed(part, place));
}

Vec3 MultiTouchController::whereLed(DetailController& part, Vec3 hand) const {
    part.noticeFinger(hand);
    return !part.isMeantToMove() && game->isOfNoUse(part) ? part.handCameAt() : hand;
}

bool MultiTouchController::isMeantForCarrier(int finger, Vec3 place) {
    Grip& grip = grips[finger - 1];
    DetailController* part = slotOf(finger);
    if (part != grip.hold.part || game->wants(*part)) return false;
    const Vec3 direction = place - grip.start;
    const bool isAlongLever = part->isTurnedLever() && isPulledAlongLever(*part, direction);
    // Who folds a stock by its end doesn't draw at what is stowed there.
    const DetailController* seen = grip.hold.seen;
    const bool isDrawn = glm::dot(normalised(direction), DetailController::seenWay(part->way().wayOut())) > 0;
    const bool isStowed = seen && !seen->object->isPartOf(*part->object) && part->isStowed() &&
                          part->standing() == part->home() && !isDrawn;
    const auto carrier = std::ranges::find_if(grip.under, [&](const DetailController* other) {
        if (!mayTakeInstead(*other)) return false;
        if (isAlongLever) return other->way().slidesStraight(direction) && other->way().canFollow(direction);
        return game->isFiringGame() && isStowed && !liesLoose(*other) &&
               part->object->isPartOf(*other->object);
    });
    if (carrier == grip.under.end()) return false;
    part->noticeFinger(place);
    // What is stowed comes out as soon as the hand on it moves.
    if (part->draggedBy() < (isStowed ? kHandTrembles : kHandTells)) return true;
    if ((*carrier)->way().canFollow(direction)) takeInstead(finger, **carrier);
    return false;
}

bool MultiTouchController::isMeantForCatch(int finger, Vec3 place) {
    const Hold hold = grips[finger - 1].hold;
    DetailController* frame = slotOf(finger);
    if (!hold.by || hold.part != frame) return false;
    frame->noticeFinger(place);
    if (frame->draggedBy() < kHandTells) return true;
    const Vec3 direction = place - grips[finger - 1].start;
    // The catch hands the finger on before that goes any further.
    if (grasp->frees(hold, direction)) {
        takeInstead(finger, *hold.by);
        return true;
    }
    const std::vector<DetailController*> others = grasp->under(hold);
    const auto found = std::ranges::find_if(
        others, [&](const auto* part) { return part->way().canFollow(direction) && mayTakeInstead(*part); });
    if (found != others.end()) takeInstead(finger, **found);
    grips[finger - 1].hold = {};
    return false;
}

bool MultiTouchController::mayTakeInstead(const DetailController& other) const {
    return !game->isTutorial() || game->uses(other);
}

void MultiTouchController::takeInstead(int finger, DetailController& other) {
    Grip& grip = grips[finger - 1];
    DetailController*& slot = slotOf(finger);
    release(slot);
    give(finger, other);
    slot->onTouchDown(grip.start, grip.hold.point, finger);
    grip.hold = {};
}

void MultiTouchController::takeWhatFollows(int finger, Vec3 place) {
    Grip& grip = grips[finger - 1];
    DetailController*& slot = slotOf(finger);
    if (!grip.hold.part) return;
    const DetailController* other = grip.hold.part->handsOnTo();
    if (other && grip.hold.part->way().isEmpty()) {
        if (slot != other) return;  // it is about to pass the finger on
        grip = {Hold::of(slot, grip.hold.point), grip.start, standOf(*slot), grip.leg, grip.frames};
        grip.under = grasp->under(grip.hold);
    }
    if (slot != grip.hold.part || !slot->touchedDown || slot->way().isEmpty() || slot->passesPushOn() ||
        grip.hasMoved(*grip.hold.part, kHandTrembles)) {
        grip.hold.part = nullptr;
        return;
    }
    const Vec3 direction = place - grip.start;
    if (slot->draggedBy() < kHandTells || slot->way().canFollow(direction)) return;
    const std::vector<DetailController*> others = grasp->under(grip.hold);
    // What can be taken out of a loose thing comes out of it, or stays. It brings that along only to its
    // place, where everything is to be put on.
    const bool isPutOn = game->isAttachingGame() && !game->isTutorial();
    const auto leavesInPlace = [&](const DetailController& part) {
        return liesLoose(part) && slot->way().comesOff() && !(isPutOn && leadsToSeat(part, direction));
    };
    const auto found = std::ranges::find_if(others, [&](const DetailController* part) {
        return part->way().canFollow(direction) && mayTakeInstead(*part) && !leavesInPlace(*part);
    });
    if (found != others.end()) takeInstead(finger, **found);
}

void MultiTouchController::OnHandheld() {
    const bool isOnPart = (touchedDetail_1 && !leftAt[0]) || (touchedDetail_2 && !leftAt[1]);
    const auto hasBegun = [](const Touch& touch) { return touch.phase == Touch::began; };
    isForCamera = !isOnPart && (isForCamera || std::ranges::any_of(fingers(), hasBegun));
    if (!PrefsController::doesTiltMoveView()) panByTouches();
    zoomByTouches();
    if (game->gameState <= Exercise::playing) touchParts();
}

void MultiTouchController::panByTouches() {
    const std::vector<Touch> touches = fingers();
    const bool movesCamera = !holdAnything() && isForCamera;
    const auto pan = [this](Vec2 to) {
        game->cameraCtrl->MoveSpeed(Vec3(to - mouseLastPos, 0));
        mouseLastPos = to;
    };
    if (touches.size() == 1) {
        if (touches[0].phase == Touch::began) mouseLastPos = touches[0].position;
        if (!PrefsController::oneFingerCameraMove || !movesCamera) return;
        if (isMoving(touches[0])) pan(touches[0].position);
        return;
    }
    if (touches.size() < 2) return;
    const Vec2 middle = (touches[0].position + touches[1].position) / 2.0f;
    if (movesCamera) {
        if (touches[0].phase == Touch::began || touches[1].phase == Touch::began) mouseLastPos = middle;
        if (isMoving(touches[0]) || isMoving(touches[1])) pan(middle);
    }
    // The pan goes on from the finger that stays, without a jump.
    if (hasEnded(touches[0])) mouseLastPos = touches[1].position;
    if (hasEnded(touches[1])) mouseLastPos = touches[0].position;
}

void MultiTouchController::zoomByTouches() {
    const std::vector<Touch> touches = fingers();
    if (touches.size() < 2 || holdAnything() || !isForCamera) return;
    const Vec2 apart = touches[0].position - touches[1].position;
    if (touches[0].phase == Touch::began || touches[1].phase == Touch::began)
        game->cameraCtrl->StartZoom(apart);
    if (isMoving(touches[0])) game->cameraCtrl->Zoom(apart);
}

void MultiTouchController::touchParts() {
    for (const Touch& touch : fingers()) {
        if (touch.phase == Touch::began) {
            const bool isFirst = !touchedDetail_1 || leftAt[0];
            if (!isFirst && touchedDetail_2 && !leftAt[1]) continue;
            (isFirst ? touch1ID : touch2ID) = touch.fingerId;
            grab(isFirst ? 1 : 2, touch.position);
            continue;
        }
        const auto follow = [&](int finger, int& id) {
            DetailController* part = slotOf(finger);
            if (!part || touch.fingerId != id) return;
            if (isMoving(touch)) {
                drag(finger, touch.position);
            } else {
                id = -1;
                letGo(finger, touch.position);
            }
        };
        follow(1, touch1ID);
        follow(2, touch2ID);
    }
}

bool MultiTouchController::doesOneFingerPan() const {
    using Prefs = PrefsController;
    return !Prefs::winDesktopForceTouchInput || (Prefs::oneFingerCameraMove && !Prefs::doesTiltMoveView());
}

void MultiTouchController::OnDesktop() {
    const Input& user = input();
    holdForMouse();
    const bool canTouch = game->gameState <= Exercise::playing;
    if (user.left.down && canTouch && !user.pointerTaken) {
        grab(1, user.mousePosition);
        isMousePanning = !touchedDetail_1 && doesOneFingerPan();
    }
    isMousePanning &= user.left.held && canTouch;
    if (user.left.held && touchedDetail_1) {
        drag(1, user.mousePosition);
    }
    if (user.left.up) letGo(1, user.mousePosition);

    if (user.right.down || (isMousePanning && user.left.down)) {
        mouseLastPos = user.mousePosition;
    } else if (user.right.held || isMousePanning) {
        game->cameraCtrl->MoveSpeed(Vec3(user.mousePosition - mouseLastPos, 0));
        mouseLastPos = user.mousePosition;
    }
    if (!user.mousePresent) return;
    game->cameraCtrl->Zoom(user.wheel);
    if (user.middle.down) {
        game->cameraCtrl->StartZoom(user.mousePosition);
    } else if (user.middle.held) {
        game->cameraCtrl->Zoom(user.mousePosition);
    }
}

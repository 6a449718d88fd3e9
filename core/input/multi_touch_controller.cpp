#include "core/input/multi_touch_controller.h"

#include <algorithm>
#include <utility>

#include "catalogue/prefs_controller.h"
#include "core/game/clip_player.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/camera_controller.h"
#include "core/mechanisms/fire_control/selector.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"

COMPONENT(MultiTouchController);

namespace {

constexpr float kReach = 20;
constexpr int kKept = 20 * 60;  // frames
constexpr int kClick = 15;
constexpr float kTells = 0.06f;  // units over the table after which the way of a hand is clear

bool isMoving(const Touch& touch) {
    return touch.phase == Touch::moved || touch.phase == Touch::stationary;
}
bool hasEnded(const Touch& touch) {
    return touch.phase == Touch::ended || touch.phase == Touch::cancelled;
}
bool isTouchable(const Object& object) {
    return object.layer() == Layer::touchable && object.get<DetailController>();
}
bool isCarriedBy(const Object& part, const Object& other) {
    const Object* carrier = part.parent();
    while (carrier && carrier != &other)
        carrier = carrier->parent();
    return carrier;
}
// A small lever is turned across its length; one that goes half round is also pushed over along it.
bool isPulledAlongLever(const DetailController& part, Vec3 way) {
    constexpr float kSmall = 0.3f;
    constexpr float kAlong = 0.7f;
    const Vec3 arm = solidBounds(*part.object).centre() - part.object->position();
    return part.way().current().turns == Leg::byFinger && glm::length(arm) < kSmall &&
           (glm::length(way) < kHandTrembles ||
            std::abs(glm::dot(normalised(way), DetailController::seenWay(arm))) > kAlong);
}
// Whoever takes hold of it has the other part in hand.
bool isHoldOn(const DetailController& one, const DetailController& part) {
    const auto* button = dynamic_cast<const ReleaseButton*>(&one);
    return (button && button->part == &part) || one.handsOnTo() == &part;
}

}  // namespace

void MultiTouchController::onStart() {
    game = object->scene().findOne<GameController>();
    eye = object->scene().findOne<Camera>();
    sight = std::make_unique<Sight>(object->scene());
    touchedDetail_1 = touchedDetail_2 = nullptr;
}

void MultiTouchController::onUpdate() {
    if (game->gameState >= GameController::paused) {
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
    ++pressedFor;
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
    const Vec3 place = GetTouchToMovePlanePoint(screenPoint);
    // Only a click of the mouse is lengthened. A trigger has its own way to finish a pull.
    const bool isPressed =
        slot && slot->isClick() && (wasByTouch || pressedFor > kClick || dynamic_cast<const Trigger*>(slot));
    if (!slot || isPressed || slot->hasFollowedTo(place)) return keepForMouse(slot, place);
    left = screenPoint;
    slot->onTouch(place);
}

void MultiTouchController::keepForMouse(DetailController*& slot, Vec3 place) {
    const TutorialAnimationController* steps = game->tutor_animation;
    // The hand that has just done a step isn't at the next one yet.
    const bool isForStep = steps && stepAtPress == game->progress_step;
    if (wasByTouch || !slot || !isForStep || !steps->isToBeHeld(*slot)) return release(slot);
    release(kept.part);
    kept = {std::exchange(slot, nullptr), place, game->progress_step, 0};
}

void MultiTouchController::holdForMouse() {
    if (!kept.part) return;
    // While the other part is moved it waits.
    if (!touchedDetail_1) ++kept.frames;
    if (kept.frames > kKept || kept.step != game->progress_step) return release(kept.part);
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
    slot = nullptr;
    lastReleased = part;
    part->onTouchUp();
}

const DetailController* MultiTouchController::lastHeld() const {
    if (touchedDetail_1) return touchedDetail_1;
    return touchedDetail_2 ? touchedDetail_2 : lastReleased;
}

Vec3 MultiTouchController::GetTouchToMovePlanePoint(Vec2 screenPoint) const {
    const Ray ray = eye->rayThrough(screenPoint);
    return ray.at(Plane({0, -1, 0}, Vec3(0)).distanceAlong(ray));
}

MultiTouchController::Hold MultiTouchController::takenAt(Vec2 screenPoint, float reach) const {
    constexpr int kRings = 4;
    constexpr float kUnseen = 0.06f;  // fingertips by which what is only felt counts as farther
    std::vector<Hold> near;           // the place of each part that is nearest to the middle
    const auto add = [&near](const Hold& hold, float away) {
        if (hold.part && std::ranges::find(near, hold.part, &Hold::part) == near.end())
            near.push_back({hold.part, hold.point, away});
    };
    for (int ring = 0; ring <= (reach > 0 ? kRings : 0); ++ring) {
        const float away = reach * input().screen.y * static_cast<float>(ring) / kRings;
        const int directions = std::max(6 * ring, 1);
        for (int i = 0; i < directions; ++i) {
            const float angle = glm::two_pi<float>() * static_cast<float>(i) / static_cast<float>(directions);
            const Ray ray = eye->rayThrough(screenPoint + Vec2(std::cos(angle), std::sin(angle)) * away);
            const Hold felt = feltAlong(ray);
            const Hold drawn = drawnAlong(ray);
            add(drawn.part == felt.part ? felt : drawn, away);
            add(felt, away + kUnseen * kFingertip * input().screen.y);
        }
    }
    for (Hold& hold : near)
        hold.part = meantBy(*hold.part);
    if (near.empty()) return {};
    const Hold nearest =
        *std::ranges::min_element(near, {}, [this](const Hold& hold) { return costOf(hold); });
    return reach > 0 ? shownThrough(nearest, screenPoint) : nearest;
}

MultiTouchController::Hold MultiTouchController::shownThrough(const Hold& hold, Vec2 screenPoint) const {
    if (!isGuided() || isWanted(*hold.part)) return hold;
    const Ray ray = eye->rayThrough(screenPoint);
    for (const RayHit& hit : object->scene().physics().castAll(ray, kReach, layerMask(Layer::touchable))) {
        auto* part = hit.collider->object->get<DetailController>();
        const bool isInIt = part && !liesLoose(*part) && isCarriedBy(*part->object, *hold.part->object);
        if (isInIt && part->way().comesOff() && isWanted(*part)) return {part, hit.point, hold.away};
    }
    return hold;
}

float MultiTouchController::costOf(const Hold& hold) const {
    constexpr float kSmaller = 0.07f;  // fingertips by which a part counts as nearer than one twice as large
    const float fingertip = kFingertip * input().screen.y;
    if (hold.part == game->rootDetail) return 2 * fingertip;
    const Box box = sight->boundsOf(*hold.part->object);
    const Vec2 size = box.isEmpty() ? Vec2(0) : Vec2(eye->toScreen(box.max) - eye->toScreen(box.min));
    const float doublings = std::log2(std::max(std::abs(size.x * size.y), 1.0f)) / 2;
    return hold.away + (kSmaller * doublings - (isWanted(*hold.part) ? 0.5f : 0)) * fingertip;
}

bool MultiTouchController::isWanted(const DetailController& part) const {
    const TutorialAnimationController* tutor = game->tutor_animation;
    return isGuided() && (tutor->wants(part) || std::ranges::any_of(game->details, [&](const auto* other) {
                              return tutor->wants(*other) && isHoldOn(part, *other);
                          }));
}

DetailController* MultiTouchController::meantBy(DetailController& part) const {
    if (!isGuided() || isWanted(part)) return &part;
    for (const Object* carrier = part.object->parent(); carrier; carrier = carrier->parent()) {
        auto* under = carrier->get<DetailController>();
        if (under && isTouchable(*carrier) && game->tutor_animation->wants(*under)) return under;
    }
    return &part;
}

DetailController* MultiTouchController::takenOn(const Object& thing) const {
    for (const Object* carrier = &thing; carrier && !carrier->get<Ghost>(); carrier = carrier->parent()) {
        auto* part = carrier->get<DetailController>();
        if (!part) continue;
        if (isTouchable(*carrier)) return part;
        const auto holds = [part](const DetailController* other) {
            return isTouchable(*other->object) && other->object->isActive() && isHoldOn(*other, *part);
        };
        const auto found = std::ranges::find_if(game->details, holds);
        if (found != game->details.end()) return *found;
    }
    return nullptr;
}

// What is drawn there, to the last triangle. Where a step shows what is next through another part, that can
// be taken there. With x-ray on one only looks in, and takes what is outside, or what comes out of the frame.
MultiTouchController::Hold MultiTouchController::drawnAlong(const Ray& ray) const {
    const bool isXray = game->transparentLevel > 0;
    bool isInFrame = false;
    for (const Sight::Seen& seen : sight->along(ray)) {
        DetailController* part = takenOn(*seen.object);
        if (!part) continue;
        const bool isFrame = part == game->rootDetail;
        if (seen.material->isTransparent() && (!isXray || isFrame)) {
            isInFrame |= isFrame;
            continue;
        }
        if (isXray && isInFrame && !part->way().comesOff()) return {};
        return {part, ray.at(seen.distance)};
    }
    return {};
}

// What room for fingers is there. Where the frame comes first, which can't be moved, it is only what lies on
// it.
MultiTouchController::Hold MultiTouchController::feltAlong(const Ray& ray) const {
    const Physics& physics = object->scene().physics();
    const RayHit hit = physics.cast(ray, kReach, layerMask(Layer::touchable));
    const Hold own{hit.collider ? hit.collider->object->get<DetailController>() : nullptr, hit.point};
    if (own.part && own.part != game->rootDetail) return own;
    // What is drawn on a part belongs to it, and so does what rides on it and can't be moved by itself now.
    // Both give way to a part that lies in them.
    constexpr unsigned kCarried = layerMask(Layer::piece) | layerMask(Layer::untouchable);
    for (const RayHit& piece : physics.castAll(ray, kReach, kCarried)) {
        if (own.part && piece.distance > hit.distance) break;
        const Object* carrier = piece.collider->object;
        while (carrier && !isTouchable(*carrier))
            carrier = carrier->parent();
        if (carrier) return {carrier->get<DetailController>(), piece.point};
    }
    return own;
}

bool MultiTouchController::isGuided() const {
    return game->tutor_animation && game->isTutorial();
}

DetailController* MultiTouchController::seenAt(Vec2 screenPoint) const {
    const std::vector<Sight::Seen> seen = sight->along(eye->rayThrough(screenPoint));
    const Object* thing = seen.empty() ? nullptr : seen.back().object;
    while (thing && !thing->get<DetailController>())
        thing = thing->parent();
    return thing ? thing->get<DetailController>() : nullptr;
}

void MultiTouchController::grab(int finger, Vec2 screenPoint) {
    DetailController*& slot = slotOf(finger);
    if (std::exchange(leftAt[finger - 1], std::nullopt)) release(slot);
    pressed = seenAt(screenPoint);
    const Hold hold = takenAt(screenPoint);
    if (!hold.part) return;
    if (hold.part == kept.part) release(kept.part);
    if (game->gameState == GameController::waiting_start) game->gameState = GameController::playing;
    const DetailController* other = finger == 1 ? touchedDetail_2 : touchedDetail_1;
    if (hold.part == other) return;
    slot = hold.part;
    stepAtPress = game->progress_step;
    pressedFor = 0;
    const Vec3 start = GetTouchToMovePlanePoint(screenPoint);
    grips[finger - 1] = {hold, start, hold.part->object->position(), hold.part->object->rotation()};
    slot->onTouchDown(start, hold.point, finger);
}

void MultiTouchController::drag(int finger, Vec2 screenPoint) {
    const Vec3 place = GetTouchToMovePlanePoint(screenPoint);
    if (isMeantForSlide(finger, place)) return;
    takeWhatFollows(finger, place);
    slotOf(finger)->onTouch(place);
}

bool MultiTouchController::isMeantForSlide(int finger, Vec3 place) {
    Grip& grip = grips[finger - 1];
    DetailController* lever = slotOf(finger);
    const Vec3 way = place - grip.start;
    if (lever != grip.hold.part || !dynamic_cast<const Selector*>(lever) || !isPulledAlongLever(*lever, way))
        return false;
    // Also in free firing ghosts may show how it is turned.
    if (game->tutor_animation && game->tutor_animation->wants(*lever)) return false;
    const std::vector<DetailController*> others = under(grip.hold);
    const auto slide = std::ranges::find_if(others, [&](const DetailController* part) {
        return part->way().slidesStraight(way) && part->way().canFollow(way);
    });
    if (slide == others.end()) return false;
    lever->noticeFinger(place);
    if (lever->draggedBy() < kTells) return true;
    takeInstead(finger, **slide);
    return false;
}

void MultiTouchController::takeInstead(int finger, DetailController& other) {
    Grip& grip = grips[finger - 1];
    DetailController*& slot = slotOf(finger);
    release(slot);
    slot = &other;
    slot->onTouchDown(grip.start, grip.hold.point, finger);
    grip.hold.part = nullptr;
}

void MultiTouchController::takeWhatFollows(int finger, Vec3 place) {
    constexpr float kHardly = 3;  // degrees: a hand that draws a lever along its length turns it so far
    Grip& grip = grips[finger - 1];
    DetailController*& slot = slotOf(finger);
    if (!grip.hold.part) return;
    const DetailController* other = grip.hold.part->handsOnTo();
    if (other && grip.hold.part->way().isEmpty()) {
        if (slot != other) return;  // it is about to pass the finger on
        grip = {{slot, grip.hold.point}, grip.start, slot->object->position(), slot->object->rotation()};
    }
    const Object& held = *grip.hold.part->object;
    const bool hasMoved =
        !same(held.position(), grip.place) || angleBetween(held.rotation(), grip.turn) > kHardly;
    if (slot != grip.hold.part || !slot->touchedDown || slot->way().isEmpty() || slot->passesPushOn() ||
        hasMoved) {
        grip.hold.part = nullptr;
        return;
    }
    const Vec3 way = place - grip.start;
    if (slot->draggedBy() < kTells || slot->way().canFollow(way)) return;
    const std::vector<DetailController*> others = under(grip.hold);
    // In a tutorial a small part that doesn't come yet leaves the one in place in which it lies.
    const auto isInStep = [this](const DetailController& part) { return game->tutor_animation->uses(part); };
    const bool isStepsOwn = isGuided() && isInStep(*slot);
    const auto found = std::ranges::find_if(others, [&](const DetailController* part) {
        return part->way().canFollow(way) && !(isStepsOwn && liesLoose(*part) && !isInStep(*part));
    });
    if (found != others.end()) takeInstead(finger, **found);
}

std::vector<DetailController*> MultiTouchController::under(const Hold& hold) const {
    std::vector<DetailController*> parts;
    const auto add = [&](const Object& other) {
        auto* part = other.get<DetailController>();
        const bool isFree = part && !part->touchedDown && part != game->rootDetail;
        if (isFree && isTouchable(other)) parts.push_back(part);
    };
    for (const Object* carrier = hold.part->object->parent(); carrier; carrier = carrier->parent())
        add(*carrier);
    const Ray look = eye->rayThrough(Vec2(eye->toScreen(hold.point)));
    for (const RayHit& hit : object->scene().physics().castAll(look, kReach, layerMask(Layer::touchable))) {
        const auto* part = hit.collider->object->get<DetailController>();
        // What lies about under the weapon has nothing to do with it.
        if (part == game->rootDetail || (part && liesLoose(*part))) break;
        add(*hit.collider->object);
    }
    return parts;
}

void MultiTouchController::OnHandheld() {
    const bool isOnPart = (touchedDetail_1 && !leftAt[0]) || (touchedDetail_2 && !leftAt[1]);
    const auto hasBegun = [](const Touch& touch) { return touch.phase == Touch::began; };
    isForCamera = !isOnPart && (isForCamera || std::ranges::any_of(fingers(), hasBegun));
    if (!PrefsController::useAccelCamera) panByTouches();
    zoomByTouches();
    if (game->gameState <= GameController::playing) touchParts();
}

void MultiTouchController::panByTouches() {
    const std::vector<Touch> touches = fingers();
    const bool movesCamera = isFree() && isForCamera;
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
    if (touches.size() < 2 || !isFree() || !isForCamera) return;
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
    return !Prefs::winDesktopForceTouchInput || (Prefs::oneFingerCameraMove && !Prefs::useAccelCamera);
}

void MultiTouchController::OnDesktop() {
    const Input& user = input();
    holdForMouse();
    const bool canTouch = game->gameState <= GameController::playing;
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

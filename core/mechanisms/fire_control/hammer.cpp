#include "core/mechanisms/fire_control/hammer.h"

#include <algorithm>

#include "core/parts/fingers.h"
#include "core/parts/hand.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(StruckPin);

namespace {

constexpr float kTouching = 0.5f;  // degrees
constexpr float kFlick = 1200;     // ... for each second
constexpr float kHook = 4;         // degrees that a sear's hook takes
constexpr int kDown = 0;           // the leg on which it rests; those of its notches follow

}  // namespace

void NotchedHammer::describe(Legs& legs) {
    legs.leg(kDown).named("down").turning(fromAngle, toAngle);
    for (int number = 1; number <= lastNotch(); ++number) {
        const Notch& notch = notches[static_cast<size_t>(number - 1)];
        if (notch.angle->y >= 0) legs.leg(number).named(notch.name).turning(*notch.angle, toAngle);
    }
    legs.leg(lastNotch() + 1).countsAs(kDown).named("drawn").turning(fromAngle, toAngle);
    // A finger that leads it has nothing else to do than to turn it there.
    for (int from = kDown; from <= lastNotch() + 1; ++from) {
        for (int to = kDown; to <= lastNotch(); ++to) {
            if (from == to || !legs.at(from) || !legs.at(to)) continue;
            Transition& way = legs.go(from, to).held();
            if (to != kDown) way.when({notches[static_cast<size_t>(to - 1)].isHeld, "its sear must hold it"});
        }
    }
}

bool NotchedHammer::isUnderSlide() const {
    const auto* carrier = object->parent()->get<DetailController>();
    const bool isCarried = carrier && !carrier->way().isEmpty();
    return (!isCarried || carrier->foundIn() == carrier->home()) && underSlideWhen();
}

float NotchedHammer::pushedBack() const {
    const bool isPushed = slide && slide->isWorking() && isUnderSlide();
    const float bySlide = isPushed ? curveOnSlide.at(slide->getOpenPercent()) : 0;
    const bool isStriking = isCocked && strikesWhen();
    const float rest = glm::mix(fromAngle.y, restAngle().y, isStriking ? 0 : rebound());
    return std::max({rest, bySlide, heldUp()});
}

void NotchedHammer::onTouchUp() {
    const float from =
        CockedState > 0 ? notches[static_cast<size_t>(CockedState - 1)].angle->y : restAngle().y;
    const auto furthest =
        std::ranges::max_element(notches, {}, [](const Notch& notch) { return notch.angle->y; });
    const int last = static_cast<int>(furthest - notches.begin()) + 1;
    const bool isDrawn = object->localEuler().y - from > (furthest->angle->y - from) * kThumbFlicks;
    // Who has taken it cocked lets it down, and in a tutorial ghosts show where it is to stay.
    const bool isMeant = !wasOnLast && CockedState != lastNotch() && !game->isTutorial();
    // Where ghosts cock it, a click does.
    const int notch = isClick()            ? game->fingers()->askedOf(*this).value_or(kDown)
                      : isDrawn && isMeant ? last
                                           : kDown;
    const bool isFlicked = touchedDown && notch > CockedState && notch <= lastNotch() &&
                           limitAngle().y >= notches[static_cast<size_t>(notch - 1)].angle->y;
    flickedTo = isFlicked ? notch : kDown;
    DetailFixed::onTouchUp();
}

void NotchedHammer::afterOnUpdate() {
    if (!touchedDown && flickedTo == 0) wasOnLast = CockedState == lastNotch();
    const float pushed = pushedBack();
    const float held = CockedState > 0 ? notches[static_cast<size_t>(CockedState - 1)].angle->y : pushed;
    const float led = ledBack();
    const Vec3 target(fromAngle.x, std::max({pushed, held, led}), fromAngle.z);
    if (touchedDown) {
        Rotate(limitAngle(), target, kThumbSlips);
    } else if (flickedTo > 0) {
        const float before = object->localEuler().y;
        const Vec3& notch = *notches[static_cast<size_t>(flickedTo - 1)].angle;
        SpringRotate(kFlick * kFrameTime * game->TimeScale, notch + Vec3(0, kTouching, 0));
        if (object->localEuler().y <= before) flickedTo = 0;
    } else if (target.y > object->localEuler().y) {
        object->setLocalEuler(target);
    } else {
        SpringRotate(fallSpeedNow() * kFrameTime * game->TimeScale, target);
    }
    const bool restsOnSlide = object->localEuler().y - pushed < kTouching;
    // Let down gently, by a finger or by its sear, it strikes nothing.
    const bool isDown = restsOnSlide || object->localEuler().y < weakAngle.y;
    const bool isLed = led > 0 && led >= pushed;
    const bool isByThumb = touchedDown || flickedTo > 0;
    if (CockedState > 0 || isLed || (isByThumb && (isDown || strikesWhenSlipped))) isCocked = !isDown;
    const bool wasDrawn = way().current().number != kDown;
    findNotch();
    if (CockedState == flickedTo) flickedTo = 0;
    if (CockedState > 0 || !restsOnSlide) return;
    if (isCocked) return strike();
    // It slipped from the thumb.
    const bool isHome = way().current().number == kDown;
    if (wasDrawn && isHome && !slide && !touchedDown) soundCtrl->PlaySound(missSound());
}

// Of the notches that it has passed, the one furthest back whose sear holds. A thumb that has drawn it
// nearly to the last one means that.
void NotchedHammer::findNotch() {
    int found = 0;
    float furthest = 0;
    for (size_t i = 0; i < notches.size(); ++i) {
        const float angle = notches[i].angle->y;
        const bool isMeant = touchedDown && i + 1 == notches.size();
        const bool isPassed = object->localEuler().y > angle - (isMeant ? kHook : kTouching);
        if (!isPassed || angle < furthest || !notches[i].isHeld()) continue;
        found = static_cast<int>(i) + 1;
        furthest = angle;
    }
    const bool isDown = object->localEuler().y < restAngle().y + kTouching;
    const int leg = found > 0 || isDown ? found : lastNotch() + 1;
    if (way().current().number != leg) way().enter(leg);
    if (found == CockedState) return;
    CockedState = found;
    if (found > 0) soundCtrl->PlaySound(notches[static_cast<size_t>(found - 1)].sound);
}

void NotchedHammer::strike() {
    isCocked = false;
    if (!canFire()) return soundCtrl->PlaySound(missSound());
    cartridge->takeBlow();
    soundCtrl->PlaySound(soundFire);
}

float NotchedHammer::getRoomFor(int notch) const {
    if (CockedState == notch) return 1;
    const float toNotch = notches[static_cast<size_t>(notch - 1)].angle->y - object->localEuler().y;
    return toNotch > 0 && toNotch < kHook ? toNotch / kHook : 1;
}

bool NotchedHammer::isOnFiringPin() const {
    constexpr float kClose = 3;  // degrees
    return isClosed() && isUnderSlide() && object->localEuler().y < fromAngle.y + kClose;
}

void NotchedHammer::changeLeg(const Leg& next) {
    DetailFixed::changeLeg(next);
    CockedState = next.state;
}

void NotchedHammer::beginOnNotch(int notch) {
    way().enter(notch);
    CockedState = notch;
    isCocked = notch > 0;
    object->setLocalEuler(notch > 0 ? *notches[static_cast<size_t>(notch - 1)].angle : restAngle());
}

void NotchedHammer::check(const Complaint& report) {
    DetailFixed::check(report);
    if (toAngle.y < fromAngle.y) report("its angle has to grow as it is cocked");
    if (slide && curveOnSlide.isEmpty()) report("'curveOnSlide' is missing");
}

void StruckPin::afterOnUpdate() {
    constexpr float kStruck = 0.5f;
    const bool isFree = hammer->strikesWhen() || getInCurrentBoundsPercentPosition() > kStruck;
    setInCurrentBoundsPercentPosition(hammer->isOnFiringPin() && isFree ? 1 : 0);
}

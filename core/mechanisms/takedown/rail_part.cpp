#include "core/mechanisms/takedown/rail_part.h"

#include <algorithm>
#include <numeric>

#include "core/parts/loose_parts.h"
#include "core/parts/workbench.h"

COMPONENT(RailPart);
COMPONENT(PressedInPart);
COMPONENT(WorkingPin);

void RailPart::describe(Legs& legs) {
    Leg& rail = legs.leg(inside).named("attached").along(AttachedBounds).pose(fromAngle);
    rail.fallingHome().slippingOff();
    if (tippedAngle != kNoAngle) rail.tipping(fromAngle, tippedAngle);
    const bool slipsOff = slipsOffFrom < 1;
    const auto isFarOut = [this] { return travelled() > slipsOffFrom; };
    if (slipsOff) rail.spring(Spring::toEnd(homeSpeed).when(isFarOut));
    if (homeSpeed > 0) rail.spring(Spring::toStart(homeSpeed));
    rail.clicking(soundSeat, nullptr, soundUnseat);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(inside, loose).held().atEnd().sound(soundOut);
    if (slipsOff) legs.go(inside, loose).notHeld().atEnd().sound(soundOut);
    legs.go(loose, inside).held().overZone().placed(0.95f).sound(soundIn);
}

void PressedInPart::describe(Legs& legs) {
    RailPart::describe(legs);
    constexpr float kNear = 0.05f;
    const Question isHidden = [this] { return way().progress() < standsOut + kNear; };
    legs.also(inside).driven([this] { return standsOut; }, off(pressedInBy) && isHidden);
}

void WorkingPin::describe(Legs& legs) {
    std::vector<int> holes(AttachedBounds.size());
    std::iota(holes.begin(), holes.end(), 0);
    // The first leg of a table is where a part is at home.
    std::stable_partition(holes.begin(), holes.end(), [this](int number) { return number == hole; });
    for (const int number : holes) {
        Leg& leg = legs.leg(number)
                       .named(number == hole ? "attached" : ("hole" + std::to_string(number)).c_str())
                       .along(AttachedBounds[static_cast<size_t>(number)])
                       .whileHeld(Spring::toEnd(speed))
                       .spring(Spring::toStart(speed));
        if (screwedAngle == kNoAngle) {
            leg.pose(fromAngle);
        } else {
            leg.tilting(axisOf(screwedAngle - fromAngle), fromAngle, screwedAngle)
                .clicking(nullptr, nullptr, soundOut);
        }
    }
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    for (const int number : holes) {
        const auto isFree = [this, number] {
            return std::none_of(others.begin(), others.end(),
                                [number](const WorkingPin* other) { return other->foundIn() == number; });
        };
        legs.drawnOff(number, soundOut, soundIn)
            .anyPush()
            .onceMovedAway()
            .when(Condition(isFree, "another pin sits there"))
            .when({[this] { return !isJustOut; }, "the hand that drew it out must carry it away first"})
            .placed(1)
            .letGo()
            .then([this, number] { passForThatOf(number); });
    }
}

const DetailController* WorkingPin::namesakeOn(int leg) const {
    return pinOf(leg);
}

bool WorkingPin::isAsGoodAsOn(int leg) const {
    const Legs& legs = way();
    const bool isKept = carrierOn(legs.current()) != carrierOn(*legs.at(legs.first()));
    return isKept && legs.at(leg)->isLoose && liesApart(*this);
}

WorkingPin* WorkingPin::pinOf(int number) const {
    const auto own =
        std::ranges::find_if(others, [number](const WorkingPin* other) { return other->hole == number; });
    return own == others.end() ? nullptr : *own;
}

void WorkingPin::passForThatOf(int number) {
    WorkingPin* own = pinOf(number);
    if (!game->isTutorial() || !own) return;
    WorkingPin& that = *own;
    if (!that.isOff() || that.touchedDown) return;
    const Vec3 place = that.object->position();
    const Quat turn = that.object->rotation();
    that.AttachPhase(number);
    that.object->setPosition(object->position());
    that.object->setLocalEuler(object->localEuler());
    object->setPosition(place);
    object->setRotation(turn);
    forgetHand();
    Detach();
    that.reached(loose);
}

void WorkingPin::onAllAttach() {
    beginOn(hole);
    afterOnAllAttach();
}

void WorkingPin::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    const auto isFarFrom = [this](const Object* path) {
        return getToPointScreenPDistance(path->child(0)->position()) >= canAttachDistance;
    };
    const bool isStillThere = !isOff() || (isJustOut && !std::ranges::all_of(AttachedBounds, isFarFrom));
    isJustOut = touchedDown && isStillThere;
}

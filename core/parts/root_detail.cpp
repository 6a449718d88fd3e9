#include "core/parts/root_detail.h"

#include "core/parts/detail_detachable.h"
#include "core/parts/fingers.h"
#include "core/parts/loose_parts.h"
#include "core/parts/table_room.h"
#include "core/parts/workbench.h"
#include "engine/scene/footprint.h"
#include "engine/scene/scene.h"

COMPONENT(RootDetail);

void RootDetail::created() {
    const auto* tableRoom = object->scene().findOne<TableRoom>();
    if (!soundFallDown && tableRoom) soundFallDown = tableRoom->soundHeavyFall;
    DetailController::created();
}

void RootDetail::onStart() {
    DetailController::onStart();
    object->setLayer(Layer::touchable);  // also one that is nothing but what it carries
    height = lies = object->localPosition().y;
    if (turnedHeight == 0) turnedHeight = height;
}

void RootDetail::onGameStart() {
    DetailController::onGameStart();
    lain.clear();
    if (flightView) flightView->setActive(game->isFiringGame());
    Box shown = solidBounds(*object);
    if (flightView && flightView->isActive()) shown.add(flightView->position());
    middle = shown.centre().x;
    lift(heightToLie() - lies);
    lies = heightToLie();
}

// What it lay on is taken away: that lets it down. Put back, it lifts it again.
void RootDetail::physicsUpdate() {
    constexpr float kSpeed = 2;  // units a second
    DetailController::physicsUpdate();
    const float next = moveTowards(lies, heightToLie(), kSpeed * kFrameTime);
    if (next == lies) return;
    lift(next - lies);
    lies = next;
}

float RootDetail::heightToLie() const {
    float most = isFlipped ? holdsUpTurned : holdsUp;
    for (const DetailController* part : game->details) {
        const float its = isFlipped ? part->holdsUpTurned : part->holdsUp;
        if (its > most && part->object->isActive() && carries(part->object)) most = its;
    }
    return std::min(most, isFlipped ? turnedHeight : height);
}

bool RootDetail::carries(const Object* thing) const {
    while (thing && thing != object) {
        const auto* part = thing->get<DetailController>();
        if (part && isLoose(*part)) return false;
        thing = thing->parent();
    }
    return thing != nullptr;
}

void RootDetail::lift(float by) {
    if (by != 0) moveAlone([&] { object->setLocalPosition(object->localPosition() + kUp * by); });
}

void RootDetail::moveAlone(const std::function<void()>& move) {
    struct Lying {
        Object* thing;
        Quat turn;  // to the last bit, or it would wake, and might roll
        Vec3 place;
    };
    std::vector<Lying> loose;
    for (const DetailController* part : game->details) {
        Object* thing = part->object;
        if (isLoose(*part) && carries(thing->parent()))
            loose.push_back({thing, thing->rotation(), thing->position()});
    }
    move();
    for (const Lying& one : loose) {
        one.thing->setRotation(one.turn);
        one.thing->setPosition(one.place);
    }
}

const Footprint& RootDetail::footprint() const {
    const unsigned moves = object->scene().moves();
    if (room.isEmpty() || roomSince != moves) room = lyingFootprint(*object);
    roomSince = moves;
    return room;
}

void RootDetail::Flip() {
    for (DetailController* part : game->details) {
        if (part->touchedDown && !game->fingers()->keeps(*part)) part->onTouchUp();
        // The weapon may come to lie where that one is going.
        part->arrive();
    }
    std::vector<DetailController*> loose;
    for (DetailController* part : game->details) {
        if (!liesLoose(*part)) continue;
        loose.push_back(part);
        lain[part].place[isFlipped] = part->object->position();
        lain[part].turn[isFlipped] = part->object->rotation();
    }
    turnTo(!isFlipped);
    layAsBefore(loose);
    // What lay beside the frame has gone round with it. It may now be under the table, or out of reach.
    layOnTable(loose);
    for (const DetailController* part : loose)
        lain[part].putAt = part->object->position();
    game->turnPictureOver(middle);
}

// Each time a part is turned over it rolls a little: it would wander across the table. One that no hand has
// moved since goes back to where it lay.
void RootDetail::layAsBefore(const std::vector<DetailController*>& loose) {
    constexpr float kRolls = 0.2f;
    for (DetailController* part : loose) {
        Lain& known = lain[part];
        std::optional<Vec3>& place = known.place[isFlipped];
        if (place && glm::distance(*known.place[!isFlipped], known.putAt) > kRolls) place.reset();
        if (!place) continue;
        part->object->setPosition(*place);
        part->object->setRotation(known.turn[isFlipped]);
    }
}

void RootDetail::makeRoomFor(const DetailController& part) {
    // What sits on a part that lies on the table would never rise with the frame.
    bool isCarried = true;
    for (const Object* carrier = part.object; carrier && carrier != object; carrier = carrier->parent()) {
        const auto* one = carrier->get<DetailController>();
        isCarried &= !one || !one->isOff();
    }
    // The bounds with room to spare are known already, and most parts lie well above the table.
    const bool isNear = isCarried && solidBounds(*part.object).min.y < raised;
    const float wanted = isNear ? std::max(0.0f, raised - snugBounds(*part.object).min.y) : 0;
    constexpr float kLeast = 1e-5f;  // what rounding makes of a height would keep the weapon moving
    if (std::abs(wanted - raised) < kLeast) return;
    lift(wanted - raised);
    raised = wanted;
}

void RootDetail::goAcrossTheMiddle() {
    // A shot may just have turned what it is on.
    object->setLocalPosition(acrossTheMiddle(object->localPosition()));
    for (const auto& thing : object->scene().objects()) {
        if (thing->tag != Workbench::kShown || thing.get() == object->parent()) continue;
        Object* whole = thing.get();
        while (whole->parent())
            whole = whole->parent();
        whole->setPosition(acrossTheMiddle(whole->position()));
    }
}

void RootDetail::lieAsAtFirst() {
    raised = 0;
    turnTo(false);
}

void RootDetail::turnTo(bool flipped) {
    if (flipped != isFlipped) goAcrossTheMiddle();
    isFlipped = flipped;
    object->setLocalEuler(flipped ? toAngle : fromAngle);
    lies = heightToLie();
    const Vec3 place = object->localPosition();
    object->setLocalPosition({place.x, lies + raised, place.z});
}

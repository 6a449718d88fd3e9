/*
 * Carries a magazine between well, hand and carton, and has its catch move along with it. A
 * straight one uses the legs of LatchedPart; one with a rockedAngle gets its own chain of latched,
 * unlatched, hanging and loose. In each update the magazine tells the catch whether it is
 * squeezed, and a touched catch may in turn unlatch the magazine. Measured once, the height by
 * which the stack shows over the walls is used whenever the magazine is off.
 */
#include "core/mechanisms/feeding/magazine.h"

#include <algorithm>
#include <array>

#include "core/parts/hand.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

COMPONENT(MagazineCatch);
COMPONENT(BoxMagazine);

void MagazineCatch::PushOnce() {
    soundCtrl->PlaySound(soundClick);
    if (moveBoundsObj) {
        // It jumps to its pressed end, and the springs laid in describe bring it back, which makes
        // the kick.
        setInCurrentBoundsPercentPosition(1);
    } else {
        object->setLocalEuler(toAngle);
    }
}

bool MagazineCatch::isPressedIn() const {
    return travelled() > 0.99f;
}

void MagazineCatch::describe(Legs& legs) {
    const Condition isPressed([this] { return isSqueezed; }, "it is pressed");
    if (!moveBoundsObj) {
        legs.leg(0)
            .turning(fromAngle, toAngle)
            .whileHeld(Spring::turnTo(toAngle, 90))
            .spring(Spring::turnTo(toAngle, 180).when(isPressed))
            .spring(Spring::turnTo(fromAngle, 45));
        return;
    }
    legs.leg(0)
        .along(moveBoundsObj)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(1))
        .spring(Spring::toEnd(1).when(isPressed))
        .spring(Spring::toStart(0.1f));
}

void BoxMagazine::describe(Legs& legs) {
    const bool rocks = rockedAngle != Vec3(0);
    if (rocks) {
        describeRocking(legs);
    } else {
        LatchedPart::describe(legs);
    }
    const auto click = [this] {
        if (magLockObj) magLockObj->PushOnce();
    };
    // The click is added to whichever legs were laid above, so both kinds of magazine kick the
    // catch on the way in and on the way out.
    legs.also(latched, unlatched).then(click);
    legs.also(unlatched, latched).then(click);
    if (!needsCatch) return;
    legs.also(latched, unlatched)
        .when({[this] { return magLockObj->isPressedIn(); }, "its catch must be pressed in"});
}

void BoxMagazine::describeRocking(Legs& legs) {
    legs.leg(latched).named("attached").standing(AttachedBounds).pose(fromAngle);
    legs.leg(unlatched)
        .named("unlatched")
        .standing(AttachedBounds)
        .turning(fromAngle, rockedAngle)
        .spring(Spring::turnTo(rockedAngle, 180))
        .fallingHome();
    // What a hand has brought goes up to its hook when it is let go below it; so does what it has hardly
    // drawn out, and from there a push to the side takes it home.
    static constexpr float kNearHook = 0.35f;
    const auto isBrought = [&legs] { return legs.hasComeFrom(loose); };
    const auto isLeftThere = [this, &legs, isBrought] {
        // fallsOut is read each time this is asked, so fallOutWhenLetGo still takes effect after
        // the legs are laid.
        return isBrought() || (!fallsOut && legs.progress() < kNearHook);
    };
    legs.leg(hanging)
        .named("hanging")
        .along(AttachedBounds)
        .pose(rockedAngle)
        .spring(Spring::toStart(1).when(isLeftThere))
        .fallingHome();
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // It starts at 0.25, past the 0.2 below which the next transition latches it again; otherwise
    // it could snap home as soon as it was freed.
    Transition& frees =
        legs.go(latched, unlatched).held().push(freeingPush).orDrawnOut().placed(0.25f).sound(soundClipOut1);
    legs.go(unlatched, latched).held().below(0.2f).placed(0).letGo().sound(soundClipIn2);
    // A hand never swings it quite straight: drawn down it comes out, and only a push to the side takes it
    // home.
    Transition& swungOut = legs.go(unlatched, hanging).held().beyond(0.6f).onwards().orDrawnOut();
    const auto isDrawnDown = [this] { return headsFor(alongPath(AttachedBounds)) > kHandLeads; };
    // One brought from outside swings in anywhere below 0.35. One just swung out must be below 0.1
    // and not be drawn down, or it would go straight back to the leg it came from.
    legs.go(hanging, unlatched)
        .held()
        .below(kNearHook)
        .onwards()
        .when({[&legs, isBrought, isDrawnDown] {
                   return isBrought() || (legs.progress() < 0.1f && !isDrawnDown());
               },
               "it must hang on its hook"});
    legs.go(hanging, loose).atEnd().orLedAside().sound(soundClipOut2);
    // Placed at 0.9, short of the end at which the transition above would let it loose again.
    legs.go(loose, hanging).overZone().placed(0.9f).sound(soundClipIn1);
    // From the top of a weapon a hand takes it straight across that to the carton.
    const bool liesOnTop = freeingPush.z > 0;
    if (!liesOnTop) return;
    frees.orLedAside();
    swungOut.orLedAside();
}

// Needs a rockedAngle other than zero, since only describeRocking lays the hanging leg that is
// changed here.
void BoxMagazine::fallOutWhenLetGo() {
    constexpr float kSpeed = 2;
    fallsOut = true;
    way().go(unlatched, hanging).onRelease().anyPush();
    way().also(hanging).slidingHome(-kSpeed);
}

// Finds how far the stack must rise to be seen: lines of sight from points on the first cartridge
// are tried at growing heights until one point is clear on both sides. The result is turned from
// radii into cartridges: 0.9 radii, where neighbours lie 1.8 radii apart, gives 0.5.
void BoxMagazine::measure() {
    constexpr float kHighest = 1.9f;  // in radii of a cartridge
    constexpr float kStep = 0.1f;
    constexpr float kOblique = 0.45f;            // one may look from the side of its foot
    constexpr std::array kAhead = {12, 20, 25};  // millimetres from the base: lips often cover just the rear
    LatchedPart::measure();
    const std::vector<Object*>& bullets = MagazineBulletsObj->bullets;
    const auto* body = object->get<ModelView>();
    const bool isClear = !body || !body->model || body->model->pieces.front().material->isTransparent();
    // standsOut then stays 0: the cartridges are seen anyway, or are too few to measure.
    if (bullets.size() < 3 || isClear || showsTop) return;
    const float scale = object->scene().scale;
    const float radius = girthOf(*bullets[0]->get<ModelView>()->model, scale);
    const Vec3 forwards = bullets[0]->forward();
    const Vec3 rise = MagazineBulletsObj->object->rotation() * MagazineBulletsObj->rise();
    const Vec3 up = normalised(rise);
    const Vec3 aside = glm::cross(up, forwards);
    const auto isHidden = [&](float height) {
        return std::ranges::all_of(kAhead, [&](int ahead) {
            const Vec3 place =
                bullets[0]->position() + forwards * static_cast<float>(ahead) / scale + up * height * radius;
            // One blocked side is enough to count the point as hidden.
            return distanceTo(*object, {place, normalised(aside - up * kOblique)}) ||
                   distanceTo(*object, {place, normalised(-aside - up * kOblique)});
        });
    };
    MagazineBulletsObj->object->setActive(false);  // they don't hide themselves
    float height = 0;
    while (height < kHighest && isHidden(height))
        height += kStep;
    MagazineBulletsObj->object->setActive(true);
    standsOut = height * radius / glm::length(rise);
}

void BoxMagazine::afterOnUpdate() {
    LatchedPart::afterOnUpdate();
    // A negative press lifts the stack; an empty magazine has nothing to show.
    if (isOff()) MagazineBulletsObj->press(isEmpty() ? 0 : -standsOut);
    if (!magLockObj) return;
    // The hand that pulls it presses that, and on its way so does the magazine.
    magLockObj->isSqueezed = isLatched() ? touchedDown : AttachedPhase == unlatched;
    const bool isFreed = magLockObj->touchedDown && (!needsCatch || magLockObj->isPressedIn());
    if (!isLatched() || !isFreed) return;
    if (!magLockObj->freesAtTouch) {
        // A mere touch or a drag in another direction leaves the magazine latched. With
        // freesAtTouch this is skipped, and the touch stays with the catch.
        if (magLockObj->draggedBy() < kHandTrembles || !way().isWayOff(magLockObj->drag())) return;
        magLockObj->ToggleTouchToOther(this);
    }
    Unlatch();
}

void BoxMagazine::OnCollision(const Contact& contact) {
    const bool isGliding = !glidesTo().isEmpty();
    // One that glides by itself across the carton is not filled; it must be brought there.
    if (!isReloadOnDetach || contact.other != reloadObject || isGliding) return;
    if (MagazineBulletsObj->ReloadAll()) soundCtrl->PlaySound(soundReload);
    leaveCarton();
}

void BoxMagazine::onGameStart() {
    LatchedPart::onGameStart();
    isReloadOnDetach = game->isFiringGame();
    reloadObject->setActive(isReloadOnDetach);
    MagazineBulletsObj->Reload(isReloadOnDetach ? MagazineBulletsObj->capacity() : loadedToStrip);
}

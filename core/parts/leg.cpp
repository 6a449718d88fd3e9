/*
 * Fills in the table a part moves by: each call writes a setting into one Spring, Leg or
 * Transition and returns that same object, so that calls can be chained. Nothing moves here; Legs
 * reads the fields later, while the part moves. Angles, fractions, curves and clips are kept as
 * pointers, so what they point to must outlive the table. Where two calls write the same field,
 * the later one counts.
 */
#include "core/parts/leg.h"

Spring& Spring::slowed() {
    isSlowed = true;
    return *this;
}

Spring& Spring::relaxingTo(float share) {
    relaxed = share;
    return *this;
}

Spring& Spring::when(Question mayItAct) {
    mayAct = std::move(mayItAct);
    return *this;
}

Leg& Leg::countsAs(int itsState) {
    state = itsState;
    return *this;
}

Leg& Leg::named(const char* legName) {
    name = legName;
    return *this;
}

Leg& Leg::along(Object*& itsPath) {
    // Captures the reference, not the object it names now, so the variable may be filled in after
    // this call, but must itself outlive the leg.
    path = [&itsPath] { return itsPath; };
    isFixedPath = true;
    stops.clear();
    return *this;
}

Leg& Leg::along(std::function<Object*()> itsPath) {
    path = std::move(itsPath);
    return *this;
}

Leg& Leg::loose(Object*& area) {
    path = [&area] { return area; };
    isLoose = true;
    name = "detached";
    return *this;
}

Leg& Leg::standing(Object*& point) {
    pivot = &point;
    return *this;
}

Leg& Leg::turning(const Vec3& least, const Vec3& most) {
    turns = byFinger;
    from = &least;
    to = &most;
    return *this;
}

Leg& Leg::lever(int turnAxis, const Vec3& least, const Vec3& most) {
    turning(least, most);
    // turning has just written byFinger, so this has to come after it.
    turns = byPush;
    axis = turnAxis;
    return *this;
}

Leg& Leg::cams(Object*& itsPath, const Curve& curve) {
    cam = &curve;
    // This along drops the stops, so rearStop and frontStop have to come after cams in the chain.
    return along(itsPath);
}

Leg& Leg::rearStop(const float& fraction, Condition when) {
    stops.push_back({&fraction, true, std::move(when)});
    return *this;
}

Leg& Leg::frontStop(const float& fraction, Condition when) {
    stops.push_back({&fraction, false, std::move(when)});
    return *this;
}

Leg& Leg::on(Object* itsCarrier) {
    carrier = itsCarrier;
    return *this;
}

Leg& Leg::pose(const Vec3& angles) {
    held = &angles;
    return *this;
}

Leg& Leg::tilting(int tiltAxis, const Vec3& atStart, const Vec3& atEnd) {
    // A tilt shares from, to and axis with turning and lever, so a leg can't have separate ends
    // for both.
    tilts = true;
    axis = tiltAxis;
    from = &atStart;
    to = &atEnd;
    return *this;
}

Leg& Leg::tipping(const Vec3& atStart, const Vec3& atEnd) {
    isShorterWay = true;
    // axisOf sees the angles as they are now, so both must have their values already, while
    // Legs::tilt reads them anew through the pointers.
    return tilting(DetailController::axisOf(atEnd - atStart), atStart, atEnd);
}

Leg& Leg::spring(Spring spring) {
    freeSprings.push_back(std::move(spring));
    return *this;
}

Leg& Leg::slidingHome(float speed) {
    // A speed of 3 gives a spring to the start at 3 units a second, -3 one to the end, and 0 adds
    // none. It goes behind the springs named before, which are asked first.
    if (speed > 0) spring(Spring::toStart(speed));
    if (speed < 0) spring(Spring::toEnd(-speed));
    return *this;
}

Leg& Leg::slippingOff(Question when) {
    slipsOff = when;
    return *this;
}

Leg& Leg::fallingHome(bool doesIt) {
    fallsHome = doesIt;
    return *this;
}

Leg& Leg::driven(std::function<float()> fraction, Question isItDriven) {
    driver = std::move(fraction);
    isDriven = std::move(isItDriven);
    return *this;
}

Leg& Leg::pushedBack(std::function<const DetailController*()> by) {
    pusher = std::move(by);
    return *this;
}

Leg& Leg::whileHeld(Spring spring) {
    heldSprings.push_back(std::move(spring));
    return *this;
}

Leg& Leg::clicking(const Clip* atStart, const Clip* atEnd, const Clip* fromStart) {
    startClick = atStart;
    endClick = atEnd;
    leavingClick = fromStart;
    return *this;
}

Transition& Transition::atStart() {
    place = start;
    return *this;
}

Transition& Transition::atEnd() {
    place = end;
    return *this;
}

Transition& Transition::below(float part) {
    place = lessThan;
    fraction = part;
    return *this;
}

Transition& Transition::beyond(float part) {
    place = moreThan;
    fraction = part;
    return *this;
}

Transition& Transition::past(Object*& itsPoint) {
    place = beyondPoint;
    point = &itsPoint;
    return *this;
}

Transition& Transition::turnedTo(const Vec3& angles) {
    place = beyondPose;
    limit = &angles;
    return *this;
}

Transition& Transition::turnedShortOf(const Vec3& angles) {
    place = beforePose;
    limit = &angles;
    return *this;
}

Transition& Transition::overZone() {
    place = zone;
    return *this;
}

Transition& Transition::overZone(Object*& itsZone) {
    place = zone;
    point = &itsZone;
    return *this;
}

Transition& Transition::onceMovedAway() {
    isOnceMovedAway = true;
    return *this;
}

Transition& Transition::push(Vec3 axis) {
    pushes.push_back(axis);
    return *this;
}

Transition& Transition::anyPush() {
    // Axes named by push still count in pushFor; without them it now returns zero.
    needsPush = false;
    return *this;
}

Transition& Transition::held() {
    hold = onlyHeld;
    return *this;
}

Transition& Transition::notHeld() {
    hold = onlyFree;
    return *this;
}

Transition& Transition::orFree() {
    freeNeedsNoPush = true;
    return *this;
}

Transition& Transition::orOnwards() {
    goesOnwards = true;
    return *this;
}

Transition& Transition::onwards() {
    goesOnlyOnwards = true;
    return *this;
}

Transition& Transition::orLedAside() {
    goesWhenLedAside = true;
    return *this;
}

Transition& Transition::orDrawnOut() {
    freesWhenDrawn = true;
    return *this;
}

Transition& Transition::orClicked(Question mayItBe) {
    goesAtClick = true;
    mayBeClicked = std::move(mayItBe);
    return *this;
}

Transition& Transition::pressedOn() {
    needsMoreThanTap = true;
    return *this;
}

Transition& Transition::drawnAt() {
    needsDrawing = true;
    return *this;
}

Transition& Transition::onRelease() {
    isOnRelease = true;
    needsPush = false;
    return *this;
}

Transition& Transition::when(Condition condition) {
    conditions.push_back(std::move(condition));
    return *this;
}

Transition& Transition::placed(float part) {
    // The pose goes with the place: placed(0.5) on a tilting leg without a held pose takes the
    // angles half way.
    placedAt = part;
    takesPose = true;
    return *this;
}

Transition& Transition::posed() {
    takesPose = true;
    return *this;
}

Transition& Transition::sound(const Clip* itsClip) {
    clip = itsClip;
    return *this;
}

Transition& Transition::letGo() {
    letsGo = true;
    return *this;
}

Transition& Transition::passTo(DetailController* other) {
    takesOver = other;
    // The finger goes on to the other part instead of letting go; a letGo later in the chain would
    // set this again.
    letsGo = false;
    return *this;
}

Transition& Transition::then(std::function<void()> action) {
    actions.push_back(std::move(action));
    return *this;
}

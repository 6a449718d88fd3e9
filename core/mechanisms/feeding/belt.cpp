#include "core/mechanisms/feeding/belt.h"

#include <algorithm>

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(Belt);

namespace {

std::vector<Vec3> placesOf(const std::vector<Object*>& points) {
    std::vector<Vec3> places;
    for (const Object* point : points)
        places.push_back(point->position());
    return places;
}

// The shortest turn from one direction to another.
Quat turnBetween(Vec3 from, Vec3 to) {
    const Vec3 axis = glm::cross(from, to);
    return same(axis, Vec3(0)) ? kNoRotation : aroundAxis(normalised(axis), angleBetween(from, to));
}

}  // namespace

void Belt::created() {
    DetailDetachable::created();
    if (links.size() < 2) return;
    drawnStep = links[1]->localPosition() - links[0]->localPosition();
    drawnTurn = links[0]->localRotation();
    Reload(loadedToStrip);
}

void Belt::check(const Complaint& report) {
    DetailDetachable::check(report);
    if (links.size() < 2) report("it needs two links or more");
    if (line.size() < 2 || looseLine.size() < 2) report("each of its lines needs two points or more");
    if (emptyLinks.empty() != emptyLine.empty()) report("empty links need a line, and the line needs links");
}

void Belt::describe(Legs& legs) {
    constexpr float kHomeSpeed = 0.5f;
    legs.leg(onTray)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(kHomeSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.drawnOff(onTray, soundOut, soundIn).placed(0.9f).letGo();
}

// ---- Cartridges ----

void Belt::Reload(int ammoSize) {
    ammo_size = std::clamp(ammoSize, 0, capacity());
    layOut();
}

void Belt::onGameStart() {
    DetailDetachable::onGameStart();
    isReloadOnDetach = game->isFiringGame();
    reloadObject->setActive(isReloadOnDetach);
    if (linkPool) linkPool->HideAll();
    object->setActive(!game->startsStripped());
    laid.line = nullptr;  // what it hangs on has been put in its place since
    Reload(isReloadOnDetach ? capacity() : loadedToStrip);
}

bool Belt::isInPlace() const {
    constexpr float kSlack = 0.02f;
    return AttachedPhase == onTray && !touchedDown &&
           getInCurrentBoundsPercentPosition(AttachedBounds) < kSlack;
}

void Belt::take() {
    constexpr float kHalfWay = 0.5f;
    hasClosed = opened() < kHalfWay;
    hasEmptyLink = true;
    missing = 1;
    Reload(ammo_size - 1);
}

void Belt::giveBack() {
    hasEmptyLink = false;
    missing = 0;
    Reload(ammo_size + 1);
}

void Belt::comeToRest() {
    hasClosed = hasEmptyLink = false;
    missing = 0;
    layOut();
}

void Belt::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == onTray && !feeder->isOff()) moveOn();
    layOut();
}

void Belt::moveOn() {
    constexpr float kClosed = 0.01f;
    const float open = opened();
    hasClosed |= open < kClosed;
    const float stillMissing = hasClosed ? (1 - movedClosing) * (1 - open) : 1 - movedClosing * (1 - open);
    missing = std::min(missing, stillMissing);
    if (hasEmptyLink && hasClosed) {
        hasEmptyLink = false;
        if (linkPool) linkPool->EmmitNext(true);
    }
    // In slow motion the last cartridge is still on its way when the weapon is all but closed.
    const auto* cartridge = object->scene().findOne<BulletEmmiter>();
    const bool isFed = !cartridge || cartridge->state != BulletEmmiter::magazin;
    if (isEmpty() && hasClosed && isFed && feeder->travelled() < kClosed) runOut();
}

void Belt::runOut() {
    if (touchedDown) onTouchUp();
    if (refillsItself && isReloadOnDetach) {
        Reload(capacity());
        soundCtrl->PlaySound(soundReload);
    }
    const Vec3 hung = middleOfEmptyLinks();
    onAllDetach();
    object->setActive(!isEmpty() || !emptyLinks.empty());
    if (!isEmpty() || emptyLinks.empty()) return;
    // It falls on the side where its links have come out.
    const Vec3 way = hung - middleOfEmptyLinks();
    object->setPosition(object->position() + Vec3(way.x, 0, way.z));
    giveWay();
}

Vec3 Belt::middleOfEmptyLinks() const {
    Box all;
    for (const Object* link : emptyLinks)
        if (link->isActive()) all.add(link->position());
    return all.isEmpty() ? object->position() : all.centre();
}

void Belt::OnCollision(const Contact& contact) {
    if (!isReloadOnDetach || contact.other != reloadObject || ammo_size == capacity()) return;
    Reload(capacity());
    leaveCarton();
    soundCtrl->PlaySound(soundReload);
}

void Belt::physicsUpdate() {
    DetailDetachable::physicsUpdate();
    // A cover that opens would sweep it away from where it has fallen.
    if (isOff() && body() && !isLanding()) body()->comeOutOf(game->rootDetail->object);
}

// ---- How it hangs ----

bool Belt::isTurnedOver() const {
    return game && game->rootDetail && game->rootDetail->isFlipped;
}

const std::vector<Object*>& Belt::currentLine() const {
    if (isOff()) return looseLine;
    return isTurnedOver() && !turnedLine.empty() ? turnedLine : line;
}

Belt::Hang Belt::hang() const {
    const auto empty = std::min(emptyLinks.size(), links.size() - static_cast<size_t>(ammo_size));
    Hang now{&currentLine(), 0, ammo_size, static_cast<int>(empty), false};
    if (isOff()) {
        const Vec3 across = object->rotation() * drawnStep;
        const Vec3 piled = looseLine.back()->position() - looseLine.front()->position();
        now.isUpsideDown = glm::dot(piled, across) * across.y < 0;
    } else if (AttachedPhase != onTray) {
        now.empty = 0;
    } else {
        const float drawnOut = glm::distance(object->position(), AttachedBounds->position());
        now.begin = missing * glm::length(drawnStep) + drawnOut;
    }
    return now;
}

void Belt::layOut() {
    const Hang now = hang();
    if (now == laid) return;
    laid = now;
    if (auto* turned = object->get<Collider>(1)) {
        turned->enabled = now.line == &turnedLine;
        object->get<Collider>(0)->enabled = !turned->enabled;
    }
    const float link = glm::length(drawnStep);
    const Vec3 step = object->rotation() * drawnStep;
    std::vector<Vec3> way = placesOf(*now.line);
    if (isOff()) {
        // Whichever side is up, the first layer lies on the table.
        const Vec3 middle = object->get<Collider>()->bounds().centre();
        const Vec3 across = normalised(step);
        for (Vec3& point : way) {
            if (now.isUpsideDown) point -= across * (2 * glm::dot(point - middle, across));
        }
        const std::vector<LaidLink> all = layChain(way, 0, link, now.empty + now.loaded);
        const auto firstLoaded = all.begin() + now.empty;
        lay(emptyLinks, {all.begin(), firstLoaded}, step);
        lay(links, {firstLoaded, all.end()}, step);
        return;
    }
    const std::vector<LaidLink> loaded = layChain(way, now.begin, link, std::max(now.loaded, 1));
    lay(links, std::span(loaded).first(static_cast<size_t>(now.loaded)), step);
    if (emptyLinks.empty()) return;
    // They hang on the first one with a cartridge.
    way = placesOf(isTurnedOver() && !turnedEmptyLine.empty() ? turnedEmptyLine : emptyLine);
    way.insert(way.begin(), loaded.front().place);
    const std::vector<LaidLink> empty = layChain(way, 0, link, now.empty + 1);
    lay(emptyLinks, std::span(empty).subspan(1), -step);
}

void Belt::lay(const std::vector<Object*>& row, std::span<const LaidLink> places, Vec3 drawnWay) {
    // Each turns on from the one before it: over a whole fold that is more than half a turn.
    Quat turn = object->rotation() * drawnTurn;
    for (size_t i = 0; i < row.size(); ++i) {
        row[i]->setActive(i < places.size());
        if (i >= places.size()) continue;
        turn = turnBetween(i == 0 ? drawnWay : places[i - 1].way, places[i].way) * turn;
        row[i]->setPosition(places[i].place);
        row[i]->setRotation(turn);
    }
}

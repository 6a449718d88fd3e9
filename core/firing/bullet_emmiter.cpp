/*
 * Takes a single cartridge through its states, from the magazine to the chamber and out again.
 * OnMagazin and OnZatvor set the state, the bounds it moves in and its looks, and onUpdate then
 * ties it to the bolt's face. Fire only swaps the model and marks it as spent. Emmit and FallOut
 * have the pool throw a shell in its place, and then empty the chamber through leave.
 */
#include "core/firing/bullet_emmiter.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

COMPONENT(BulletEmmiter);

// Points forwards: from the child, where the cartridge is thrown out, to the chamber end of the
// way.
Vec3 BulletEmmiter::boreAxis() const {
    return normalised(zatvorBounds->position() - zatvorBounds->child(0)->position());
}

float girthOf(const Model& cartridge, float scale) {
    constexpr float kRim = 5;  // millimetres
    float widest = 0;
    for (const ModelPiece& piece : cartridge.pieces) {
        for (const auto& [place, normal] : piece.mesh.vertices) {
            // Dividing by the scale turns millimetres into units of the scene. At 100 mm a unit,
            // points up to 0.05 along z are left out, so that the rim does not count.
            if (place.z > kRim / scale) widest = std::max(widest, std::hypot(place.x, place.y));
        }
    }
    return widest;
}

float BulletEmmiter::girth() const {
    return girthOf(*Bullet->bulletMesh, object->scene().scale);
}

// The bolt's drawing tells where its face is, and so where a cartridge lies in the chamber.
void BulletEmmiter::measure() {
    constexpr int kRays = 8;         // some meet an extractor or ejector
    constexpr float kOnBase = 0.6f;  // so far out, past the firing pin
    constexpr float kAhead = 10;     // millimetres
    const Vec3 forwards = boreAxis();
    const Vec3 before = ZatvorBulletPos->position() + forwards * (kAhead / object->scene().scale);
    const Vec3 out = lookAlong(forwards, kUp) * kUp * girth() * kOnBase;
    std::vector<float> found;
    for (int i = 0; i < kRays; ++i) {
        const Vec3 aside =
            glm::angleAxis(glm::radians(360.0f * static_cast<float>(i) / kRays), forwards) * out;
        // Each ray starts 10 mm ahead of the expected place and looks back at the bolt, on a
        // circle of 0.6 of the girth around the axis.
        if (const auto hit = distanceTo(*ZatvorBulletPos->parent(), {before + aside, -forwards}))
            found.push_back(*hit);
    }
    std::ranges::sort(found);
    // Nothing is drawn there.
    if (found.size() <= kRays / 2 || found[found.size() / 2] * object->scene().scale > 2 * kAhead) return;
    // The middle value ignores a few rays that met something else. If it is 12 mm, the place moves
    // to 2 mm behind the old one, since the rays began 10 mm ahead.
    ZatvorBulletPos->setPosition(before - forwards * found[found.size() / 2]);
    faceAhead = glm::dot(ZatvorBulletPos->position() - zatvorBounds->position(), forwards);
    Object* end = zatvorBounds->child(0);
    // The child moves along with its parent, so its place is kept and put back: only the chamber
    // end of the way is shifted.
    const Vec3 thrownOut = end->position();
    shift(zatvorBounds);
    end->setPosition(thrownOut);
}

void BulletEmmiter::shift(Object* point) const {
    point->setPosition(point->position() + boreAxis() * faceAhead);
}

void BulletEmmiter::onStart() {
    DetailController::onStart();
    auto& source = *object->get<AudioSource>();
    source.clip = BulletFlyOutSound;
    // What leaves the port rings as it does on the table.
    const BulletShell* shell = bulletPoolObj ? bulletPoolObj->BulletTemplate : nullptr;
    if (shell) source.pitch *= shell->object->get<AudioSource>()->pitch;
}

std::string BulletEmmiter::stateName(int itsState) const {
    return itsState == magazin ? "on the magazine" : itsState == zatvor ? "chambered" : "gone";
}

void BulletEmmiter::onAllDetach() {
    bulletPoolObj->HideAll();
    Unload();
    DetailController::onAllDetach();
}

void BulletEmmiter::onAllAttach() {
    bulletPoolObj->HideAll();
    Unload();
}

void BulletEmmiter::onUpdate() {
    const Vec3 face = ZatvorBulletPos->position();
    const bool isTaken = state == magazin && getLocalRelativePosition(object->position(), face).x >= 0;
    // Follows the bolt in the chamber, and from the magazine as soon as the face has come level
    // with it. This goes before keepInBounds, which has the last word on the place.
    if (isTaken || state == zatvor) object->setPosition(face);
    keepInBounds();
}

void BulletEmmiter::show(const Model* cartridge) {
    auto* view = object->get<ModelView>();
    view->enabled = cartridge != nullptr;
    view->model = cartridge;
}

void BulletEmmiter::Fire() {
    show(Bullet->shellMesh);
    isFired = true;
}

void BulletEmmiter::takeBlow() {
    if (state == zatvor && !isFired) Fire();
}

// The one place that clears isFired. OnMagazin and OnZatvor show a live cartridge but leave the
// mark alone, so this must run between a shot and the next cartridge.
void BulletEmmiter::Unload() {
    state = emmited;
    show(nullptr);
    isFired = false;
}

void BulletEmmiter::Emmit() {
    bulletPoolObj->EmmitForceDirectionObj->setPosition(object->position());
    bulletPoolObj->lying = object->rotation();
    bulletPoolObj->EmmitNext(isFired);
    leave();
}

void BulletEmmiter::FallOut() {
    if (!OpenBreechPort) return Emmit();
    BulletPool& pool = *bulletPoolObj;
    pool.lying = object->rotation();
    // With a share of 0.5, a fly-out force of 5 becomes 2.5.
    pool.EmmitNext(isFired, OpenBreechPort, pool.flyOutForce * openBreechForce,
                   pool.maxRandomForce * openBreechForce, pool.maxTorqueY * openBreechForce);
    leave();
}

void BulletEmmiter::leave() {
    // Unload overwrites the state, and reached needs the one that was left.
    const int before = state;
    Unload();
    object->get<AudioSource>()->play();
    reached(before);
}

void BulletEmmiter::OnMagazin() {
    state = magazin;
    moveBoundsObj = magazinBounds;
    object->setPosition(magazinBounds->position());
    show(Bullet->bulletMesh);
}

void BulletEmmiter::OnZatvor() {
    state = zatvor;
    moveBoundsObj = zatvorBounds;
    show(Bullet->bulletMesh);
}

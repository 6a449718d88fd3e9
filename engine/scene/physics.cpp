#include "engine/scene/physics.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <utility>

#include <BulletCollision/CollisionDispatch/btSimulationIslandManager.h>
#include <btBulletDynamicsCommon.h>

#include "engine/scene/bullet.h"
#include "engine/scene/scene.h"

namespace {

const btVector3 kGravity(0, -9.81f, 0);
constexpr float kFriction = 0.6f;
constexpr float kBounce = 0.15f;
constexpr int kStepsToRest = 45;
constexpr int kStepsToCalm = 180;    // for what creeps, or trembles as one of a heap
constexpr float kSlowToRest = 0.5f;  // seconds until what is slow sleeps; Bullet would wait for 2
// Bullet's groups: what stands still never meets what stands still.
constexpr int kStanding = 1;
constexpr int kMoving = 2;
constexpr int kStepsToLeave = 6;  // what is thrown out of a hollow thing may touch nothing on its way

// One thing in Bullet's world: either a body with its colliders, or a single collider that no body carries.
struct Solid {
    RigidBody* body = nullptr;
    std::vector<Collider*> colliders;
    std::unique_ptr<btCompoundShape> compound;
    std::unique_ptr<btRigidBody> bullet;
    Vec3 centre{0};  // of the mass, in the object's own space
    Vec3 speedBefore{0};
    unsigned movesSeen = 0;  // of its object, when that was here:
    Vec3 placeSeen{0};
    Quat turnSeen = kNoRotation;
    bool wasKinematic = false;
    const Object* leaving = nullptr;  // it comes out of that thing
    int clearFor = 0;                 // ... and has not touched it for so many steps
    bool isShifting = false;          // what rides on it moves, and the middle of its mass with that
    unsigned movesOfStill = 0;        // of all its colliders, when none of them had moved on it
    btTransform resting;              // where it has been, or hardly left, for so many steps
    int restedSteps = 0;
    int slowSteps = 0;  // it has hardly moved for so many, however far that has brought it

    Object* object() const { return body ? body->object : colliders.front()->object; }
    bool moves() const { return body && !body->isKinematic(); }
    unsigned movesOfAll() const {
        unsigned sum = 0;
        for (const Collider* collider : colliders)
            sum += collider->object->moves();
        return sum;
    }
    // True when the scene has put it elsewhere since. Its bullet's place is not to be asked: that is the
    // middle of the mass, and on the way there the last bits change.
    bool hasBeenMoved() {
        if (movesSeen == object()->moves()) return false;
        const bool isElsewhere = placeSeen != object()->position() || turnSeen != object()->rotation();
        see();
        return isElsewhere;
    }
    void see() {
        movesSeen = object()->moves();
        placeSeen = object()->position();
        turnSeen = object()->rotation();
    }
    void wake() {
        bullet->activate(true);
        restedSteps = 0;
        slowSteps = std::min(slowSteps, kStepsToCalm - kStepsToRest);
    }
    // The middle of its colliders, where they are now, in the object's own space.
    Vec3 middle() const {
        const btTransform toObject = toBullet(object()->position(), object()->rotation()).inverse();
        Box around;
        for (const Collider* collider : colliders) {
            btVector3 low, high;
            collider->shape()->getAabb(toObject * collider->place(), low, high);
            around.add({fromBullet(low), fromBullet(high)});
        }
        return around.centre();
    }
};

bool isSolid(const Collider& collider) {
    return collider.shape() && collider.enabled && !collider.isTrigger &&
           Layer::isSolid(collider.object->layer()) && collider.object->isActive();
}

RigidBody* bodyAbove(const Collider& collider) {
    for (const Object* at = collider.object; at; at = at->parent()) {
        if (auto* body = at->get<RigidBody>()) return body;
    }
    return nullptr;
}

struct Meeting {
    Object* one;
    Object* other;
    Vec3 relativeVelocity;  // of the other one as seen by the first

    bool isSamePair(const Meeting& m) const { return one == m.one && other == m.other; }
};

struct Intrusion {
    Collider* trigger;
    Collider* guest;
    bool operator==(const Intrusion&) const = default;
};

void tell(Object* object, void (Component::*call)(const Contact&), const Contact& contact) {
    for (size_t i = 0; i < object->components().size(); ++i) {
        Component& component = *object->components()[i];
        if (component.enabled) (component.*call)(contact);
    }
}

bool ridesOn(const Object* at, const Object* carrier) {
    while (at && at != carrier)
        at = at->parent();
    return at;
}

// What rides on a body goes where that goes, and does not push it.
bool ridesOn(const Solid& guest, const Solid& carrier) {
    return carrier.body && ridesOn(guest.object(), carrier.object());
}

bool isLeaving(const Solid& guest, const Solid& thing) {
    return guest.leaving && ridesOn(thing.object(), guest.leaving);
}

Solid& solidOf(const btCollisionObject& thing) {
    return *static_cast<Solid*>(thing.getUserPointer());
}

void collide(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
    Solid& one = solidOf(*static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject));
    Solid& other = solidOf(*static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject));
    const bool isOneLeaving = isLeaving(one, other);
    const bool isOtherLeaving = isLeaving(other, one);
    const bool isCarried = ridesOn(one, other) || ridesOn(other, one);
    if (!isCarried) btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
    if (!pair.m_algorithm || !(isCarried || isOneLeaving || isOtherLeaving)) return;
    // They may have touched before one was taken up, and those contacts would last.
    btManifoldArray contacts;
    pair.m_algorithm->getAllContactManifolds(contacts);
    for (int i = 0; i < contacts.size(); ++i) {
        const bool touches = contacts[i]->getNumContacts() > 0;
        if (isOneLeaving && touches) one.clearFor = 0;
        if (isOtherLeaving && touches) other.clearFor = 0;
        contacts[i]->clearManifold();
    }
}

// As fast as it would go if all its energy were in its way, not in its spin.
float speedOf(const btRigidBody& bullet) {
    const btVector3 spin = bullet.getAngularVelocity() * bullet.getWorldTransform().getBasis();
    float square = bullet.getLinearVelocity().length2();
    for (int axis = 0; axis < 3; ++axis)
        square += spin[axis] * spin[axis] * bullet.getInvMass() / bullet.getInvInertiaDiagLocal()[axis];
    return std::sqrt(square);
}

// Asks Bullet whether two shapes touch.
struct Touching : btCollisionWorld::ContactResultCallback {
    bool found = false;
    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                             const btCollisionObjectWrapper*, int, int) override {
        found |= point.getDistance() <= 0;
        return 0;
    }
};

// Bullet would keep room for thousands, which takes longer to prepare than a small scene to load.
btDefaultCollisionConstructionInfo roomForMeetings() {
    constexpr int kUsual = 256;
    btDefaultCollisionConstructionInfo info;
    info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = kUsual;
    return info;
}

// Bodies that are pressed together are driven apart no faster than they may go.
class World : public btDiscreteDynamicsWorld {
public:
    using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;

    // What sleeps against that body must feel that it moves, or goes. What stands still feels nothing: awake,
    // it would only have all looked at that sleeps on it.
    void wakeAround(const btRigidBody& bullet) {
        wakeWhere(bullet, [](const btPersistentManifold&) { return true; });
    }
    // The same around a body that has left its place, for what has touched it lately. In a heap contacts come
    // and go though nothing moves: by them all would keep one another awake.
    void wakeTouching(const btRigidBody& bullet) {
        wakeWhere(bullet, [this](const btPersistentManifold& manifold) {
            return manifold.m_companionIdA > 0 && step - manifold.m_companionIdA < kStepsToRest;
        });
    }
    void removeRigidBody(btRigidBody* bullet) override {
        wakeAround(*bullet);
        btDiscreteDynamicsWorld::removeRigidBody(bullet);
    }

private:
    int step = 0;

    void wakeWhere(const btRigidBody& bullet, auto&& counts) {
        for (int i = 0; i < getDispatcher()->getNumManifolds(); ++i) {
            const btPersistentManifold& manifold = *getDispatcher()->getManifoldByIndexInternal(i);
            if (manifold.getBody0() != &bullet && manifold.getBody1() != &bullet) continue;
            if (!counts(manifold)) continue;
            for (const btCollisionObject* other : {manifold.getBody0(), manifold.getBody1()}) {
                if (other != &bullet && solidOf(*other).moves()) solidOf(*other).wake();
            }
        }
    }

    // Together sleeps what touches. Bullet goes by the boxes around bodies, and one that moves beside a heap
    // would keep all of that awake.
    void calculateSimulationIslands() override {
        btSimulationIslandManager& islands = *getSimulationIslandManager();
        const btCollisionObjectArray& all = getCollisionObjectArray();
        int bodies = 0;
        ++step;
        for (int i = 0; i < all.size(); ++i) {
            all[i]->setCompanionId(-1);
            if (all[i]->isStaticOrKinematicObject()) continue;
            all[i]->setIslandTag(bodies++);
        }
        islands.initUnionFind(bodies);
        for (int i = 0; i < getDispatcher()->getNumManifolds(); ++i) {
            btPersistentManifold& manifold = *getDispatcher()->getManifoldByIndexInternal(i);
            const btCollisionObject& one = *manifold.getBody0();
            const btCollisionObject& other = *manifold.getBody1();
            if (manifold.getNumContacts() == 0 || !one.mergesSimulationIslands() ||
                !other.mergesSimulationIslands())
                continue;
            islands.getUnionFind().unite(one.getIslandTag(), other.getIslandTag());
            manifold.m_companionIdA = step;  // Bullet leaves it to its users
        }
        islands.storeIslandActivationState(this);
    }
    void integrateTransforms(btScalar time) override {
        for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
            btRigidBody& bullet = *m_nonStaticRigidBodies[i];
            const RigidBody* body = solidOf(bullet).body;
            const float speed = bullet.getLinearVelocity().length();
            if (body && !bullet.isStaticOrKinematicObject() && speed > body->topSpeed)
                bullet.setLinearVelocity(bullet.getLinearVelocity() * (body->topSpeed / speed));
        }
        btDiscreteDynamicsWorld::integrateTransforms(time);
    }
};

}  // namespace

struct Physics::Inside {
    btDefaultCollisionConfiguration configuration{roomForMeetings()};
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    World world{&dispatcher, &broadphase, &solver, &configuration};

    std::vector<Collider*> colliders;
    Collider* lastHit = nullptr;  // the next ray often meets it, too
    std::vector<RigidBody*> bodies;
    // What the solids were built from; another answer means building them anew.
    std::vector<char> wasSolid;
    unsigned changesSeen = ~0u;
    std::vector<std::unique_ptr<Solid>> solids;

    std::vector<Meeting> meetings;
    std::vector<Intrusion> intrusions;
    // Where each collider was when intrusions were last looked for; null for one that met nothing. What is
    // still there meets whom it met.
    struct Place {
        const Collider* collider = nullptr;
        unsigned moves = 0;  // of its object until then
        Vec3 position{0};
        Quat rotation = kNoRotation;
    };
    // Whether it is still there; if not, from where on it is to be looked at.
    static bool hasStayed(const Collider& collider, Place& seen);
    std::vector<Place> placesSeen;

    ~Inside() {
        for (auto& solid : solids)
            world.removeRigidBody(solid->bullet.get());
    }

    bool isStale();
    void rebuild();
    void put(Solid& solid);
    void takeAlong(Solid& solid);
    void bringIn(Solid& solid);
    void readBack(Solid& solid);
    void letRest(Solid& solid);
    std::vector<Meeting> findMeetings() const;
    std::vector<Intrusion> findIntrusions();
    void report(std::vector<Meeting> now);
    void report(std::vector<Intrusion> now);
};

Physics::Physics() : inside(std::make_unique<Inside>()) {
    inside->world.setGravity(kGravity);
    inside->dispatcher.setNearCallback(collide);
    inside->world.setForceUpdateAllAabbs(false);  // `bringIn` tells what stands still and is moved
    gDeactivationTime = kSlowToRest;
}

Physics::~Physics() = default;

void Physics::add(Collider* collider) {
    inside->colliders.push_back(collider);
}

void Physics::add(RigidBody* body) {
    inside->bodies.push_back(body);
}

void Physics::remove(Collider* collider) {
    std::erase(inside->colliders, collider);
    if (inside->lastHit == collider) inside->lastHit = nullptr;
    std::erase_if(inside->intrusions,
                  [&](const Intrusion& i) { return i.trigger == collider || i.guest == collider; });
    std::erase_if(inside->solids, [&](const auto& solid) {
        if (std::find(solid->colliders.begin(), solid->colliders.end(), collider) == solid->colliders.end())
            return false;
        inside->world.removeRigidBody(
            solid->bullet.get());  // the next step makes it again without this collider
        return true;
    });
    inside->changesSeen = ~0u;
}

void Physics::remove(RigidBody* body) {
    std::erase(inside->bodies, body);
    std::erase_if(inside->solids, [&](const auto& solid) {
        if (solid->body != body) return false;
        inside->world.removeRigidBody(solid->bullet.get());
        return true;
    });
}

void Physics::forget(const Object& object) {
    std::erase_if(inside->meetings, [&](const Meeting& m) { return m.one == &object || m.other == &object; });
}

static bool isOn(const Collider& collider, unsigned layers) {
    return (layers & layerMask(collider.object->layer())) && collider.enabled && collider.shape() &&
           collider.object->isActive();
}

std::vector<RayHit> Physics::castAll(const Ray& ray, float length, unsigned layers) const {
    std::vector<RayHit> hits;
    for (Collider* collider : inside->colliders) {
        const auto distance = isOn(*collider, layers) ? collider->meets(ray, length) : std::nullopt;
        if (distance) hits.push_back({collider, ray.at(*distance), *distance});
    }
    std::stable_sort(hits.begin(), hits.end(),
                     [](const auto& a, const auto& b) { return a.distance < b.distance; });
    return hits;
}

// Of those that lie level the first one counts, whatever rays have met before.
RayHit Physics::cast(const Ray& ray, float length, unsigned layers) const {
    constexpr float kLevel = 1e-4f;  // a box around a thing may begin a bit beyond it
    constexpr float kNone = std::numeric_limits<float>::max();
    const auto distanceTo = [&](const Collider& collider, float nearest) {
        return isOn(collider, layers) ? collider.meets(ray, length, nearest + kLevel) : std::nullopt;
    };
    const Collider* before = inside->lastHit;
    const std::optional<float> toThat = before ? distanceTo(*before, kNone) : std::nullopt;
    RayHit nearest{nullptr, Vec3(0), kNone};
    for (Collider* collider : inside->colliders) {
        const std::optional<float> distance =
            collider == before ? toThat
                               : distanceTo(*collider, std::min(nearest.distance, toThat.value_or(kNone)));
        if (distance && *distance < nearest.distance) nearest = {collider, ray.at(*distance), *distance};
    }
    if (nearest.collider) inside->lastHit = nearest.collider;
    return nearest.collider ? nearest : RayHit();
}

bool Physics::Inside::isStale() {
    const unsigned changes = colliders.empty() ? 0 : colliders.front()->object->scene().changes();
    bool stale = changes != changesSeen || wasSolid.size() != colliders.size();
    changesSeen = changes;
    wasSolid.resize(colliders.size());
    for (size_t i = 0; i < colliders.size(); ++i) {
        const char solid = isSolid(*colliders[i]);
        stale |= solid != wasSolid[i];
        wasSolid[i] = solid;
    }
    return stale;
}

// Sort the colliders by the bodies that carry them. What has kept its colliders keeps its place in Bullet's
// world.
void Physics::Inside::rebuild() {
    std::vector<std::unique_ptr<Solid>> old = std::move(solids);
    solids.clear();
    std::map<const RigidBody*, std::vector<Collider*>> carried;
    std::vector<Collider*> loose;
    for (size_t i = 0; i < colliders.size(); ++i) {
        if (!wasSolid[i]) continue;
        if (const RigidBody* body = bodyAbove(*colliders[i])) {
            carried[body].push_back(colliders[i]);
        } else {
            loose.push_back(colliders[i]);
        }
    }
    const auto keepOrMake = [&](RigidBody* body, std::vector<Collider*> owned) {
        for (auto& before : old) {
            if (!before || before->body != body || before->colliders != owned) continue;
            solids.push_back(std::move(before));
            return;
        }
        auto solid = std::make_unique<Solid>();
        solid->body = body;
        solid->colliders = std::move(owned);
        put(*solid);
        solids.push_back(std::move(solid));
    };
    for (RigidBody* body : bodies) {
        if (!body->object->isActive() || carried[body].empty()) continue;
        keepOrMake(body, std::move(carried[body]));
    }
    for (Collider* collider : loose)
        keepOrMake(nullptr, {collider});
    for (auto& gone : old) {
        if (gone) world.removeRigidBody(gone->bullet.get());
    }
}

// Give a solid its shape and its place in Bullet's world.
void Physics::Inside::put(Solid& solid) {
    if (solid.bullet) world.removeRigidBody(solid.bullet.get());
    const Object& object = *solid.object();
    const btTransform toObject = toBullet(object.position(), object.rotation()).inverse();
    solid.compound = std::make_unique<btCompoundShape>();
    solid.isShifting = false;
    solid.centre = solid.body ? solid.middle() : Vec3(0);
    if (solid.body) solid.body->centre = solid.centre;
    const btTransform toCentre = btTransform(btQuaternion::getIdentity(), toBullet(-solid.centre)) * toObject;
    for (Collider* collider : solid.colliders) {
        solid.compound->addChildShape(toCentre * collider->place(), collider->shape());
    }
    const bool moves = solid.moves();
    btVector3 inertia(0, 0, 0);
    const float mass = moves ? solid.body->mass : 0;
    if (moves) solid.compound->calculateLocalInertia(mass, inertia);
    btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, solid.compound.get(), inertia);
    info.m_friction = kFriction;
    info.m_restitution = kBounce;
    info.m_rollingFriction = 0.002f;
    info.m_startWorldTransform =
        toBullet(object.position() + object.rotation() * solid.centre, object.rotation());
    solid.bullet = std::make_unique<btRigidBody>(info);
    solid.bullet->setUserPointer(&solid);
    if (solid.body && !moves) {
        solid.bullet->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
        solid.bullet->setActivationState(DISABLE_DEACTIVATION);
    }
    solid.bullet->setSleepingThresholds(0.05f, 0.1f);
    solid.see();
    solid.wasKinematic = !moves;
    world.addRigidBody(solid.bullet.get(), moves ? kMoving : kStanding,
                       moves ? kMoving | kStanding : kMoving);
}

// What rides on a loose part may move on it, such as a pin that works itself home.
void Physics::Inside::takeAlong(Solid& solid) {
    constexpr float kLeastMove = 1e-3f;
    constexpr float kLeastTurn = 0.01f;
    const Object& object = *solid.object();
    const btTransform toCentre = btTransform(btQuaternion::getIdentity(), toBullet(-solid.centre)) *
                                 toBullet(object.position(), object.rotation()).inverse();
    bool hasMoved = false;
    for (int i = 0; i < solid.compound->getNumChildShapes(); ++i) {
        const btTransform place = toCentre * solid.colliders[static_cast<size_t>(i)]->place();
        const btTransform& before = solid.compound->getChildTransform(i);
        if (place.getOrigin().distance(before.getOrigin()) < kLeastMove &&
            place.getRotation().angleShortestPath(before.getRotation()) < kLeastTurn)
            continue;
        solid.compound->updateChildTransform(i, place, false);
        hasMoved = true;
    }
    if (!hasMoved) {
        solid.movesOfStill = solid.movesOfAll();
        return;
    }
    solid.isShifting = true;
    solid.compound->recalculateLocalAabb();
    solid.wake();
    world.wakeTouching(*solid.bullet);
}

// Before a step: take over where the scene has put things, and what pushes them.
void Physics::Inside::bringIn(Solid& solid) {
    constexpr float kLeastShift = 0.01f;
    if (solid.wasKinematic == solid.moves()) put(solid);
    const bool isStill = solid.moves() && solid.movesOfStill == solid.movesOfAll();
    if (solid.isShifting && !isStill && glm::distance(solid.middle(), solid.centre) > kLeastShift) put(solid);
    btRigidBody& bullet = *solid.bullet;
    const Object& object = *solid.object();
    // A part that its rules move to and fro within one step has not moved.
    if (solid.hasBeenMoved()) {
        const btTransform place =
            toBullet(object.position() + object.rotation() * solid.centre, object.rotation());
        bullet.setWorldTransform(place);
        if (!bullet.isKinematicObject()) bullet.setInterpolationWorldTransform(place);
        if (solid.moves()) {
            solid.wake();
        } else {
            world.updateSingleAabb(&bullet);
            world.wakeAround(bullet);
        }
    }
    if (!solid.body) {
        // Bullet would never let what stands still sleep again.
        if (solid.restedSteps <= kStepsToRest) ++solid.restedSteps;
        if (solid.restedSteps > kStepsToRest && bullet.getActivationState() != ISLAND_SLEEPING)
            bullet.forceActivationState(ISLAND_SLEEPING);
        return;
    }
    RigidBody& body = *solid.body;
    if (solid.moves()) {
        if (!isStill) takeAlong(solid);
        body.spin *= std::max(0.0f, 1 - body.angularDrag * kFrameTime);
        const bool isPushed = body.force != Vec3(0) || body.torque != Vec3(0);
        if (isPushed || body.speed != fromBullet(bullet.getLinearVelocity())) solid.wake();
        bullet.setLinearVelocity(toBullet(body.speed));
        bullet.setAngularVelocity(toBullet(body.spin));
        bullet.applyCentralForce(toBullet(body.force));
        bullet.applyTorque(toBullet(body.torque));
    }
    if (std::exchange(body.isSettled, false) && solid.moves()) {
        body.speed = body.spin = Vec3(0);
        bullet.setLinearVelocity(btVector3(0, 0, 0));
        bullet.setAngularVelocity(btVector3(0, 0, 0));
        bullet.forceActivationState(ISLAND_SLEEPING);
    }
    if (!std::exchange(solid.leaving, body.leaving)) solid.clearFor = 0;
    body.force = body.torque = Vec3(0);
    solid.speedBefore = body.speed;
}

// After a step: objects go where their bodies went.
void Physics::Inside::readBack(Solid& solid) {
    if (!solid.moves()) return;
    if (++solid.clearFor > kStepsToLeave) solid.body->leaving = nullptr;
    solid.body->speed = fromBullet(solid.bullet->getLinearVelocity());
    solid.body->spin = fromBullet(solid.bullet->getAngularVelocity());
    if (!solid.bullet->isActive()) return;
    Object& object = *solid.object();
    const btTransform& place = solid.bullet->getWorldTransform();
    letRest(solid);
    const Quat turn = fromBullet(place.getRotation());
    object.setRotation(turn);
    object.setPosition(fromBullet(place.getOrigin()) - turn * solid.centre);
    solid.see();
}

// Small parts tremble where they lie, and each keeps all awake that lies near it. Bullet looks at their
// speed; what counts is that they stay.
void Physics::Inside::letRest(Solid& solid) {
    constexpr float kLeastMove = 0.01f;
    constexpr float kLeastTurn = 0.07f;  // small boxes rock as far, again and again
    constexpr float kSlow = 0.2f;        // units a second
    const btTransform& place = solid.bullet->getWorldTransform();
    solid.slowSteps = speedOf(*solid.bullet) < kSlow ? solid.slowSteps + 1 : 0;
    if (place.getOrigin().distance(solid.resting.getOrigin()) > kLeastMove ||
        place.getRotation().angleShortestPath(solid.resting.getRotation()) > kLeastTurn) {
        solid.resting = place;
        solid.restedSteps = 0;
        // What creeps has to do only with what touches it, and that is awake as long as it is.
        if (solid.slowSteps == 0) world.wakeTouching(*solid.bullet);
    } else {
        ++solid.restedSteps;
    }
    if (solid.restedSteps > kStepsToRest || solid.slowSteps > kStepsToCalm) {
        solid.bullet->setActivationState(WANTS_DEACTIVATION);
        solid.bullet->setDeactivationTime(gDeactivationTime);
    }
}

std::vector<Meeting> Physics::Inside::findMeetings() const {
    std::vector<Meeting> found;
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold* manifold =
            const_cast<btCollisionDispatcher&>(dispatcher).getManifoldByIndexInternal(i);
        if (manifold->getNumContacts() == 0) continue;
        const Solid& one = solidOf(*manifold->getBody0());
        const Solid& other = solidOf(*manifold->getBody1());
        if (!manifold->getBody0()->isActive() && !manifold->getBody1()->isActive()) continue;
        found.push_back({one.object(), other.object(), other.speedBefore - one.speedBefore});
    }
    return found;
}

void Physics::Inside::report(std::vector<Meeting> now) {
    const std::vector<Meeting> before = std::exchange(meetings, now);
    const auto holds = [](const std::vector<Meeting>& list, const Meeting& meeting) {
        return std::any_of(list.begin(), list.end(), [&](const Meeting& m) { return m.isSamePair(meeting); });
    };
    const auto tellBoth = [](const Meeting& m, void (Component::*call)(const Contact&)) {
        tell(m.one, call, {m.other, m.relativeVelocity});
        tell(m.other, call, {m.one, -m.relativeVelocity});
    };
    for (const Meeting& meeting : now) {
        // The first step of a contact counts as one in which it lasts, too.
        if (!holds(before, meeting)) tellBoth(meeting, &Component::onContactEnter);
        tellBoth(meeting, &Component::onContactStay);
    }
    for (const Meeting& meeting : before) {
        if (!holds(now, meeting)) tellBoth(meeting, &Component::onContactExit);
    }
}

bool Physics::Inside::hasStayed(const Collider& collider, Place& seen) {
    const Object& object = *collider.object;
    const bool counts = collider.enabled && collider.shape() && object.isActive() &&
                        (collider.isTrigger || Layer::isSolid(object.layer()));
    const Collider* met = counts ? &collider : nullptr;
    if (seen.collider == met && seen.moves == object.moves()) return true;
    const Place before = std::exchange(seen, {met, object.moves(), object.position(), object.rotation()});
    return before.collider == met && before.position == seen.position && before.rotation == seen.rotation;
}

std::vector<Intrusion> Physics::Inside::findIntrusions() {
    std::vector<char> isThere(colliders.size());
    placesSeen.resize(colliders.size());
    bool areAllThere = true;
    for (size_t i = 0; i < colliders.size(); ++i)
        areAllThere &= isThere[i] = hasStayed(*colliders[i], placesSeen[i]);
    if (areAllThere) return intrusions;
    std::vector<Intrusion> found;
    for (size_t i = 0; i < colliders.size(); ++i) {
        Collider* trigger = colliders[i];
        if (!trigger->isTrigger || !placesSeen[i].collider) continue;
        btCollisionObject space;
        space.setCollisionShape(trigger->shape());
        space.setWorldTransform(trigger->place());
        const Box box = trigger->bounds();
        for (size_t j = 0; j < colliders.size(); ++j) {
            Collider* guest = colliders[j];
            if (!placesSeen[j].collider || !Layer::isSolid(guest->object->layer())) continue;
            if (guest->object == trigger->object) continue;
            const Intrusion intrusion{trigger, guest};
            if (isThere[i] && isThere[j]) {
                if (std::ranges::find(intrusions, intrusion) != intrusions.end()) found.push_back(intrusion);
                continue;
            }
            const Box other = guest->bounds();
            if (glm::any(glm::greaterThan(box.min, other.max)) || glm::any(glm::lessThan(box.max, other.min)))
                continue;
            btCollisionObject visitor;
            visitor.setCollisionShape(guest->shape());
            visitor.setWorldTransform(guest->place());
            Touching touching;
            world.contactPairTest(&space, &visitor, touching);
            if (touching.found) found.push_back(intrusion);
        }
    }
    return found;
}

void Physics::Inside::report(std::vector<Intrusion> now) {
    const std::vector<Intrusion> before = std::exchange(intrusions, now);
    const auto tellMissing = [this](const std::vector<Intrusion>& list, const std::vector<Intrusion>& from,
                                    void (Component::*call)(Collider&)) {
        for (const Intrusion& i : from) {
            if (std::find(list.begin(), list.end(), i) != list.end()) continue;
            for (const auto& component : i.trigger->object->components())
                (component.get()->*call)(*i.guest);
        }
    };
    tellMissing(before, now, &Component::onTriggerEnter);
    tellMissing(now, before, &Component::onTriggerExit);
}

void Physics::step() {
    if (inside->isStale()) inside->rebuild();
    for (auto& solid : inside->solids)
        inside->bringIn(*solid);
    inside->world.stepSimulation(kFrameTime, 0);
    for (auto& solid : inside->solids)
        inside->readBack(*solid);
    inside->report(inside->findMeetings());
    inside->report(inside->findIntrusions());
}

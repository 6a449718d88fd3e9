// What a finger takes hold of where it comes down: parts are seen or felt there, and one of them is meant. It
// may yet take another one by the way on which it goes on: `MultiTouchController::drag` sees to that.
#pragma once

#include <optional>
#include <vector>

#include "engine/scene/sight.h"

class Camera;
class DetailController;
class Exercise;
class Scene;

class Grasp {
public:
    explicit Grasp(Scene& itsScene);

    // How broad a finger is, as a fraction of the picture's height.
    static constexpr float kFingertip = 0.03f;

    // Where a finger comes down, and what it takes.
    struct Hold {
        DetailController* on = nullptr;  // the part that is there
        // What the finger takes by that, filled in once it is chosen: the same part. Where only a catch, or a
        // handle, lets that go it is the frame: the way on which the finger goes on tells whether it means
        // the catch. See `frees`.
        DetailController* part = nullptr;
        DetailController* by = nullptr;  // that catch, or handle
        Vec3 point{0};
        float away = 0;  // of that from the finger's middle, in pixels
        Vec3 ahead{0};   // it is a point of the part's ghost, which has gone on so far there
        const DetailController* seen = nullptr;  // what is drawn there, whether it can be taken or not
        bool isSeenThrough = false;              // ... and what lies in it shows

        // That part is there, and taken.
        static Hold of(DetailController* one, Vec3 where) { return {.on = one, .part = one, .point = where}; }
    };
    // What a finger takes whose middle comes down there, of all that is seen or felt within its reach: the
    // part nearest to the middle. A small one counts as a little nearer, and the frame, which can't be moved,
    // as farther than all others.
    // In a tutorial what it wants moved next counts as half a fingertip nearer. What the ghosts lead is felt
    // through all that lies over it, and so are they; where there is nothing it is taken from a whole
    // fingertip away.
    // Without one a trigger counts as nearer that is ready to be pulled. Who presses on one that can't be
    // pulled now gets the frame, not what carries it. In free firing what is stowed comes out where its hatch
    // is pressed.
    Hold takenAt(Vec2 screenPoint, float reach = kFingertip / 2) const;

    // The nearest place around that one, no farther than so many fingertips, where a part is seen that can be
    // moved.
    std::optional<Vec2> partBeside(Vec2 screenPoint, float fingertips) const;

    // Whether a finger that has pressed on the body of a held part, and goes on that way, means its catch: it
    // draws the part off, or to another of its places, or ghosts ask for it.
    bool frees(const Hold& hold, Vec3 drag) const;

    // The part that is drawn there, whether it can be taken or not; null beside all.
    DetailController* seenAt(Vec2 screenPoint) const;
    // What else a finger may mean that has taken hold there: on what that part rides, and what lies under it.
    std::vector<DetailController*> under(const Hold& hold) const;

private:
    // A finger comes down there, and feels what is so near as a fraction of the picture's height.
    struct Press {
        Vec2 place;
        float reach;
        Hold middle;  // what is drawn right there
    };
    // The place of each part that is nearest to that, and of those that lie under what is seen there.
    struct Found {
        std::vector<Hold> near, hidden;
        static void add(std::vector<Hold>& all, Hold hold, float away);
    };
    bool isPullInVain(const Hold& hold) const;
    std::vector<Hold> thingsAt(const Press& press) const;
    // What is drawn there, and what is felt behind or before that.
    void addAlong(const Ray& ray, const Hold& drawn, float away, bool isRightThere, Found& found) const;
    bool isOutOfTheQuestion(const Hold& hold, const Press& press, const std::vector<Hold>& there) const;
    // None when nothing is there.
    Hold nearestOf(std::vector<Hold> there, const Press& press) const;
    // In a tutorial who hits a small thing that lies about means it.
    bool hits(const Press& press, const DetailController& part) const;
    // A safety is taken though a ghost goes over it, or a selector: it may be what holds the part that they
    // lead.
    bool keepsItsPlace(const Press& press) const;
    // The part on which a finger is on that thing: it, or what carries it. Or one that only its catch lets
    // go.
    Hold takenOn(const Object& thing) const;
    // The catch, or the handle, for which the body of that part may stand; null when there is none.
    DetailController* catchOf(const DetailController& body) const;
    // Whether it is drawn anywhere in the picture.
    bool isSeen(const DetailController& part) const;
    Hold drawnAlong(const Ray& ray) const;
    Hold feltAlong(const Ray& ray) const;
    // In free firing: what is stowed in the part that is seen there, where a finger presses the hatch by
    // which it comes out.
    Hold stowedBehind(const Hold& hold) const;
    // Of which the least is taken: how far away it counts as, in pixels.
    float costOf(const Hold& hold) const;
    // A tutorial wants it moved next, or the part that it holds.
    bool isWanted(const DetailController& part) const;
    bool isWanted(const Hold& hold) const { return isWanted(hold.by ? *hold.by : *hold.on); }
    // That part itself, or the one that a tutorial wants on which it rides.
    Hold meantBy(const Hold& hold) const;
    // What shines through all that lies over it: a part that the ghosts lead now, or its ghost.
    struct Shining {
        Hold taken;          // there
        const Object* look;  // what is seen
        const Object* of;    // ... and for which object it stands
        Hold holdAt(Vec3 point) const;
    };
    std::vector<Shining> shining() const;

    Scene& scene;
    const Exercise* game;
    const Camera* eye;
    const Sight& sight;
};

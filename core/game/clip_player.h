// Animates the tutorial's ghosts along the legs of the parts they stand for.
#pragma once

#include <map>
#include <utility>
#include <vector>

#include "core/game/clip.h"
#include "core/parts/legs.h"
#include "engine/render/material.h"
#include "engine/scene/component.h"

// A see-through copy of a part.
class Ghost : public Component {
public:
    Object* of = nullptr;
    // What is only there to be seen on the part, and its copies.
    std::vector<std::pair<const Object*, Object*>> trimmings;

    // Ride on the ghost of whatever carries the part, if that has one among these, else on what carries it.
    void joinOthers(const std::vector<Ghost*>& ghosts);
    // Take the place that a part would have there.
    void put(const Legs::Spot& spot);
    // Look as the part does now: springs are pressed, cartridges used up.
    void followLook();
    // The part still belongs to what it belonged to when the ghosts were joined.
    bool isStillCarried() const;
    // Lie over the part as it is now.
    void returnToPart();

private:
    void place(Vec3 position, Quat turn);

    const Object* carrier = nullptr;  // of the part, as it is now
};

class ClipPlayer {
public:
    // Play the clip over and over, from where the parts are in the next frame. Seen are the ghosts of the
    // parts that are still to be moved, of all that rides on them now, and of what the clip names besides.
    void play(const TutorClip& clip, Material* ghostLook);
    void step();

private:
    // One move of one ghost along one leg, and the leg to which its moves lead in the end.
    struct Stretch {
        Ghost* ghost;
        const Leg* leg;
        Legs::Spot from, to;
        float seconds;
    };
    void begin();
    void plan();
    void add(Ghost& ghost, const ClipMove& move);
    void rewind();
    // The user has brought the part there already.
    bool isDone(const DetailController& part) const;

    void show(Object& part);
    void showGhosts();
    void hideGhosts();

    TutorClip playing;
    Material* look = nullptr;
    bool isNew = false;
    std::map<const DetailController*, int> firstLegs;  // where the parts were when the clip began
    std::map<const Object*, Ghost*>
        ghosts;  // by the object for which they stand; made when they are first seen
    std::vector<Ghost*> shown;
    std::vector<Stretch> stretches;
    size_t running = 0;
    float elapsed = 0;
};

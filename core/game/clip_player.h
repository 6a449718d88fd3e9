// Animates the tutorial's ghosts along the legs of the parts they stand for.
#pragma once

#include "core/game/clip.h"
#include "core/parts/legs.h"
#include "engine/render/material.h"
#include "engine/scene/component.h"

// A see-through copy of a part.
class Ghost : public Component {
public:
    FIELD(Object*, of);
    FIELD(Material*, look);

    void created() override;
    // Ride on the ghost of whatever the part rides on, if there is one.
    void joinOthers(const std::vector<Object*>& ghosts);
    // Take the place that a part would have there.
    void put(const Legs::Spot& spot);
    // Lie over the part as it is now.
    void returnToPart();

private:
    void place(Vec3 position, Quat turn);

    Object* carrier = nullptr;  // of the part, when it is on the weapon
};

class ClipPlayer {
public:
    // Play the clip over and over, from where the parts are now.
    void play(const TutorClip& clip, const std::vector<Object*>& ghosts);
    void stop() { playing = {}; }
    void step();

private:
    // One move of one ghost along one leg, and the leg to which its moves lead in the end.
    struct Stretch {
        Ghost* ghost;
        const Leg* leg;
        Legs::Spot from, to;
        float seconds;
    };
    void plan();
    void add(Ghost& ghost, const ClipMove& move);
    void rewind();

    TutorClip playing;
    std::vector<Ghost*> shown;
    std::vector<Stretch> stretches;
    size_t running = 0;
    float elapsed = 0;
};

// A short-lived cloud of sparks: muzzle flames and smoke. Its children play and stop with it.
#pragma once

#include "engine/render/renderer.h"
#include "engine/scene/component.h"

class ParticleSystem : public Component {
public:
    FIELD(int, count, 12, kFrom0);        // sparks thrown out by one play; 0 for mere light
    FIELD(float, life, 0.08f, kAbove0);   // seconds
    FIELD(float, speed, 2, kAbove0);      // along the object's forward axis, units per second
    FIELD(float, spread, 0.35f, kFrom0);  // sideways speed, as a share of the speed
    FIELD(float, size, 0.1f, kAbove0);
    FIELD(float, growth, 3, kAbove0);  // times its size at the end of its life
    FIELD(Vec4, colour, Vec4(1));
    FIELD(Vec4, endColour, Vec4(0));
    FIELD(float, lightPower, 0, kFrom0);  // lights the scene at its beginning,
    FIELD(float, lightAhead, 0, kFrom0);  // from so far along the object's forward axis

    void play();
    // It counts as over; sparks in the air burn out.
    void stop();
    bool isPlaying() const { return playing; }

    void frameUpdate() override;
    const std::vector<Spark>& sparks() const { return shown; }
    // The light it sheds now: 0 when none.
    float light() const;
    Vec3 lightPlace() const { return object->position() + object->forward() * lightAhead; }

private:
    struct Flying {
        Vec3 position;
        Vec3 velocity;
    };
    std::vector<Flying> flying;
    std::vector<Spark> shown;
    float age = 1e9f;
    bool playing = false;
};

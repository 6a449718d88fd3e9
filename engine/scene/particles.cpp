/*
 * Throws out all sparks of a play at once and lets them fly, grow and change colour by one common
 * age. Each frame the list that sparks() hands out is built anew from those in flight, until the
 * age reaches the life.
 */
#include "engine/scene/particles.h"

#include "engine/scene/scene.h"

COMPONENT(ParticleSystem);

void ParticleSystem::play() {
    for (const Object* child : object->allChildren()) {
        if (auto* below = child->get<ParticleSystem>()) below->play();
    }
    age = 0;
    playing = true;
    flying.clear();
    Scene& scene = object->scene();
    for (int i = 0; i < count; ++i) {
        // Sideways speed is a share of this spark's own forward speed, so slow sparks stay within
        // the same cone as fast ones.
        const float along = speed * scene.randomBetween(0.3f, 1);
        const float right = along * scene.randomBetween(-spread, spread);
        const float up = along * scene.randomBetween(-spread, spread);
        flying.push_back(
            {object->position(), object->forward() * along + object->right() * right + object->up() * up});
    }
}

void ParticleSystem::stop() {
    for (const Object* child : object->allChildren()) {
        if (auto* below = child->get<ParticleSystem>()) below->stop();
    }
    // The age is left alone, so sparks and light go on to their natural end.
    playing = false;
}

void ParticleSystem::frameUpdate() {
    shown.clear();
    if (age >= life) {
        playing = false;
        return;
    }
    const float done = age / life;
    for (Flying& spark : flying) {
        spark.position += spark.velocity * kFrameTime;
        // With a growth of 3, a spark halfway through its life has 1 + 2 * 0.5 = 2 times its size.
        shown.push_back(
            {spark.position, size * (1 + (growth - 1) * done), glm::mix(colour, endColour, done)});
    }
    age += kFrameTime;
}

float ParticleSystem::light() const {
    return age < life ? lightPower * (1 - age / life) : 0;
}

// A spring that is drawn from its own place to another one, whatever moves the two.
#pragma once

#include "engine/scene/model_view.h"

// It is drawn from its place on along its forward axis: the scene says which way it is `facing`.
class Coil : public Component {
public:
    FIELD(Object*, end);
    FIELD(Object*, start, nullptr);  // takes its place along, where something presses that end as well
    // How far aside its middle lies in a curved magazine, to the right as one looks along it: as a part of
    // its length, when it is as long as drawn. The longer it gets, the more it bends.
    FIELD(float, bend, 0);

    // Draw a copy of it from where that is to there.
    void stretch(Object& copy, Vec3 to) const;

    void created() override;
    void check(const Complaint& report) override;
    void sceneStart() override;
    void lateUpdate() override;

private:
    const Model* drawn = nullptr;
    float drawnLength = 0;
    Quat facing{1, 0, 0, 0};  // on what carries it
};

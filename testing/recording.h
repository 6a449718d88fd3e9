// What a scene lets hear, recorded without a sound device.
#pragma once

#include <vector>

class Scene;

// Records while it lives, only one at a time.
class Recording {
public:
    explicit Recording(const Scene& scene);
    ~Recording();
    Recording(const Recording&) = delete;
    Recording& operator=(const Recording&) = delete;

    // The highest sample of the sum; above 1 a sound device has to turn everything down.
    float peak() const;

private:
    std::vector<float> track;
};

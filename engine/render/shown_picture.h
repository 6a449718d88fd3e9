// What the picture shows now, and so what the next frame changes in it.
#pragma once

#include <map>
#include <set>
#include <vector>

#include "engine/render/renderer.h"

class ShownPicture {
public:
    struct Change {
        bool isOtherView = false;      // the eye moved
        bool isEverywhere = false;     // ... or the light, or the sky
        std::vector<Drawable> things;  // that look different, as they were and as they are
        std::vector<Spark> sparks;     // the same of these
        bool hasOtherSheets = false;

        bool isNone() const { return !isEverywhere && things.empty() && sparks.empty(); }
    };

    // From now on the picture shows that frame. What moves by less than anybody sees stays where it is shown,
    // so that it can't creep away either.
    Change turnTo(const Frame& next);
    // The frame as it is shown. Its lists are valid until the next call.
    const Frame& frame() const { return shown; }
    void forget() { isKnown = false; }

private:
    std::set<const Material*> takeOtherLooks(const Frame& next);

    Frame shown;  // its lists are kept here
    std::vector<Drawable> drawables;
    std::vector<Spark> sparks;
    std::vector<Sheet> sheets;
    std::map<const Material*, Material> looks;  // settings change materials while they are in use
    bool isKnown = false;
};

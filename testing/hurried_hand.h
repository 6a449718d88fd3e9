// Somebody in a hurry who plays the tutorial with the mouse and knows only what is seen: presses where the
// part is that the ghosts lead first, follows its ghost over the screen, trembles, and lets go near the end
// of that way.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/game/game_controller.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"
#include "testing/ghost_track.h"

class Camera;

class HurriedHand {
public:
    struct Manner {
        int pictures;  // a second
        float beyond;  // where it lets go: so far beyond the end of the way, or before it, as a share of that
        bool holdsStill = false;  // ... but what works itself out is only held until it moves no more
        bool looksOn = false;     // after each step it rests for a while, and nothing may move then
    };
    HurriedHand(Scene& scene, Manner manner);

    // Do what the ghosts show until a step is counted, and look on for a second. Empty when each thing that
    // they showed went at the first try; else what went wrong.
    std::string doStep();
    // Do the one thing that they show now, whether that ends a step or not. False when there is none.
    bool doNextThing();
    // The presses and ways of what it did last, a line each.
    const std::string& whatItDid() const { return story; }
    // Click on that part, for so many pictures. False where it can't be taken hold of from this side.
    bool click(const DetailController& part, int pictures = 3);

private:
    struct Grip {
        Vec2 screen;
        Vec3 place;  // the point of the part that is seen there
    };
    bool hasCounted(int stepBefore) const;
    std::string follow(const GhostTrack::Way& way, const Grip& grip);
    std::optional<Grip> findGrip(const GhostTrack::Way& way) const;
    const DetailController& heldBy(const DetailController& part) const;
    // The part of the screen that it takes up.
    Box seenRegion(const DetailController& part) const;
    std::vector<Grip> seenIn(const Box& region, const DetailController& part, bool isShownThrough) const;
    std::vector<Grip> seenClosely(const DetailController& part, bool isShownThrough) const;
    std::optional<Grip> seenAt(Vec2 screen, const DetailController& part, bool isShownThrough) const;
    // The way over the screen on which the ghost leads that point, without what goes back over it.
    std::vector<Vec2> wayOf(Vec3 place, const GhostTrack::Way& way) const;
    // Let time pass until the next picture, with the mouse there.
    void look(Vec2 mouse);
    void passPicture();
    void wait(float seconds);
    // What moves though nobody touches it: whoever reaches for a thing has to find it where he has seen it.
    std::string lookOn();
    void holdWhileOnItsWay(const GhostTrack::Way& way);
    void holdWhileItMoves(const DetailController& part);

    Scene& scene;
    GameController& game;
    const Camera& eye;
    const Sight& sight;
    Manner manner;
    Vec2 mouse{0};
    unsigned looks = 0;
    std::string story;
};

// A step that a hurried hand doesn't do at the first try.
struct Slip {
    std::string clip;
    std::string how;  // in which manners
    std::string why;
    std::string story;  // what the hand did
};

// Play both tutorials of the weapon in every manner. What goes wrong is mended, and the hand goes on with the
// next step.
std::vector<Slip> playHurriedly(const std::string& weapon);

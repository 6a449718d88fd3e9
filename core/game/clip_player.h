// Animates the tutorial's ghosts along the legs of the parts they stand for.
#pragma once

#include <map>
#include <vector>

#include "core/game/clip_progress.h"
#include "core/parts/ghost.h"
#include "core/parts/legs.h"
#include "engine/render/material.h"

class ClipPlayer {
public:
    // Play what is next in the clip over and over, from where the parts are in the next frame, until the user
    // has done that; then what comes after it. Seen are the ghosts of the parts that are moved, of all that
    // rides on them, and of what the clip names besides.
    void play(const TutorClip& clip, Material* ghostLook);
    void step();
    // The moves that are shown: what is to be done now.
    const std::vector<const ClipMove*>& next() const { return shownMoves; }
    // The moves that would be shown if nothing had to be done first,
    const std::vector<const ClipMove*>& nextInClip() const { return clipMoves; }
    // as those moves have to, for as long as they are set: one, or what is held for it as well.
    void leadFirst(TutorClip first);
    const std::vector<ClipMove>& ledFirst() const { return detour.moves; }
    const std::string& whyFirst() const { return detour.name; }
    // What is next has been shown; after a rest it begins again.
    bool isAtEnd() const { return running == stretches.size(); }
    // What the clip asks for and isn't done yet.
    std::vector<const ClipMove*> left() const { return progress.left(); }
    // How far a ghost goes on that leaves the weapon there.
    static Vec3 wayOff(const DetailController& part, Legs::Place from);

private:
    struct Pose {
        Vec3 place;
        Quat turn;
    };
    // One ghost goes along a leg, is carried there, leaves the weapon there, or is only pushed aside or
    // turned on.
    struct Stretch {
        enum Kind { along, into, away, pushed };
        Kind kind;
        Ghost* ghost;
        const Leg* leg;
        float from, to;
        Vec3 push{0};
        Vec3 turnedOn{0};
        bool isSprung = false;  // back from where a hand has drawn it and let go
        bool isWhole = false;   // from the start of its leg, though the part has come some of it
        float share = 1;        // of its way off, as far as that is seen

        bool leadsWhere(const Stretch& other) const;
        bool leadsBackOver(const Stretch& other) const;
        bool isCarried() const { return kind == into; }
    };
    std::vector<Stretch> planned(const std::vector<const ClipMove*>& moves);
    // The stretches of moves that belong together. What is to be held for another part is shown alone
    // first, where it can be seen.
    std::vector<Stretch> plannedTogether(const std::vector<const ClipMove*>& moves);
    // Whether any ghost goes farther than that. A move that nobody sees is none to wait for.
    bool isAnySeen(const std::vector<Stretch>& plan, float least) const;
    // A part that stands where that move would take it, and isn't home: it has to be pushed on. Nothing where
    // it need not.
    std::vector<Stretch> pushed(const ClipMove& move);
    // One move, with what belongs to it.
    std::vector<Stretch> plannedNext();
    // Of a short pull one would only see how it springs back: it is shown from where the part is at home, and
    // without that.
    void showWholePulls(std::vector<Stretch>& plan) const;
    void rewind();
    void beginStretch();
    // So far from the begin of that stretch, the running one, its ghost is before.
    Pose foundAside(const Stretch& next) const;

    // Where the ghost is seen now, and where when so many stretches have been shown.
    Pose poseOf(const Ghost& ghost) const;
    Pose poseAfter(const Ghost& ghost, size_t count) const;
    // How far the ghost of the part that carries that one leaves it behind.
    Vec3 leftBehind(const Ghost& ghost) const;
    // So much of the running stretch has been shown.
    float shareShown() const;
    // Where that stretch has its ghost when so much of it has been shown.
    Pose poseOn(const Stretch& stretch, float done) const;
    // So much of that way off can be shown before the ghost goes behind widgets, or out of the picture.
    float shareInTheOpen(const Stretch& away) const;
    // The push that takes a part on to a leg on which it looks the same, if it needs one.
    static Vec3 unseenPush(const Legs& legs, Legs::Place from, Legs::Place to);
    // A way that is short, or leads up or down, is shown so much longer.
    Vec3 lengthened(Ghost* ghost, Legs::Place from, Legs::Place to) const;
    // Where something is seen that stands so on an object: that may itself be shown elsewhere by its ghost.
    Pose shownOn(const Object* carrier, const Pose& real) const;

    // Springs reach from ghost to ghost, or to what stands still.
    void pressSprings() const;
    Ghost* ghostOf(Object& part);
    void show(Object& part);
    // The ghost that is seen of that part; null when there is none.
    const Ghost* shownFor(const Object* part) const;
    void hideGhosts();

    TutorClip playing;
    ClipProgress progress;
    std::vector<const ClipMove*> clipMoves;
    std::vector<const ClipMove*> shownMoves;
    TutorClip detour;
    Material* look = nullptr;
    bool isNew = false;
    // By the object for which they stand; made when they are first seen.
    std::map<const Object*, Ghost*> ghosts;
    std::vector<Ghost*> shown;
    std::vector<Stretch> stretches;
    size_t running = 0;
    float elapsed = 0;
    float seconds = 0;                 // for the running stretch
    Pose aside{Vec3(0), kNoRotation};  // so far from its begin it has found the ghost
};

// The lever action of the Winchester 1873: the lever, what goes with it, and the gate through which the tube
// is filled.
#pragma once

#include "core/mechanisms/feeding/tube_magazine.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/rail_part.h"

// It swings between closed and open, and is taken off fully open. Let go nearly closed it stands a little
// open, unless something closes it.
class win1873Lever : public DetailDetachable {
public:
    enum Phase { closed, leaving, open };  // closed or open, it is in its seat

    FIELD(Object*, AttachedBounds);
    FIELD(Vec3, restAngle);
    FIELD(const Clip*, soundOpen);
    FIELD(const Clip*, soundClose);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    // Something presses it home: a hand at the trigger, the catch.
    RULE(Question, closesWhen, toBeSaid);
    // A cartridge that is only half up stands in its way.
    RULE(Condition, jamsWhen, toBeSaid);
    // The catch holds it closed, or keeps it from closing.
    RULE(Condition, lockedWhen, toBeSaid);
    RULE(Condition, comesOffWhen, toBeSaid);

    // How far it is open, from 0 to 1; 0 while it is off.
    float getPercent() const;
    // A hand closes it against that cartridge.
    bool isJammed() const { return touchedDown && jamsWhen() && getPercent() < jammedAt + 0.005f; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    float openedTo = 0;  // since the cartridge is half up
    float jammedAt = 0;  // a little less
    const float lockedAt = 0.01f;
    const float keptOutAt = 0.05f;
};

// Is heard when the closing lever jams. While it does, the scene shows by what.
class win1873Jam : public DetailFixed {
public:
    enum State { none, stuck };

    FIELD(win1873Lever*, lever);
    FIELD(const Clip*, soundJam);

protected:
    void describe(Legs& legs) override;
};

// Holds the closed lever, or keeps an open one from closing.
class win1873LeverLock : public Selector {
public:
    enum State { free, engaged };

protected:
    void describe(Legs& legs) override {
        restAt(legs, {{free, "free", &toAngle}, {engaged, "engaged", &fromAngle}});
    }
};

// In its seat the action turns it, from `fromAngle` to another one.
class win1873Geared : public WorkingPin {
public:
    FIELD(Vec3, movedAngle);
    FIELD(Object*, front, nullptr);  // of a link: from its joint to the bolt

    RULE(std::function<float()>, moved, [] { return 0.0f; });

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    void turn() { object->setLocalEuler(glm::mix(fromAngle, movedAngle, moved())); }
};

// No game begins without it.
class win1873Pivot : public WorkingPin {
public:
    void onAllDetach() override { onAllAttach(); }
};

// The opening lever lifts it at the end of its swing, and lowers it when it is nearly closed.
class win1873Carrier : public DetailDetachable {
public:
    enum Phase { inside, leaving };

    FIELD(Object*, LiftBounds);      // from the tube up to the bolt
    FIELD(Object*, AttachedBounds);  // from there out of the receiver
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    float raised = 0;
    RULE(std::function<float()>, lever, [] { return 0.0f; });

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// The bolt pushes it open; a hand closes it.
class win1873DustCover : public DetailFixed {
public:
    win1873DustCover() { needs({"moveBoundsObj"}); }

    FIELD(Object*, pusher);
    FIELD(const Clip*, soundOpen);
    FIELD(const Clip*, soundClose);

    RULE(Question, isPushed, toBeSaid);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// A cartridge that is pushed in lands on the carrier, and pushes the one that lies there into the tube.
class win1873Gate : public TubePort {
public:
    FIELD(ShellLifter*, liftedShell);

    // With its side plate off the cartridges come out again.
    RULE(Question, opensFully, toBeSaid);

    void onGameStart() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    void land();
};

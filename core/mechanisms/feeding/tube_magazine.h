// A tube under the barrel that is filled round by round, and the lifter that takes each of them up to the
// bolt. Cartridges and shells pass here alike.
#pragma once

#include "core/mechanisms/feeding/cartridge_port.h"
#include "core/mechanisms/feeding/cartridge_set.h"
#include "core/mechanisms/feeding/cartridge_source.h"
#include "core/mechanisms/followers/followers.h"
#include "engine/base/curve.h"

// The shells in the tube, in one column, the first at its mouth.
class TubeMagazine : public CartridgeSet {
public:
    enum State { empty, loaded };

    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    int standing() const override { return ammo_size > 0 ? loaded : empty; }

    bool isEmpty() const { return ammo_size == 0; }

    bool isMovedByGame() const override { return true; }
    void onUpdate() override;
    // One joins the column, or leaves it.
    void put();
    void take();
    // In every pass of a shell on its way through the mouth: how far that presses the column, in shells.
    void pressFromMouth(float depth) { pressed = depth; }

protected:
    void describe(Legs& legs) override;

private:
    float pressed = 0;
};

// A shell between hand and tube: the hand pushes it on, and let go it goes the rest by itself, if there is
// room. Else it springs out again. The first one in the tube can be drawn out the same way.
class TubePort : public CartridgePort {
public:
    enum State { idle, inPort, inMouth };

    FIELD(TubeMagazine*, tube);
    FIELD(Object*, MouthBounds);            // from the first place in the tube to its mouth
    FIELD(Object*, PortBounds);             // from there out of the weapon
    FIELD(bool, isChamberedToFire, false);  // when a game with shots begins
    FIELD(bool, givesBack, true);           // one that is in the tube can be drawn out
    static constexpr float fullAt = 0.5f;   // how far one can't get into the mouth of a full tube

    // Nothing covers the port.
    RULE(Question, opensWhen, toBeSaid);
    // One can go on into the tube, or come out of it.
    RULE(Question, passesWhen);
    // Nothing keeps the shells in the tube, and they come out by themselves.
    RULE(Question, spillsWhen, never);

    Object* wayIn() const override { return PortBounds; }
    Object* wayOn() const override { return MouthBounds; }
    bool takesOne() const override { return state == idle && opensWhen(); }
    bool isPushedOn() const override { return true; }
    bool passesPushOn() const override { return true; }
    void AddOne() override;
    bool holdsOne() const override { return state != idle; }
    // What one pushes aside on its way is back in its place once that is in.
    float travelled() const override { return state == idle ? 0 : CartridgePort::travelled(); }
    // Whether a finger may take hold of what is there.
    bool allowTouch() const;

    // For firing the tube is full; a weapon that is to be taken apart has one shell in it, and one in the
    // chamber.
    void onGameStart() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    // The one that has come to the outer end of the port goes into the hand, or falls.
    void leave();

    bool isPutIn = false;  // by a hand; else it is on its way out
};

// A shell between tube and bolt. It takes one from the tube where the weapon says, carries it up, and the
// cartridge is fed from it.
class ShellLifter : public CartridgePort, public CartridgeSource {
public:
    enum State { empty, arriving, resting };

    FIELD(TubeMagazine*, tube);
    FIELD(Object*, AttachedBounds);       // from the tube to where the shell rests on the lifter
    FIELD(Object*, PortBounds, nullptr);  // from there out through a port above it, if it has one
    FIELD(Vec3, droppedAngle, 0.0f);      // outside that port
    FIELD(float, speed, 4, kAbove0);      // of a shell that leaves the tube, in units for each second
    FIELD(const Clip*, soundRest);

    // The tube's first shell can come onto it,
    RULE(Question, takesWhen, toBeSaid);
    // Since the last shell came, this has held once: what keeps the next one back has let it come up.
    RULE(Question, readyWhen);
    // Nothing covers the port above it,
    RULE(Question, opensWhen);
    // A shell that was put into that port drops onto the lifter.
    RULE(Question, dropsWhen);
    // The lifter itself is in the weapon, with all that keeps a shell on it: else that falls out.
    RULE(Question, seatedWhen);

    // --- For loose cartridges ---
    Object* wayIn() const override { return PortBounds; }
    bool takesOne() const override;
    void AddOne() override;
    bool allowTouch() const { return PortBounds && state != empty && opensWhen(); }

    // --- For the bolt. A shell counts from where the tube lets it go. ---
    const CartridgeSource* supply() const override { return this; }
    bool isInPlace() const override { return seatedWhen(); }
    int count() const override { return state == empty ? 0 : 1; }
    void take() override;
    void giveBack() override;
    bool takesBack() const override { return true; }
    bool isBringingUp() const override { return way().current().number == arriving; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool isReady = true;
};

// The lifter itself, where it lies in the loading port and closes that. Once the bolt has been right back it
// rises from `fromAngle` to `toAngle` as that closes, and then lies down again. A shell that is pushed in
// lifts it out of its way.
class ShellCarrier : public Follower {
public:
    PART(Slide*, slide, "boltCarrier");
    FIELD(TubePort*, tubePort);
    FIELD(Curve, curveOnSlide, kShare);  // how far it is up, by how far that is open: at 0 where it rests

protected:
    void follow() override;

private:
    bool isFeeding = false;
};

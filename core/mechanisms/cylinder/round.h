// A cartridge that is a part of its own: it sits in a chamber of a cylinder, or lies about.
#pragma once

#include "core/firing/bullet_shell.h"
#include "core/parts/detail_detachable.h"

class Cylinder;

// Its phase is the number of its chamber. Its first collider is the cartridge. Of one that is seated only the
// rim shows; the second collider, behind that, is there for the finger.
class Round : public DetailDetachable {
public:
    Round() { needsColliders(2); }

    FIELD(Cylinder*, cylinder);
    // Each from its mouth, with the zone over which a round goes in, to where that is seated.
    FIELD(std::vector<Object*>, chambers);
    // A spent one comes out earlier: so far from the mouth, as a share of that.
    FIELD(float, caseLeavesAt, 0, kShare);
    FIELD(float, homeSpeed, 1, kFrom0);   // in units for each second, where the cylinder lets it slide home
    FIELD(float, throwSpeed, 0, kFrom0);  // ... and as it is pushed out
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundSeated);
    FIELD(const Clip*, soundOut);

    bool isFired() const { return object->get<BulletShell>()->isBulletFired; }
    bool isInCylinder() const { return !isOff(); }
    std::optional<ClipMove> broughtIntoReachBy() const override;
    // The cylinder puts it in, with the others.
    bool isMovedByGame() const override { return false; }
    // All the way in, so that the cylinder can turn.
    bool isSeated() const;

    // A live one is in that chamber, or lies at that place, when a game begins or it is renewed.
    void load(int chamber);
    void lie(const Object& place);
    void hide();
    void fire();

    // The cylinder decides.
    void onAllAttach() override { hide(); }
    void onAllDetach() override { hide(); }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    // The chamber that would take it now; `loose` for none.
    int nearestFree() const;
    bool isPushedInto(int chamber) const;
    void flyOn(const Object& path);

    bool isPutIn = false;  // by a hand, and not seated since: let go, it goes the rest by itself
};

// The cartridge that follows the slide: it is pushed out of the magazine into the chamber, drawn out of it
// again, and thrown out.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/firing/bullet_fired.h"
#include "core/mechanisms/extractor.h"
#include "core/mechanisms/magazine.h"
#include "core/mechanisms/slide.h"

class FeedingEmmiter : public BulletEmmiter {
public:
    FIELD(Slide*, slide);
    FIELD(BoxMagazine*, magazine);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(Extractor*, extractor, nullptr);
    // From its place on the magazine over the edge of the ramp into the chamber, for an even and for an odd
    // number of cartridges.
    FIELD(Object*, RightMagazinBounds);
    FIELD(Object*, LeftMagazineBounds);
    FIELD(Vec3, StartMagAngle);   // on the magazine,
    FIELD(Vec3, MiddleMagAngle);  // at the edge of the ramp,
    FIELD(Vec3, BarrelAngle);     // in the chamber,
    FIELD(Vec3, EmmitAngle);      // and when it is thrown out
    FIELD(float, bulletSpeed, 60);
    FIELD(float, stackDepth, 0.75f);  // how far a closed bolt presses the stack down, in cartridges

    void onAllDetach() override;
    void onAllAttach() override;
    void onUpdate() override;
    void Fire() override;
    void Emmit() override;
    void OnMagazin() override;
    void OnZatvor() override;

protected:
    // Whether the slide would take a cartridge along if the magazine held one.
    virtual bool canFeed() const { return magazine->isLatched() && slide->isWorking(); }

private:
    void push();
    void drawOut();
    // How far the bolt's face is ahead of a point, along the bore.
    float faceAheadOf(const Object* point) const;

    bool canAddBullet = false;  // the bolt has been behind the magazine
    bool isOnFire = false;      // in slow motion the slide waits until the bullet has left the barrel
};

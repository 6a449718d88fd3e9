// The cartridge that follows the slide or bolt: it is pushed out of the magazine into the chamber, drawn out
// of it again, and thrown out.
#pragma once

#include <algorithm>
#include <map>

#include "core/firing/bullet_emmiter.h"
#include "core/firing/bullet_fired.h"
#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/feeding/cartridge_source.h"
#include "core/mechanisms/feeding/extractor.h"
#include "core/mechanisms/furniture/accessories.h"

class FeedingEmmiter : public BulletEmmiter {
public:
    PART(Breech*, slide, "boltCarrier");
    // What a shot drives, where that is not the slide itself: a gas piston, or two.
    FIELD(std::vector<ShotDriven*>, drivenObj, std::vector<ShotDriven*>());
    FIELD(std::vector<CartridgeSource*>, magazine);  // the one that is in feeds it
    FIELD(std::vector<MuzzleDevice*>, muzzleDevices, std::vector<MuzzleDevice*>());
    PART(BulletFired*, BulletFiredObj, "bullet");
    // Carries a chambered one, where it comes off the weapon: it takes that along, until the bolt closes on
    // it again.
    FIELD(Object*, barrel, nullptr);
    FIELD(Extractor*, extractor, nullptr);
    // From its place on the magazine into the chamber; where two columns both reach the lips, from either.
    FIELD(Object*, RightMagazinBounds);
    FIELD(Object*, LeftMagazineBounds, nullptr);
    FIELD(Vec3, StartMagAngle);  // on the magazine,
    FIELD(Vec3, BarrelAngle);    // in the chamber,
    FIELD(Vec3, EmmitAngle);     // and when it is thrown out
    FIELD(float, bulletSpeed, 60, kAbove0);
    FIELD(bool, actionWaits, false);  // until the bullet has left the barrel, not only in slow motion

    // What else must hold for the slide to take a cartridge along: the bolt is in it, the weapon closed.
    RULE(Question, feedsWhen);
    // What must hold for there to be a chamber before the cartridge. Without one it falls out, at the latest
    // when the firing pin hits it.
    RULE(Question, chambersWhen);

    // A shot drives the bolt, or a spring or hand moves it, or it waits on its way for the next cartridge.
    bool isBoltMoving() const { return isOnFire || isMoving || (source() && source()->isBringingUp()); }
    // The bullet has not left the barrel yet, and what a shot drives waits for that.
    bool isShotUnderWay() const { return isOnFire; }
    // ... or an open bolt waits on its sear to take it in.
    bool isLive() const override;
    // The one that is in, or null.
    CartridgeSource* source() const;
    // Whether the bolt has gone back behind the cartridges, clear of any magazine.
    bool isBoltBehind() const { return faceAheadOf(RightMagazinBounds) < 0; }
    bool isSourceEmpty() const { return source() && source()->isEmpty(); }
    // How many more cartridges the magazine that is in takes from above.
    int room() const { return source() ? source()->room() - (state == magazin ? 1 : 0) : 0; }
    // One that waits at the magazine's lips goes back in. So does everything begin that fills the magazine
    // from above, or takes cartridges out there.
    void returnToMagazine();
    // In every pass of what fills it from above: how far that presses the stack down, in cartridges.
    void pressFromAbove(float depth) { pressed = std::max(pressed, depth); }

    void measure() override;
    void onStart() override;
    void onAllDetach() override;
    void onAllAttach() override;
    void onGameStart() override;
    void onUpdate() override;
    void sceneStart() override;
    void lateUpdate() override;
    void takeBlow() override;
    void Fire() override;
    void Emmit() override;
    void OnMagazin() override;
    void OnZatvor() override;

protected:
    // Whether the slide would take a cartridge along if the magazine held one.
    bool canFeed() const { return source() && slide->isWorking() && feedsWhen(); }

private:
    // How far the bolt has pushed it now, as a share of the way.
    float pushedByNow() const;
    void push();
    void goInto(const Object* chamber, float share);
    // A shot may have thrown out the bolt before it had drawn the case all the way.
    bool isOnBolt() const {
        return state == zatvor && (slide->isInside() || slide->isDriven()) && !isLeftInBarrel;
    }
    // Returns whether it has come to where it is thrown out.
    bool followBolt();
    void leaveWithBarrel();
    // Nothing holds it in the chamber any more.
    bool isLetGo() const;
    // How far the bolt's face is ahead of a point, along the bore.
    float faceAheadOf(const Object* point) const;

    void driveAction();
    // How far the closed bolt and what carries it reach down into a stack that has risen, in cartridges.
    float depthOfBolt(const CartridgeSet& stack) const;

    Object* weaponBody = nullptr;          // carries it otherwise; its angles are told in the axes of that
    Quat turnInChamber{1, 0, 0, 0};        // in the axes of what carries it there
    CartridgeSource* takenFrom = nullptr;  // while it waits at the lips
    float pushed = 0;                      // so far into the chamber, as a share of the way
    float pressed = 0;                     // from above, since the last pass
    bool canAddBullet = false;             // the bolt has been behind the magazine
    std::map<const CartridgeSource*, float>
        stackDepth;        // how far a closed bolt presses it down, in cartridges
    float openBefore = 0;  // the bolt, in the last pass
    bool isMoving = false;
    bool isLeftInBarrel = false;  // which was taken off with it
    bool isOnFire = false;        // in slow motion the slide waits until the bullet has left the barrel
};

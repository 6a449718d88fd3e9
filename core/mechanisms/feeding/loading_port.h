// How a weapon is filled by hand: loose cartridges are pushed into its open port one by one, and taken out
// there.
#pragma once

#include "core/mechanisms/feeding/cartridge_port.h"
#include "core/mechanisms/feeding/cartridge_set.h"
#include "core/mechanisms/feeding/stripper_clip.h"

// The one cartridge between the port and the magazine. Taken hold of, the top cartridge rises to the port,
// and there goes over into the hand; let go before, it slides back.
class LoadingPort : public CartridgePort {
public:
    enum State { idle, passing, falling };

    // From its place on the magazine to the port, with the zone over which cartridges are pushed in.
    FIELD(Object*, AttachedBounds);
    FIELD(bool, isAlwaysInUse, false);      // in all games, not only in those with shots
    FIELD(int, loadedToFire, 4, kFrom0);    // cartridges in the magazine when a game with shots begins,
    FIELD(int, loadedToStrip, 0, kFrom0);   // and when the weapon is to be taken apart
    FIELD(Object*, RemoveBounds, nullptr);  // the way on which cartridges fall out of an open magazine
    FIELD(CartridgeSet*, MagazineBulletsObj);
    FIELD(std::vector<StripperClip*>, clips, std::vector<StripperClip*>());
    FIELD(bool, loadsPastClip, false);  // single ones go in beside a clip that is not empty
    FIELD(const Clip*, soundBulletToMag);
    FIELD(const Clip*, soundBulletFromMag);

    // Nothing covers the port: the bolt is back.
    RULE(Question, opensWhen, toBeSaid);
    // The bottom of the magazine is off.
    RULE(Question, emptiesWhen, never);

    // Whether anything may be put in from above, and how many cartridges there is room for.
    bool isFree() const;
    int room() const;
    bool allowTouch() const;

    Object* wayIn() const override { return AttachedBounds; }
    bool takesOne() const override;
    bool letsOneFall() const override { return isFree() && emptiesWhen(); }
    bool holdsOne() const override { return state != idle; }
    void AddOne() override;
    // Lay out again what has been used of the clips and of the cartridges on the table.
    void refill();
    void onGameStart() override;

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override;
    void afterOnUpdate() override;

private:
    bool isClipInTheWay() const;
    void takeFromMagazine();
    void dropOne();
};

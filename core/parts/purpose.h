// What a part is for, as far as others have to know. Whoever leads the player asks this, and never for a
// class: a new mechanism answers in its own file what is true of it, and nobody else has to hear of it.
#pragma once

#include <optional>
#include <string>

#include "core/parts/clip_move.h"

class CartridgeSource;

// Catches a slide, which then stands open on it.
class SlideRest {
public:
    virtual ~SlideRest() = default;

    // Something else lifts it, whether a slide is there or not.
    virtual bool isLiftedByOthers() const = 0;
    // It would catch the slide again that is drawn back and let go.
    virtual bool catchesAgain() const = 0;
    // A slide stands on it,
    virtual bool carriesSlide() const = 0;
    // and a finger that pushes it down closes that.
    virtual bool letsSlideGo() const = 0;
    // A slide that is drawn back from it doesn't let it drop: only a push does.
    virtual bool staysUp() const = 0;
    // The slide that it would catch, which hasn't come to it yet; else null.
    virtual const DetailController* awaited() const = 0;
};

class Purpose {
public:
    virtual ~Purpose() = default;

    // --- To fire ---
    // A finger squeezes it, as a trigger.
    virtual bool isTrigger() const { return false; }
    // A pull on it would let something go now.
    virtual bool isReadyToPull() const { return false; }
    // So much stops it on its way to that leg besides what its table tells: a safety, say, that is on.
    virtual int stopsOnWayTo(int /*leg*/) const { return 0; }
    // Where it stands it does as well what it would on that leg, as a selector that is off safe.
    virtual bool isAsGoodAsOn(int /*leg*/) const { return false; }
    // A sear holds it until the trigger lets it go.
    virtual bool isHeldBySear() const { return false; }
    // Then it falls home, as a hammer does, and is in nobody's way.
    virtual bool fallsFromSear() const { return false; }
    // As the weapon is now its blow reaches a cartridge, if one is there.
    virtual bool wouldStrike() const { return true; }
    // With what is in it, or before it, the next pull fires a shot.
    virtual bool isLive() const { return false; }

    // --- To feed ---
    // What the weapon is fed from, if it is that.
    virtual const CartridgeSource* supply() const { return nullptr; }
    // A push on it does something though it stands still itself, as on a clip of cartridges.
    virtual bool passesPushOn() const { return false; }
    // What brings it to where a hand reaches it, if that has to be.
    virtual std::optional<ClipMove> broughtIntoReachBy() const { return std::nullopt; }

    // --- To hold others ---
    // It only lets another part go.
    virtual bool isCatch() const { return false; }
    // ... also for a hand that draws at that part itself.
    virtual bool givesToPull() const { return isCatch(); }
    // The part that it lets go on that leg.
    virtual const DetailController* frees(int /*leg*/) const { return nullptr; }
    // There is nothing to be freed on that leg now.
    virtual bool hasFreed(int /*leg*/) const { return false; }
    // What a slide stands on, if it is that.
    virtual const SlideRest* slideRest() const { return nullptr; }
    // Something has caught it open, until it is drawn back and let go.
    virtual bool isCaughtOpen() const { return false; }
    // What besides its table holds it up now, for a refusal.
    virtual std::string heldUp() const { return {}; }

    // --- How it is handled ---
    // A lever that is turned across its length: pulled along that, it goes with what carries it.
    virtual bool isTurnedLever() const { return false; }
    // The part by whose name it goes on that leg: of pins that look the same, each is the one of its hole.
    virtual const DetailController* namesakeOn(int /*leg*/) const { return nullptr; }
    // One presses it, where other parts are pushed or drawn.
    virtual bool isPressed() const { return false; }
    // Drawn slowly it stays on.
    virtual bool comesOffWithAJerk() const { return false; }
    // The part that carries it leaves it behind as it goes so far on that leg: by so much, from where it is
    // in there now.
    virtual Vec3 leftBehindOn(int /*leg*/, float /*fraction*/) const { return Vec3(0); }
    // It is carried along in another part, and only comes out through a hatch there, as a cleaning kit.
    virtual bool isStowed() const { return false; }
    // It has slid out of the part that carries it, and goes back in as that is picked up.
    virtual bool hangsOut() const { return false; }
};

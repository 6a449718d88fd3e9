// Shows the way to whoever gets no shot out of a weapon: in free firing there is no text that would tell it.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "core/game/detour.h"
#include "core/game/reassembly.h"
#include "core/parts/leg.h"
#include "engine/scene/component.h"

class CartridgeSource;
class Grenade;
class HandFilled;
class RefillSign;

// A hand has tried something, and nothing came of it: then ghosts show what makes the weapon fire, or what
// has to be done before that part moves. They show one thing after the other, each from how the weapon stands
// by then, until it has fired or the part has moved. So they do once there is no cartridge left, and to
// whoever reaches into the box of cartridges: what they fill goes there.
class FiringGuide : public Component {
public:
    PART(DetailController*, trigger, "trigger");
    FIELD(const Clip*, soundBlocked);  // the trigger is pulled against the safety

    void sceneStart() override;
    void frameUpdate() override;

private:
    // What a hand has done with a part, until it is clear what came of it.
    struct Press {
        DetailController* part = nullptr;
        DetailController* seen = nullptr;  // there, though another one may have been taken
        TutorClip hint;                    // what was shown then,
        bool isLed = false;                // ... which leads that part, or what that part holds
        int leg = 0;
        float travelled = 0;
        Quat turn{1, 0, 0, 0};  // ... as it stood on what carries it
        float moved = 0;        // the most it has been away from there
        float dragged = 0;      // ... and the finger, in units
        Vec3 push{0};           // ... and where to
        bool isOverSeat = false;
        int shots = 0;
        float sinceLetGo = 0;  // seconds of the game
    };
    void watchHand();
    void leadToCarton();
    void takeHold(DetailController& part);
    bool isInVain() const;
    // The part that it has pulled at. What carries one that is barred is taken in place of that.
    DetailController& meantBy(const Press& vain) const;
    // What the hand wanted of that part, if it was anything else than a shot.
    std::optional<ClipMove> wantedBy(const Press& vain) const;
    // What makes the weapon's trigger that of the grenade.
    std::optional<ClipMove> switchToGrenade() const;
    // No cartridge is left in the weapon, nor in what feeds it.
    bool isSpent() const;
    // A live one is in the chamber, or on its way there.
    bool hasRound() const;
    bool isChambered() const;
    // One is in the chamber, or the bolt waits open for the trigger.
    bool isReady() const;

    // What to do now; nothing when all is done.
    TutorClip nextThing();
    // What has to be done before that action; the action itself when nothing has.
    TutorClip firstFor(const TutorClip& action, Detour::Freedom freedom = Detour::keepsOrder) const;
    // A hand has followed that so often that another way has to be shown.
    bool isTried(const TutorClip& clip) const;
    // A clip in its guide keeps the bolt open: what it holds goes in, or it comes out.
    TutorClip wayOfClip() const;
    // The next thing to do for the weapon to be together.
    TutorClip wayTogether();
    // A loaded magazine comes out before any other part comes off: else it may fire as it is put together.
    TutorClip unloadedFirst(const TutorClip& next) const;
    // What can be put on or moved home for that at once, or soon.
    TutorClip nearestHome(const std::vector<Condition>& needed) const;
    // A loaded weapon that is together is closed and cocked, and its safety off.
    TutorClip wayToFire() const;
    // A magazine with cartridges has to be in.
    std::optional<ClipMove> nextToFeed() const;
    // The next thing to do for the weapon to be filled; nothing when it is.
    TutorClip wayToFill() const;
    std::optional<ClipMove> nextToFill() const;
    // Onto the carton with the first part that it fills, of those that are meant.
    std::optional<ClipMove> toCarton(const std::function<bool(const DetailController&)>& isMeant) const;
    void show(const TutorClip& clip);
    // Something has been done, or has changed.
    void goOn();
    void hide();

    int countShots() const;

    GameController* game = nullptr;
    const Grenade* grenade = nullptr;  // where there is one
    const RefillSign* sign = nullptr;  // where there is a carton
    std::vector<const CartridgeSource*> sources;
    std::vector<const HandFilled*> handFilled;
    const CartridgeSource* lastIn = nullptr;  // the magazine that is in, or was until it was taken out
    Press press;
    TutorClip shown;  // empty when nothing is
    bool isWhole = true;
    // Hints that a hand has followed since the weapon fired, came together or apart. Where one comes round
    // again another way is shown.
    std::vector<TutorClip> followed;
    std::optional<Reassembly> reassembly;
    std::optional<ClipMove> wanted;  // what that leads to; else to a shot
    bool isToGoOn = false;           // in the next frame
    bool isFilling = false;
    bool isDead = false;  // though it is loaded: its hammer may be down
    int shotsBefore = 0;
    bool wasSpent = false;
    float shownFor = 0;  // seconds
    float spentFor = 0;  // ... without a hand on anything
};

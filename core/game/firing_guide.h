// Shows the way to whoever gets no shot out of a weapon: in free firing there is no text that would tell it.
#pragma once

#include <optional>
#include <vector>

#include "core/game/clip.h"
#include "engine/scene/component.h"

class GameController;
class CartridgeSource;
class Grenade;
class HandFilled;
class RefillSign;

// A hand has pressed something, and nothing came of it: then ghosts show what makes the weapon fire, or how
// that part comes off. Once there is no cartridge left, they show one thing after the other until it is
// filled and fires again.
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
        int leg = 0;
        float travelled = 0;
        float moved = 0;  // the most it has been away from there
        int shots = 0;
        float sinceLetGo = 0;  // seconds of the game
    };
    void watchHand();
    void takeHold(DetailController& part);
    bool isInVain() const;
    // No cartridge is left in the weapon, nor in what feeds it.
    bool isSpent() const;
    bool isChambered() const;
    // One is in the chamber, or the bolt waits open for the trigger.
    bool isReady() const;
    TutorClip wayFor(DetailController& part) const;
    TutorClip wayToFire() const;
    // First of all one with cartridges has to be in.
    void changeMagazine(std::vector<ClipMove>& moves) const;
    // The next thing to do for the weapon to be filled; nothing when it is.
    TutorClip wayToFill() const;
    std::optional<ClipMove> nextToFill() const;
    // Show that, one thing after the other, in a weapon that is closed first.
    void begin(const TutorClip& clip);
    void show(const TutorClip& clip);
    void showNext();
    // Something has been done, or has changed.
    void goOn();
    void hide();

    int countShots() const;

    GameController* game = nullptr;
    const Grenade* grenade = nullptr;  // where there is one
    const RefillSign* sign = nullptr;  // where there is a carton
    std::vector<const CartridgeSource*> sources;
    std::vector<const HandFilled*> handFilled;
    Press press;
    TutorClip shown;                // empty when nothing is
    std::vector<TutorClip> toShow;  // after that
    bool isFilling = false;
    bool wasReady = false;  // when that was first shown
    int shotsBefore = 0;
    bool wasSpent = false;
    float shownFor = 0;  // seconds
    float spentFor = 0;  // ... without a hand on anything
};

// Shows the way to whoever gets no shot out of a weapon: in free firing there is no text that would tell it.
#pragma once

#include "core/game/clip.h"
#include "engine/scene/component.h"

class GameController;
class Grenade;
class RefillSign;

// A hand has pressed something, and nothing came of it: then ghosts show what makes the weapon fire, or how
// that part comes off. Once there is no cartridge left, they show where the magazine is filled.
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
        int state = 0;
        float travelled = 0;
        float moved = 0;  // the most it has been away from there
        int shots = 0;
        float sinceLetGo = 0;  // seconds of the game
    };
    void watchHand();
    void takeHold(DetailController& part);
    bool isInVain() const;
    TutorClip wayFor(const DetailController& part) const;
    TutorClip wayToFire() const;
    TutorClip wayToRefill() const;
    // One thing to do after the other.
    void show(const TutorClip& clip);
    void showNext();
    void hide();

    int countShots() const;

    GameController* game = nullptr;
    const Grenade* grenade = nullptr;  // where there is one
    const RefillSign* sign = nullptr;  // where there is a carton
    Press press;
    bool isShowing = false;
    std::vector<TutorClip> toShow;  // after that
    int shotsBefore = 0;
    bool wasEmpty = false;
    float shownFor = 0;  // seconds
    float emptyFor = 0;  // ... without a hand on anything
};

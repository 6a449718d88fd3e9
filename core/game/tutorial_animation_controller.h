// The tutorial: shows step by step what is to be done, with a text, and with ghosts of the parts that go the
// way the parts themselves have to go. The steps are the game's; their clips are in the scene.
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/game/clip_player.h"
#include "core/game/tutor_text.h"
#include "engine/scene/component.h"

class Detour;
class GameController;

class TutorialAnimationController : public Component {
public:
    // What the ghosts do in each clip; see TutorClip::parse.
    FIELD(std::vector<std::string>, clips);
    // How the weapon is made ready to fire when a game with shots begins: the moves of a clip, if it needs
    // any.
    FIELD(std::string, toFire, "");
    FIELD(Material*, ghostMaterial);

    TutorialAnimationController();
    ~TutorialAnimationController() override;

    void check(const Complaint& report) override;
    void frameUpdate() override;

    void onStart();
    // Show what to do when so many steps have been done. Where the last one has been counted before its parts
    // are home, that comes first.
    void setDetachingStepAnimation(int step) { show(step); }
    void setAttachingStepAnimation(int step) { show(step); }
    // Parts of a step that counts already are still to be taken home.
    bool isLeadingHome() const { return leadsHome; }

    // The running clip has been shown; after a rest it begins again.
    bool isAtEnd() const { return player.isAtEnd(); }
    // The moves that are shown.
    const std::vector<const ClipMove*>& shown() const { return player.next(); }
    // ... and why: for tests that fail.
    std::string whyShown() const;
    // Whether the clip of the next step moves that part, or shows it going along; or that of the last one, of
    // which something is left.
    bool isInClip(const DetailController& part) const;
    // Ghosts show what to do next.
    bool isShowing() const { return !showing.moves.empty(); }
    // Whether what is shown now moves that part, or shows it going along: also what has to be done before a
    // step.
    bool uses(const DetailController& part) const;
    // Whether what is shown now moves that part next.
    bool wants(const DetailController& part) const { return legWantedOf(part).has_value(); }
    // ... and to which of its legs.
    std::optional<int> legWantedOf(const DetailController& part) const;
    // Whether the next step needs a finger on that part, where it is now, while another one moves something
    // else. Also against the clock.
    bool isToBeHeld(const DetailController& part) const;

    // The clip that shows how to go on when so many steps have been done; empty after the last.
    TutorClip clipAfter(int step, bool isDetaching) const;

    // Some step of this game moves that part; else it only follows others.
    bool isForHands(const DetailController& part) const;

    // Show that clip in a game without a tutorial, until it is hidden again.
    void showHint(const std::string& clip) { play(clipNamed(clip)); }
    void hideHint() { play({}); }
    // It shows what is to be done with that part now.
    bool isHinted(const DetailController& part) const {
        return std::ranges::find(player.next(), &part, &ClipMove::part) != player.next().end();
    }
    TutorClip clipToFire() const;

    // The clips of all steps, in their order.
    std::vector<TutorClip> clipsFor(bool isDetaching) const;
    std::vector<TutorClip> detachingClips() const { return clipsFor(true); }
    std::vector<TutorClip> attachingClips() const { return clipsFor(false); }

private:
    void show(int step);
    void play(const TutorClip& clip);
    void begin();            // the next step
    int stepToTell() const;  // the text of what comes after so many steps is told
    // What is left to do of the running clip for its parts to be home, and no spring does.
    std::vector<ClipMove> leftToLeadHome() const;
    // Whoever does the next thing already needs no more of that.
    bool hasGoneOn() const;
    // The text for what is shown now.
    void tell();
    // What has to be done before the next move is shown first. What has been done in another order than
    // shown, and is not counted for that, is shown again.
    void helpOn();
    // The whole clip once more, with its own text.
    void showAnew();
    // The first one whose name ends so.
    TutorClip clipNamed(const std::string& name) const;

    GameController* game = nullptr;
    mutable std::vector<TutorClip> parsed;  // the clips, once one has been asked for
    TutorClip showing;                      // what the ghosts do
    bool leadsHome = false;                 // ... and that is what is left of a step that counts already
    int asked = 0;                          // it was asked to show what comes after so many steps
    int ledHomeAfter = 0;                   // what is led home belongs to the step after so many
    ClipPlayer player;
    TutorText stepText;
    std::unique_ptr<Detour> detour;
    std::optional<ClipMove> tried;     // what had to be done first, and a hand has touched last
    int triedFrom = 0;                 // ... on which leg its part was then
    std::optional<ClipMove> followed;  // ... and has done
    bool isToTurn = false;             // the weapon, before anything else
    int framesToLook = 0;              // until it looks whether there is need for help
    int looksInNeed = 0;               // ... as there was so often in a row
};

// The tutorial: shows step by step what is to be done, with a text, and with ghosts of the parts that go the
// way the parts themselves have to go. The steps are the game's; their clips are in the scene.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "core/game/clip_player.h"
#include "core/game/detour.h"
#include "core/game/step_again.h"
#include "engine/scene/component.h"

class GameController;

class TutorialAnimationController : public Component {
public:
    // What the ghosts do in each clip; see TutorClip::parse.
    FIELD(std::vector<std::string>, clips);
    // How the weapon is made ready to fire when a game with shots begins: the moves of a clip, if it needs
    // any.
    FIELD(std::string, toFire, "");
    // What is opened for an empty one to be filled, where that needs it, and how it is closed again.
    FIELD(std::string, toOpen, "");
    FIELD(std::string, toClose, "");
    FIELD(Material*, ghostMaterial);

    void check(const Complaint& report) override;
    void frameUpdate() override;

    void onStart();
    // Show what to do when so many steps have been done. Where the last one has been counted before its parts
    // are home, that comes first.
    void setDetachingStepAnimation(int step) { show(step, true); }
    void setAttachingStepAnimation(int step) { show(step, false); }
    // Parts of a step that counts already are still to be taken home.
    bool isLeadingHome() const { return coming.has_value(); }

    // The step that has to be done again before the next one; 0 when there is none.
    int stepAgain() const { return undone ? undone->step() : 0; }

    // The running clip has been shown; after a rest it begins again.
    bool isAtEnd() const { return player.isAtEnd(); }
    // The moves that are shown.
    const std::vector<const ClipMove*>& shown() const { return player.next(); }
    // Whether the clip of the next step moves that part, or shows it going along; or that of the last one, of
    // which something is left.
    bool isInClip(const DetailController& part) const;
    // Ghosts show what to do next, in a tutorial or outside.
    bool isShowing() const { return !next.moves.empty() || !hinted.moves.empty(); }
    // Whether what is shown now moves that part, or shows it going along: also what has to be done before a
    // step.
    bool uses(const DetailController& part) const;
    // Whether what is shown now moves that part next.
    bool wants(const DetailController& part) const;
    // Whether the next step needs a finger on that part, where it is now, while another one moves something
    // else. Also in games without a tutorial.
    bool isToBeHeld(const DetailController& part) const;

    // The clip that shows how to go on when so many steps have been done; empty after the last.
    TutorClip clipAfter(int step, bool isDetaching) const;

    // What is shown can be done only once the weapon has been turned back over: the text says so.
    bool asksToTurn() const { return isToldToTurn; }

    // Show that clip outside the tutorial, until it is hidden again.
    void showHint(const std::string& clip) { showHint(clipNamed(clip)); }
    void showHint(const TutorClip& clip) {
        hinted = clip;
        player.play(hinted, ghostMaterial);
    }
    void hideHint() {
        showHint(TutorClip());
        tellToTurn(false);
    }
    // The user has done all that it shows.
    bool isHintDone() const { return player.left().empty(); }
    // It shows what is to be done with that part now.
    bool isHinted(const DetailController& part) const {
        return std::ranges::find(player.next(), &part, &ClipMove::part) != player.next().end();
    }
    TutorClip clipToFire() const { return clipOf(toFire); }
    TutorClip clipToOpen() const { return clipOf(toOpen); }
    TutorClip clipToClose() const { return clipOf(toClose); }
    // The sentences of a step's text: one for each thing to do in its clip, or a single one for all that is
    // done with one part.
    static std::vector<std::string> sentencesOf(const std::string& text);
    // What has to be done first, for somebody who has moved that part too early.
    std::string toldBefore(const DetailController* part) const;
    // Whether the sentence that stands out is about that part.
    bool isAbout(const DetailController& part) const;

    // The clips of all steps, in their order.
    std::vector<TutorClip> clipsFor(bool isDetaching) const;
    std::vector<TutorClip> detachingClips() const { return clipsFor(true); }
    std::vector<TutorClip> attachingClips() const { return clipsFor(false); }

private:
    struct Shown {
        int step;
        bool isDetaching;
    };
    void show(int step, bool isDetaching);
    void begin(Shown step);
    // What is left to do of the running clip for its parts to be home, and no spring does.
    std::vector<ClipMove> leftToLeadHome() const;
    void say(const std::string& text);
    // The text of the step that is shown, for the side on which the weapon lies.
    void readText();
    void tellToTurn(bool isOnWrongSide);
    // Where a part has got into the way of what is shown, that is shown first. What has been done in another
    // order than shown, and is not counted for that, is shown again.
    void helpOn();
    // What another part has to do first, so that this move can be made and ends its step.
    std::vector<ClipMove> toDoBefore(const ClipMove& wanted) const;
    // Whether a hand has taken hold of a part that is shown, and let it go again without getting any further.
    void watchTries();
    // It has been laid where another one goes now, as one of several pins.
    bool isWrongOne(const DetailController* part) const;
    // Nothing tells what is in the way: what a hand has moved goes back.
    std::vector<ClipMove> toPutBackFor(const ClipMove& wanted) const;
    void showDetour(const std::vector<ClipMove>& moves);
    // The whole clip once more, with its own text.
    void showAnew();
    // Whether a hand does now what is shown first, or has done it last.
    void watchDetour();
    static std::string toldOf(const ClipMove& move);
    static std::string toldToTurn();
    // The sentence about what the ghosts lead stands out.
    void markSentence();
    TutorClip clipOf(const std::string& moves) const;
    // The first one whose name ends so.
    TutorClip clipNamed(const std::string& name) const;

    GameController* game = nullptr;
    mutable std::vector<TutorClip> parsed;  // the clips, once one has been asked for
    TutorClip next;                         // what is shown
    TutorClip hinted;                       // shown outside a tutorial
    ClipPlayer player;
    std::optional<Shown> last;    // for which it was asked
    std::optional<Shown> coming;  // ... and which it shows once all is home
    Shown told{};                 // ... and of which the text tells,
    bool isToldTurned = false;    // with the weapon turned over
    bool isToldToTurn = false;    // ... back, before anything else
    std::vector<std::string> sentences;
    std::optional<size_t> marked;  // the sentence that stands out
    std::string said;              // the text of the step, as it is shown now
    int framesToLook = 0;          // until it looks whether there is need for help
    int looksInVain = 0;           // ... as there was so often in a row
    std::optional<Detour> detour;
    std::optional<StepAgain> undone;
    size_t leftBefore = 0;  // so many moves were left of the clip before a hand took hold
    bool hasHeld = false;   // a hand, since the last look
    bool isNaming = false;  // ... what it has taken for another part
    bool isTrying = false;
    int triesInVain = 0;
    bool isStuck = false;              // so it is, or something keeps a hand from the next move
    std::optional<ClipMove> followed;  // the move of a detour that a hand has made last
};

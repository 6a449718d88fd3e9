// The tutorial: shows step by step what is to be done, with a text, and with ghosts of the parts that go the
// way the parts themselves have to go. The steps are the game's; their clips are in the scene.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "core/game/clip_player.h"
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
    // Show what to do when so many steps have been done.
    void setDetachingStepAnimation(int step) { show(step, true); }
    void setAttachingStepAnimation(int step) { show(step, false); }

    // The running clip has been shown; after a rest it begins again.
    bool isAtEnd() const { return player.isAtEnd(); }
    // The moves that are shown.
    const std::vector<const ClipMove*>& shown() const { return player.next(); }
    // Whether the step that is shown moves that part.
    bool uses(const DetailController& part) const;
    // ... and moves it next.
    bool wants(const DetailController& part) const;
    // Whether the next step needs a finger on that part, where it is now, while another one moves something
    // else. Also in games without a tutorial.
    bool isToBeHeld(const DetailController& part) const;

    // The clip that shows how to go on when so many steps have been done; empty after the last.
    TutorClip clipAfter(int step, bool isDetaching) const;

    // Show that clip outside the tutorial, until it is hidden again.
    void showHint(const std::string& clip) { showHint(clipNamed(clip)); }
    void showHint(const TutorClip& clip) { player.play(clip, ghostMaterial); }
    void hideHint() { player.play(TutorClip(), ghostMaterial); }
    // The user has done all that it shows.
    bool isHintDone() const { return player.left().empty(); }
    // It shows what is to be done with that part now.
    bool isHinted(const DetailController& part) const {
        return std::ranges::find(player.next(), &part, &ClipMove::part) != player.next().end();
    }
    TutorClip clipToFire() const { return clipOf(toFire); }
    TutorClip clipToOpen() const { return clipOf(toOpen); }
    TutorClip clipToClose() const { return clipOf(toClose); }
    // The text of a step in which so many things are to be done, by what it says of each: its sentences, or
    // also their halves ("Press the catch, and draw it off"). In one piece where it doesn't tell them apart.
    static std::vector<std::string> piecesOf(const std::string& text, size_t things);

    // The clips of all steps, in their order.
    std::vector<TutorClip> detachingClips() const { return clipsOf(true); }
    std::vector<TutorClip> attachingClips() const { return clipsOf(false); }

private:
    void show(int step, bool isDetaching);
    void say(const std::string& text);
    // Where a part has got into the way of what is shown, that is shown first. What has been done in another
    // order than shown, and is not counted for that, is shown again.
    void helpOn();
    void showDetour(const std::optional<ClipMove>& first);
    // Where the text has a piece for each thing to do, that whose turn it is stands out.
    void markPiece();
    std::optional<size_t> pieceNow() const;
    TutorClip clipOf(const std::string& moves) const;
    // The first one whose name ends so.
    TutorClip clipNamed(const std::string& name) const;
    std::vector<TutorClip> clipsOf(bool isDetaching) const;

    GameController* game = nullptr;
    TutorClip next;  // what is shown
    ClipPlayer player;
    std::string stepText;
    std::vector<std::string> pieces;
    std::vector<const ClipMove*> asked;  // all that was to be done when the step began
    std::optional<size_t> marked;        // the piece that stands out
    std::string said;                    // the text of the step, as it is shown now
    int framesToLook = 0;                // until it looks whether there is need for help
    int looksInVain = 0;                 // ... as there was so often in a row
};

// A finger that uses a weapon as a user does: it touches the screen where a part is seen, and drags it the
// way that the part's own table asks for. Up to two fingers at once.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "core/game/clip.h"
#include "core/game/game_controller.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"

class Camera;
struct Transition;

class Finger {
public:
    // The scene must have been loaded, and not yet run: parts are laid down where they lie now.
    explicit Finger(Scene& scene);

    // Begin the game anew, by touch.
    void restart();

    // Bring a part to a leg. Empty when that went well, else what stood in the way.
    std::string bring(const ClipMove& move);
    std::string play(const TutorClip& clip);
    // The same, but it lets go and ends as soon as that holds.
    std::string playUntil(const std::function<bool()>& holds, const TutorClip& clip);
    // The same from text: "slide to attached 50%; guard to open". Here a clip may also be "pushed 5 times",
    // on the way it went last, and a port "loaded 5 times", with cartridges from the table: each time until
    // the weapon holds one more.
    std::string play(const std::string& moves);

    // Turn a part that has no table between the ends of its travel: 1 is its `toAngle`. It stays held.
    std::string turn(DetailController& part, float fraction);
    // Draw a part that slides to the end of its last leg. It stays held.
    std::string drawOut(DetailController& part);
    // Take hold of a part where it is seen; the weapon is turned over if need be.
    bool grab(DetailController& part);
    // Take hold of it and stay there: the other finger does what follows.
    bool restOn(DetailController& part);
    // Take hold of a part at that place, seen or not.
    bool grabAt(DetailController& part, Vec3 place);
    // Move the finger over the table by that way.
    void drag(Vec3 way);
    // Move the finger straight to that place on the table.
    void dragTo(Vec3 place) { drag(place - tip().table); }
    // Carry a loose part to a place over the table; it stays held.
    void carry(DetailController& part, Vec3 place);
    // Where a fingertip would cover a part together with others it comes nearer first. The view stays there.
    bool looksFromNearer = false;
    // Let go of what has come off there and then, in place of laying it where it belongs, and look what has
    // become of it.
    bool dropsAtOnce = false;
    // Where the part is seen right over that place, at the height at which it is now.
    Vec3 seenOver(const DetailController& part, Vec3 place) const;
    void letGo();
    void letGoOfAll();
    // Let go of what it holds, and click there again and again: so many steps it is down, and then up. Each
    // time it slips by so many pixels.
    void clickOn(int times, int down, int up, float slip = 0);

    // The part that it took hold of last, or tried to; null before the first.
    const DetailController* lastPart() const { return last; }

    // Let so many steps of the game pass.
    void wait(int steps = 1);
    std::function<void()> afterEachStep = [] {};
    // While one of these lives that is done after each step. It looks at what the test holds, which may end
    // anywhere.
    class LookingOn {
    public:
        LookingOn(Finger& its, std::function<void()> look) : finger(its) { finger.afterEachStep = look; }
        ~LookingOn() {
            finger.afterEachStep = [] {};
        }
        LookingOn(const LookingOn&) = delete;
        LookingOn& operator=(const LookingOn&) = delete;

    private:
        Finger& finger;
    };
    // Wait until the parts on the weapon move no more, and those beside it have come to lie.
    void waitForRest();

private:
    struct Tip {
        bool isDown = false;
        bool isNew = false;
        bool isEnding = false;
        Vec2 screen{0};
        Vec3 table{0};  // the point of the table under it
        DetailController* part = nullptr;
    };

    const MultiTouchController& fingers() const { return *game->mtCtrl; }
    bool findSeenPoint(DetailController& part, Vec2& screen) const;
    // There is a point of the picture where a finger takes it.
    bool isInReach(const DetailController& part) const;
    bool grabByTouchPoint(DetailController& part);
    bool grabFor(DetailController& part, const Transition& way);
    bool clearTheWayTo(const DetailController& part);
    bool comeDownAt(DetailController& part, Vec2 seen);
    void pinch(float from, float to);
    void lookFromAfar();
    Tip& tip() { return tips[using_]; }
    void moveTo(Vec3 tablePoint);
    void towards(DetailController& part, const Transition& way);
    void slideTo(const DetailController& part, Vec3 place, Vec3 push);
    void turnBy(const DetailController& part, float degrees);
    std::string bringOn(DetailController& part, float fraction);
    std::string push(DetailController& part);
    std::string load(DetailController& port);
    void layDown(DetailController& part);
    Vec3 gateOf(const DetailController& part, const Transition& way) const;
    Vec3 homeOf(const DetailController& part) const;
    Vec3 toFrame(Vec3 place) const;
    std::string unseen(const DetailController& part) const;
    std::string explain(DetailController& part, const Transition& way) const;

    struct Enough {};

    Scene& scene;
    GameController* game;
    std::function<bool()> isEnough;
    const Camera* eye;
    std::map<const DetailController*, Vec3> layout;
    const DetailController* last = nullptr;
    std::map<const DetailController*, Vec3> lastPush;  // that took each part on to another leg
    Tip tips[2];
    int using_ = 0;
    size_t grabs = 0;
};

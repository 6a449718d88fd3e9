// What hands mean. Each rule that tells it (core/input, core/parts/intent.cpp and `Legs::isSlip`) is held by
// the case for which it was made: taken out, its line goes red, if no other test does.
#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>
#include <tuple>
#include <vector>

#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/platform/input.h"
#include "testing/aside.h"
#include "testing/parts_in_picture.h"
#include "testing/rounds.h"
#include "testing/weapon_test.h"

namespace {

using enum GameStartMode;

// The mouse presses on a part, goes on from there, and lets go.
struct HandDoes {
    std::string told;  // what it does
    int rests = 4;     // frames, before it moves
    // Where it is then in each frame: in pixels from the press, to the right and up.
    std::vector<Vec2> places = {};
    int clicks = 1;                       // on the same place
    bool isFinger = false;                // and no mouse
    const char* clickedBefore = nullptr;  // a part, by the mouse
    Vec2 drawnBefore{0};                  // ... or drawn so far
    const char* held = nullptr;           // meanwhile another finger rests on that part,
    Vec2 heldSlips{0};                    // ... which has slipped so far there,
    Vec2 heldGoes{0};                     // ... and then draws so far at what it has freed before
    bool isXray = false;                  // switched on before
};
const HandDoes kTaps = {.told = "taps"};
const HandDoes kClicksTwice = {.told = "clicks twice", .rests = 3, .clicks = 2};
const HandDoes kHolds = {.told = "holds it", .rests = 49};
const HandDoes kSlips = {.told = "clicks, and slips", .rests = 11, .places = {{0, 6}}};
// It goes there, and maybe on to other places.
HandDoes draws(Vec2 to, const std::vector<Vec2>& then = {}) {
    constexpr float kPixels = 6;  // a frame
    HandDoes it{.told = "draws"};
    Vec2 from(0);
    const auto go = [&](Vec2 place) {
        const int frames = std::max(12, static_cast<int>(glm::distance(from, place) / kPixels));
        for (int i = 1; i <= frames; ++i)
            it.places.push_back(glm::mix(from, place, static_cast<float>(i) / static_cast<float>(frames)));
        it.told += (it.told == "draws" ? " to " : ", then to ") + toText(place.x) + ' ' + toText(place.y);
        from = place;
    };
    go(to);
    std::ranges::for_each(then, go);
    return it;
}
HandDoes drawsByFinger(Vec2 to) {
    HandDoes it = draws(to);
    it.isFinger = true;
    return it;
}
// It goes back a little as it begins, and now and then after that.
HandDoes trembles(Vec2 to) {
    HandDoes it = draws(to);
    it.told += ", trembling";
    const Vec2 step = it.places.front();
    it.places[0] = step * 0.5f;
    it.places[1] = step;
    it.places[2] = step * 0.6f;
    for (size_t i = 6; i + 1 < it.places.size(); i += 4)
        it.places[i] -= step * 1.6f;
    return it;
}

// It only lies there, and trembles.
HandDoes rests() {
    constexpr int kFrames = 48;
    const Vec2 slips[] = {{2, 1}, {3, -1}, {0, -3}, {-2, -1}, {-3, 2}, {0, 0}};
    HandDoes it{.told = "rests there, trembling"};
    for (int i = 0; i < kFrames; ++i)
        it.places.push_back(slips[i % std::size(slips)]);
    return it;
}

HandDoes afterClickOn(const char* part, HandDoes it) {
    it.clickedBefore = part;
    return it;
}
HandDoes afterDraw(const char* part, Vec2 to, HandDoes it) {
    it.drawnBefore = to;
    return afterClickOn(part, it);
}
HandDoes whileOn(const char* part, HandDoes it) {
    it.isFinger = true;
    it.held = part;
    return it;
}
// The other finger has freed something by that, and then draws at it.
HandDoes whileFreedBy(const char* part, Vec2 thenDrawn, HandDoes it) {
    it = whileOn(part, std::move(it));
    it.heldGoes = thenDrawn;
    return it;
}
HandDoes whileSlippingOn(const char* part, Vec2 way, HandDoes it) {
    it = whileOn(part, std::move(it));
    it.heldSlips = way;
    return it;
}
HandDoes xrayed(HandDoes it) {
    it.isXray = true;
    return it;
}

// How the weapon stands: so many steps of the lesson are done, and moves of the next one; in free firing it
// is as it lies there, made ready to fire by the first step, and taken apart by those after it.
struct Stands {
    int steps = 0;
    int moves = 0;
    bool isTurnedOver = false;
};

struct HandsLine {
    const char* weapon;
    GameStartMode mode;
    Stands after;
    const char* part;  // on which the hand comes down: in its middle,
    HandDoes does;
    std::string comes;  // all that comes of it within a second
    Vec2 beside{0};     // ... or so far from there, in pixels

    // What the hand does, and where.
    std::string told() const;
};

const std::vector<HandsLine> kHands = {
    // A hand trembles as it begins: the part stays in it.
    {"g36", firing, {}, "stock", trembles({182, 0}), "stock folded"},
    {"m240", firing, {}, "dustCover", trembles({0, -100}), "dustCover open"},
    {"ak74m", firing, {}, "magazineCatch", drawsByFinger({55, 29}), "magazine unlatched"},
    {"mauser98k", tutorial_detach, {2}, "striker", draws({52, -1}), "safety middle, striker slidingOut"},
    {"coltsaa",
     tutorial_detach,
     {1, 1},
     "basePin",
     draws({-5, 0}, {{150, 0}}),
     "basePin detached, pinLatch out, counts"},
    {"fnfal", tutorial_detach, {4, 1}, "bolt", trembles({-168, -4}), "bolt detached, counts"},
    // ... and as it puts one on.
    {"ak74m", firing, {}, "grenade", trembles({254, 2}), "grenade attached"},
    // One that only rests means nothing by that: a loose part stays off, and a lever where it is,
    {"scar", tutorial_attach, {}, "magazine", rests(), ""},
    {"m240", tutorial_attach, {}, "butt", rests(), ""},
    {"glock17", tutorial_attach, {}, "slide", rests(), ""},
    {"m1911a1", tutorial_attach, {}, "slide", rests(), ""},
    {"PYa", tutorial_attach, {}, "barrel", rests(), ""},
    {"c96", tutorial_attach, {}, "firingPin", rests(), ""},
    {"deagle", tutorial_attach, {}, "slide", rests(), ""},
    {"nagant", tutorial_attach, {}, "gate", rests(), ""},
    {"vz58", tutorial_detach, {}, "selector", rests(), ""},
    {"ppk42", tutorial_detach, {}, "selector", rests(), ""},
    {"famas", tutorial_detach, {}, "selector", rests(), ""},
    {"mossberg500", tutorial_detach, {}, "safety", rests(), ""},
    {"ak", tutorial_detach, {}, "gasTubeLock", rests(), ""},
    {"PPSh41", tutorial_detach, {}, "upperLock", rests(), "upperLock pressed"},
    // nor does one that clicks, and slips as it lets go;
    {"ak", tutorial_attach, {1}, "selector", kSlips, ""},
    {"fnfal", tutorial_detach, {1}, "takedownLever", kSlips, ""},
    {"PPSh41", tutorial_detach, {1}, "upperLock", kSlips, ""},
    {"fnfal", tutorial_detach, {}, "gasPlug", kSlips, ""},
    // also when another finger does something meanwhile.
    {"ak", tutorial_attach, {}, "gasTube", whileOn("selector", kHolds), ""},
    // Nor does it hold a bolt back by the handle on which it lies.
    {"pkm", firing, {}, "trigger", whileSlippingOn("chargingHandle", {-5, 0}, kHolds), "9 fired"},
    {"m240", firing, {1}, "trigger", whileSlippingOn("chargingHandle", {-5, 0}, kHolds), "10 fired"},
    {"bar1918a2", firing, {1}, "trigger", whileSlippingOn("chargingHandle", {-5, 0}, kHolds), "7 fired"},
    // One that has meant to lift a receiver, and then to shut it, doesn't only slip on its catch.
    {"PPSh41", firing, {}, "upper", draws({0, 23}, {{0, -80}}), ""},
    {"ppk42", firing, {}, "lower", draws({0, -23}, {{0, 80}}), "lowerLock pressed"},
    {"pps43", firing, {}, "lower", draws({0, -23}, {{0, 80}}), "lowerRelease pressed"},
    // What it draws a way that doesn't go isn't moved by that.
    {"an94", firing, {1}, "selector", trembles({62, 23}), ""},
    {"m240", firing, {}, "dustCover", trembles({0, 100}), ""},
    // The hand that has taken a part out puts it back: a magazine also when it lets go half-way in.
    {"BerettaM9", firing, {}, "magazine", draws({98, -268}, {{-150, -200}, {25, -67}}), ""},
    {"mac11", firing, {}, "magazine", draws({-1, -148}, {{0, 0}}), ""},
    {"tt", tutorial_detach, {}, "magazine", draws({68, -209}, {{0, 0}}), "counts"},
    {"ak74m", firing, {}, "magazine", draws({300, -200}, {{400, 0}, {60, -40}}), ""},
    {"an94", firing, {}, "magazine", draws({67, -197}, {{5, -80}, {5, -77}}), ""},
    {"p90", firing, {}, "magazine", draws({-207, 184}, {{-320, 57}, {-80, 71}}), ""},
    {"pkm", tutorial_detach, {0, 4}, "box", draws({46, -293}, {{0, 0}}), "counts"},
    {"mp5", tutorial_detach, {2, 1}, "stock", draws({182, 0}, {{127, 0}}), ""},
    {"ak74m",
     tutorial_detach,
     {4},
     "boltCarrier",
     draws({-260, -46}, {{0, 0}}),
     "boltCarrier detached, hammer onAutoSear"},
    // A lesson wants it off.
    {"p90", tutorial_detach, {}, "magazine", draws({-242, 167}, {{0, 0}}), "magazine detached, counts"},
    // One that is pushed home stays there, though the hand comes back.
    {"svt40", tutorial_attach, {5}, "magazine", draws({-35, 168}, {{0, 0}}), "magazine attached, counts"},
    {"ak74m",
     firing,
     {},
     "magazine",
     afterDraw("magazine", {180, -240}, draws({-180, 240}, {{-90, 120}})),
     "",
     {180, -240}},
    // Nobody gets at what lies hidden in the frame, or under another part,
    {"ak74m", attaching, {}, "selector", kTaps, "", {-53, -27}},
    {"ak74m", tutorial_attach, {}, "selector", kHolds, "", {-53, -27}},
    {"mp5", firing, {}, "magazineCatch", kHolds, "", {12, 17}},
    {"pkm", firing, {}, "striker", draws({-3, 73}), "", {78, 6}},
    {"mauser98k", firing, {}, "cleaningRod", draws({139, 0}), "", {40, 11}},
    {"mac11", firing, {}, "bolt", draws({-134, 0}), "", {-133, -8}},
    // nor in a lesson at the neighbour of what can't be moved now.
    {"mp5", tutorial_attach, {1}, "chargingHandle", draws({92, 0}), "", {-40, -17}},
    // What shows in the frame, or lies on it, is taken all over.
    {"ak74m", firing, {}, "cleaningRod", draws({146, 0}), "cleaningRod detached", {-202, -3}},
    {"ak74m", tutorial_detach, {}, "cleaningRod", draws({168, 0}), "cleaningRod detached", {-45, -10}},
    {"mp5", detaching, {2, 2}, "grip", draws({6, -88}), "grip lifted", {58, 69}},
    {"mg42", firing, {}, "coverPin", draws({-4, 129}), "cover lifted"},
    {"ak", firing, {}, "cleaningRod", draws({169, -1}), "cleaningRod detached", {-246, -5}},
    {"an94", firing, {1}, "grip", draws({59, 11}), "gripLock open", {-1, 35}},
    {"mp5", tutorial_attach, {1}, "handguardPin", kHolds, "handguardPin detached", {6, -5}},
    // A hand on the stock doesn't mean the cleaning kit in there.
    {"ak74m", firing, {}, "stock", kHolds, ""},
    {"ak74m", firing, {}, "stock", kHolds, "", {-101, -57}},
    {"ak74m", firing, {}, "stock", draws({-151, 0}), ""},
    {"ak74m", firing, {}, "stock", draws({146, 0}), "", {-85, -17}},
    {"an94", firing, {}, "stock", draws({200, 0}), "stock folded", {135, 52}},
    {"dp27", firing, {4}, "magazine", draws({0, 100}), "moved", {6, -77}},
    {"ak74m", tutorial_detach, {1, 1}, "stock", kHolds, ""},
    // ... but where that is pressed by which it comes out, or everything is to come off.
    {"ak74m", firing, {}, "stock", kHolds, "cleaningKit comingOut", {-85, -17}},
    {"ak74m", detaching, {}, "stock", draws({172, 0}), "cleaningKit comingOut"},
    {"an94", detaching, {2, 1}, "cleaningRodRear", draws({-200, 0}), "stock unfolded", {-94, 16}},
    {"an94", detaching, {1}, "stock", draws({57, 30}), "cleaningKit comingOut", {-18, -20}},
    {"an94", firing, {3, 1}, "stock", draws({-138, 0}), "cleaningRodFront detached", {-106, 25}},
    {"dp27", firing, {4}, "triggerHousing", draws({182, 138}), "cleaningKit detached", {-133, -9}},
    // What ghosts lead is taken through all that lies over it, from beside it, and by what sits in it.
    {"ak74m", tutorial_detach, {}, "magazine", draws({121, -119}), "magazine detached, counts", {-62, 104}},
    {"ak74m", tutorial_attach, {0, 1}, "gasTubeLock", kTaps, "gasTubeLock locked, counts", {6, 38}},
    {"mp5", tutorial_detach, {}, "magazineCatch", draws({-78, -55}), "magazine detached, counts", {24, -18}},
    {"ak74m",
     tutorial_attach,
     {1, 1},
     "boltCarrier",
     draws({-167, 223}),
     "boltCarrier attached, counts",
     {-19, -47}},
    {"mac11", tutorial_detach, {}, "magazine", draws({-55, -20}), "magazine unlatched", {-23, 27}},
    {"mauser98k", tutorial_detach, {3, 3}, "safety", kTaps, "safety comingOff", {24, 6}},
    {"sten", tutorial_detach, {1}, "chargingHandle", kTaps, "chargingHandle pushedIn"},
    {"smle", tutorial_attach, {}, "boltHead", draws({-35, 9}), "boltHead turnedUp, counts", {-13, 24}},
    {"pp2000", tutorial_attach, {0, 1}, "slide", draws({85, -77}), "slide attached, counts"},
    {"m1928", tutorial_detach, {3, 1}, "trigger", draws({109, -5}), "gripFrame freed", {-11, 5}},
    {"ak107", tutorial_detach, {2, 1}, "cleaningRod", draws({150, 0}), "cleaningRod detached", {-89, 17}},
    {"mauser98k", tutorial_detach, {1, 1}, "floorplate", draws({0, -100}), "floorplate detached", {-23, 29}},
    {"oc14", tutorial_attach, {1}, "firingPin", draws({-100, 0}), "", {-1, 3}},
    {"m1909", tutorial_attach, {0, 2}, "rearPlateScrew", draws({-15, -109}), "moved", {-15, 13}},
    {"mp5", tutorial_detach, {2, 1}, "stock", draws({189, 0}), "stock detached", {444, -153}},
    // A large part that lies there is taken all over, and a safety though a ghost goes over it.
    {"mp5", tutorial_detach, {2, 1}, "stock", draws({184, 0}), "stock detached", {80, -41}},
    {"sks", tutorial_detach, {3, 1}, "cleaningKit", draws({-95, -104}), "cleaningKit attached", {-8, 1}},
    {"pkm", tutorial_detach, {2, 1}, "safety", draws({60, 60}), "safety on", {-1, 8}},
    {"svd", tutorial_detach, {2}, "safety", draws({-150, 0}), "telescope detached, counts", {-1, 11}},
    // Without a lesson what sits in a loose part comes out of it, and brings that along only to its place.
    {"mp5", attaching, {2}, "bolt", draws({-143, -1}), "bolt detached", {27, 6}},
    {"p38", attaching, {1}, "barrel", draws({-108, -58}), ""},
    {"deagle",
     tutorial_attach,
     {0, 1},
     "piston",
     afterDraw("piston", {0, -33}, draws({-52, -1})),
     "piston detached"},
    // ... and what stays in there takes it along.
    {"mac11", firing, {6}, "shoulderPiece", draws({-69, -7}, {{0, 0}}), "stock attached", {-9, 36}},
    // What carries a trigger comes off by that, and is carried on the table; but who tries to fire moves
    // nothing.
    {"pp91kedr", detaching, {5, 1}, "trigger", draws({-57, -4}), "triggerGroup lifted"},
    {"svd", firing, {9, 3}, "triggerGroup", draws({-100, -100}), "moved", {-6, -18}},
    {"m4a1", firing, {4}, "trigger", draws({0, 100}), ""},
    // Who just misses a trigger that is ready pulls it, but not from what doesn't carry it, nor in a lesson.
    {"mp5", detaching, {2, 2}, "trigger", kTaps, "hammer down", {-20, -26}},
    {"pp2000", attaching, {2}, "magazineCatch", kTaps, "hammer down", {17, 5}},
    {"pkm", detaching, {1}, "boltCarrier", kTaps, "", {36, -13}},
    {"svt40", tutorial_detach, {4, 1}, "triggerGroup", kHolds, "", {-6, -15}},
    {"ppk", firing, {1}, "trigger", drawsByFinger({0, 0}), "", {-27, -8}},
    {"mp5", attaching, {4}, "grip", kClicksTwice, "hammer down", {-37, 20}},
    // The body of a part stands for the catch that gives to a pull, and for no other.
    {"svt40", firing, {}, "cleaningRod", draws({290, 51}, {{0, 0}}), "cleaningRod detached"},
    {"nambu14", firing, {}, "guard", draws({66, -113}), ""},
    {"PPSh41", firing, {}, "upper", draws({-37, 78}), ""},
    {"svt40", tutorial_detach, {}, "cleaningRod", draws({218, 1}), ""},
    {"pps43", tutorial_detach, {2}, "lower", draws({97, 13}), "lowerRelease pressed"},
    {"pp2000", firing, {}, "chargingHandle", draws({-36, 43}), "", {-31, 15}},
    {"ak74m", firing, {1}, "recoilSpring", drawsByFinger({64, 119}), "cover detached"},
    // A catch gives to who draws at what it holds.
    {"coltsaa", firing, {}, "basePin", draws({158, 0}), "basePin detached"},
    {"coltsaa", firing, {}, "pinLatch", draws({106, 106}), "basePin detached"},
    {"coltsaa", firing, {}, "pinLatch", draws({0, -151}), ""},
    {"coltsaa", firing, {}, "pinLatch", draws({4, 0}), ""},
    {"pp2000", firing, {}, "receiverLock", drawsByFinger({-62, -10}), "receiver released"},
    {"svt40", tutorial_detach, {4, 1}, "groupButton", draws({-84, -209}, {{-1, -15}}), "groupButton pressed"},
    // A pull takes what can follow it: the bolt under its safety, but nothing that is held or lies under
    // the frame.
    {"mauser98k", firing, {}, "safety", draws({7, 135}), "bolt drawn"},
    {"p90", firing, {}, "receiver", draws({109, 0}), ""},
    {"bhp", firing, {}, "safety", draws({63, -5}), ""},
    {"uzi", detaching, {4, 1}, "magazineCatch", draws({34, -60}), ""},
    {"pp2000", detaching, {}, "stockRoot", draws({-144, 0}), "", {281, 70}},
    {"p08", attaching, {3}, "cover", draws({-139, 0}), "takedownLever open", {-37, 4}},
    {"dp27", detaching, {9, 1}, "leftLeg", draws({7, -59}), "leftLeg spread"},
    {"fg42", firing, {}, "rightLeg", draws({85, 9}), "", {-61, -7}},
    {"apb", detaching, {1, 1}, "safety", draws({78, -27}), "safety automatic"},
    {"pm", firing, {}, "safety", draws({55, -25}), "safety single"},
    {"scar", attaching, {4}, "selector", draws({25, 7}), "selector safe"},
    {"mac11", detaching, {4}, "selector", trembles({-56, -6}), "safety on"},
    {"uzi", firing, {}, "selector", trembles({55, -106}), "selector safe"},
    {"mg42", firing, {}, "leftLeg", draws({75, -41}), "bipodClamp detached"},
    {"af", firing, {}, "guardScrew", draws({-4, -62}), "", {7, 7}},
    {"rpg7", firing, {}, "frontSight", draws({-86, -1}), ""},
    // It has to go some way first, and a part that has followed it is meant itself.
    {"nambu14", firing, {}, "bolt", draws({133, 1}), "cartridge 1"},
    {"c96", firing, {}, "hammer", draws({88, -47}), "hammer cocked"},
    {"pps43", firing, {}, "lowerRelease", draws({204, -1}), "lowerRelease pressed"},
    {"famas", detaching, {3, 1}, "housingPin", draws({74, -5}), "housingPin closed", {3, -4}},
    // In a lesson it takes nothing that nobody has asked for.
    {"BerettaM9", tutorial_detach, {}, "safety", draws({59, 18}), ""},
    {"BerettaM9", tutorial_detach, {3}, "safety", draws({53, 31}), ""},
    {"p08", tutorial_detach, {2}, "barrel", draws({50, 0}), "takedownLever open"},
    // What it only tries there goes back, if it hasn't drawn that all the way.
    {"m240", tutorial_detach, {}, "chargingHandle", draws({-85, 0}), "cartridge 1, dustCover open"},
    {"m240", tutorial_detach, {}, "butt", draws({-45, 0}), ""},
    {"fg42", tutorial_detach, {}, "chargingHandle", draws({-80, 0}), ""},
    // Of a double click on a lever one is enough, unless that has three places; on a trigger each counts.
    {"mp5", firing, {1}, "selector", kClicksTwice, "selector safe"},
    {"vss", firing, {}, "fireButton", kClicksTwice, "fireButton automatic"},
    {"ak74m", firing, {}, "selector", kClicksTwice, "selector single"},
    {"ak12", detaching, {3, 1}, "selector", kClicksTwice, "selector single"},
    {"l85a2", firing, {}, "rearPin", kClicksTwice, ""},
    {"pp2000", attaching, {1}, "selector", afterDraw("selector", {3, 55}, kTaps), ""},
    {"mp5", attaching, {1, 1}, "chargingHandle", afterClickOn("chargingHandle", draws({92, 0})), "moved"},
    {"aug",
     firing,
     {4, 1},
     "barrelLock",
     afterDraw("frontGrip", {83, -43}, kClicksTwice),
     "barrel unlatched, barrelLock pressed"},
    {"p38", firing, {1}, "trigger", kClicksTwice, "2 fired"},
    {"BerettaM9",
     firing,
     {1},
     "magazine",
     afterClickOn("trigger", draws({98, -268})),
     "magazine detached, 1 fired"},
    {"spas12", firing, {1}, "safetyAuto", kTaps, "safetyAuto open"},
    // What the mouse has pressed stays so for the part that it frees.
    {"mauser98k", tutorial_detach, {1, 3}, "boltStop", kClicksTwice, "boltStop open"},
    {"vector", firing, {}, "slideStop", kClicksTwice, "holdOpenButton pressed, slideStop raised"},
    {"mauser98k",
     tutorial_detach,
     {1, 3},
     "bolt",
     afterClickOn("boltStop", draws({-100, 0})),
     "bolt detached, counts"},
    {"glock17", firing, {}, "slideLock", afterClickOn("slideLock", draws({0, -51})), "slide onRails"},
    {"sten", firing, {5}, "bolt", afterClickOn("trigger", draws({-66, 273})), "trigger pulled"},
    {"bhp",
     tutorial_detach,
     {2},
     "safety",
     afterDraw("slide", {121, 0}, trembles({-5, -59})),
     "safety safe, slide notched"},
    {"mp40", tutorial_attach, {2, 1}, "trigger", kTaps, "receiver turning, trigger pulled", {-6, 9}},
    // ... until that is pushed home, or a finger comes down. The click itself frees nothing.
    {"mauser98k", tutorial_detach, {1, 3}, "bolt", afterClickOn("boltStop", draws({100, 0})), "bolt turning"},
    {"mauser98k", tutorial_detach, {1, 3}, "floorplate", afterClickOn("boltStop", drawsByFinger({0, 0})), ""},
    {"glock17", firing, {}, "slide", afterClickOn("slideLock", draws({-129, 0}, {{0, 0}})), ""},
    {"mauser98k", tutorial_detach, {1, 3}, "boltStop", drawsByFinger({0, 0}), ""},
    // Nor does a slide stay drawn by which a step was done.
    {"bhp",
     tutorial_detach,
     {1},
     "safety",
     afterDraw("slide", {121, 0}, kTaps),
     "cartridge 2, hammer cocked, safety safe, counts"},
    // One finger takes nothing that another one holds.
    {"m82", tutorial_detach, {}, "magazine", whileOn("magazine", draws({121, -39})), ""},
    {"mauser98k", firing, {}, "safety", whileOn("bolt", draws({7, 135})), ""},
    {"bhp", tutorial_detach, {2, 3}, "slideStop", whileOn("barrel", draws({295, -37})), "moved"},
    // On a catch it doesn't free what another one puts in, and elsewhere it lets no catch out.
    {"ppk",
     firing,
     {2},
     "magazine",
     whileOn("magazineCatch", draws({-226, -117}, {{-226, -17}})),
     "magazine attached"},
    {"m1928", firing, {}, "stockButton", whileOn("trigger", kHolds), "stockButton pressed"},
    // What was freed before it leaves to another one.
    {"pps43",
     firing,
     {},
     "lower",
     afterClickOn("lowerRelease", whileOn("lower", draws({97, 13}))),
     "bolt uncovered, lower open"},
    // ... but not to a mere tap of that.
    {"m1911a1",
     firing,
     {},
     "magazine",
     whileFreedBy("magazineCatch", {100, -280}, kTaps),
     "magazine detached"},
    {"ppk", firing, {}, "magazine", whileFreedBy("magazineCatch", {100, -280}, kTaps), "magazine detached"},
    {"PYa", firing, {}, "magazine", whileFreedBy("magazineCatch", {40, -280}, kTaps), "magazine detached"},
    // With x-ray on it takes what lies outside, or is seen in another part, but nothing that stays in the
    // frame.
    {"pp2000", firing, {}, "selector", xrayed(draws({-48, 37})), "selector safe"},
    {"ak74m", firing, {}, "stock", xrayed(kHolds), "cleaningKit comingOut"},
    {"an94", firing, {}, "stock", xrayed(kHolds), ""},
    // A tap does what ghosts show of a lid, a lever or a button,
    {"m240", tutorial_detach, {}, "cover", kTaps, "cover lifted"},
    {"glock17", tutorial_detach, {2, 1}, "slideLock", kTaps, "slide onRails"},
    {"mauser98k",
     tutorial_detach,
     {1, 1},
     "floorplateCatch",
     kTaps,
     "floorplate unlatched, floorplateCatch pressed"},
    {"webley4", tutorial_detach, {}, "barrelLock", kTaps, "barrel open"},
    {"nambu14", tutorial_detach, {2, 1}, "magazineCatch", kTaps, "guard unlatched", {-8, 22}},
    {"ak12", tutorial_detach, {3}, "coverLock", kTaps, "coverLock open"},
    {"gsh18", tutorial_detach, {1, 1}, "trigger", kTaps, "moved, counts"},
    {"gsh18", tutorial_detach, {1, 1}, "trigger", kClicksTwice, "trigger pulled, counts"},
    // but draws nothing, and works nothing out.
    {"mauser98k", tutorial_detach, {}, "bolt", kTaps, ""},
    {"pkm", tutorial_detach, {0, 1}, "belt", kTaps, ""},
    {"mac11", tutorial_detach, {3, 2}, "bolt", kTaps, ""},
    {"mauser98k", tutorial_detach, {2}, "striker", kTaps, "safety middle"},
    {"nambu14", firing, {}, "cap", kTaps, ""},
    {"ak12", attaching, {4, 1}, "muzzleBrake", kClicksTwice, ""},
    {"glock17", firing, {}, "slideLock", kTaps, "moved"},
    {"webley4", tutorial_detach, {0, 2}, "round", kTaps, ""},
    {"m1911a1", tutorial_detach, {2}, "bushing", kTaps, ""},
    {"svt40", tutorial_attach, {0, 2}, "groupFlap", kTaps, ""},
    {"ak74m", tutorial_detach, {}, "selector", kHolds, ""},
    {"uzi", tutorial_detach, {2}, "trigger", kHolds, "bolt attached"},
    {"sig516", tutorial_attach, {4, 1}, "gasPlug", kHolds, ""},
    // Let go on its way in a part goes home: also right over its seat, and held by its end.
    {"ak74m", tutorial_attach, {}, "gasTube", draws({-147, 103}), "gasTube attached"},
    {"mac11", tutorial_attach, {1}, "bolt", draws({26, 326}), "bolt attached"},
    {"mp5", tutorial_attach, {}, "handguard", drawsByFinger({127, -234}), "handguard attached"},
    {"mp5", tutorial_attach, {3}, "grip", drawsByFinger({-247, -181}), "grip attached"},
    {"p90", tutorial_attach, {1}, "bolt", drawsByFinger({-68, 154}), "bolt attached, counts"},
    {"svt40", firing, {}, "bayonet", drawsByFinger({56, -176}), "bayonet attached"},
    // ... drawn straight onto its ghost from where it lay beyond that; or as it lay, or by the point that the
    // hand holds, where it turns in that, or on its way home.
    {"scar", tutorial_attach, {2}, "boltCarrier", draws({-468, 142}), "boltCarrier attached"},
    {"l85a2", tutorial_attach, {2}, "boltCarrier", draws({-394, 110}), "boltCarrier attached"},
    {"m240", tutorial_attach, {0, 1}, "cover", draws({36, -52}), "cover lifted"},
    {"win1873", tutorial_attach, {3, 2}, "lever", draws({-408, 109}), "lever open"},
    // Not so a bolt that something else moves, or a tray that stays open.
    {"mac11", tutorial_attach, {1}, "bolt", drawsByFinger({-130, 300}), "bolt onSear"},
    {"m240", tutorial_attach, {2}, "boltCarrier", draws({-127, -238}), "boltCarrier onSear, counts"},
    {"mg42", tutorial_attach, {2}, "feedTray", trembles({3, -96}), "feedTray lifted"},
    // What is let go beside its place, or drawn away from it, stays off.
    {"mp5", firing, {}, "gripPin", draws({0, 162}, {{0, 32}}), "gripPin detached"},
    {"rpg7",
     tutorial_detach,
     {0, 1},
     "grip",
     draws({-15, -267}, {{0, 0}}),
     "grip detached, hammer cocked, counts"},
    {"l85a2",
     tutorial_attach,
     {2, 2},
     "chargingHandle",
     draws({5, 177}, {{0, 0}}),
     "chargingHandle detached"},
    {"mauser98k", firing, {}, "bayonet", draws({293, -138}), "moved"},
    {"ak74m", firing, {}, "magazine", draws({231, -227}, {{350, -106}, {110, -108}}), "magazine detached"},
    {"ak74m", firing, {}, "magazine", draws({50, -153}, {{-6, -85}, {6, -75}}), "magazine detached"},
    {"BerettaM9",
     firing,
     {},
     "magazine",
     afterDraw("magazine", {64, -174}, draws({-66, 24})),
     "magazine detached",
     {64, -174}},
    {"mp5", tutorial_attach, {2, 1}, "recoilSpring", drawsByFinger({-58, 116}), "moved"},
    {"mauser98k", tutorial_attach, {0, 2}, "sleeve", draws({7, -4}), ""},
    {"ak74m", firing, {}, "opticalSight", drawsByFinger({51, -124}), "moved"},
    {"nambu14", tutorial_attach, {0, 4}, "bolt", drawsByFinger({168, -32}), "moved"},
    {"mp5", tutorial_attach, {1}, "lockingPiece", draws({-218, 306}, {{0, 0}}), ""},
    // One that is only moved aside doesn't go on by that, however near its place it lies: let go there, or in
    // the hand, where a lesson has no use for it.
    {"c96", tutorial_attach, {}, "firingPin", draws({36, 0}), "moved"},
    {"stg44", tutorial_attach, {}, "recoilSpring", draws({0, -36}), ""},
    {"pb", tutorial_attach, {}, "magazine", draws({0, 36}), ""},
    {"vss", tutorial_attach, {}, "handguard", draws({-36, 0}), ""},
    // Of several places it goes into the one over which it is seen.
    {"rpg7", tutorial_attach, {0, 1}, "screw2", draws({208, 67}), "screw2 attached"},
    {"rpg7", tutorial_attach, {0, 2}, "screw3", draws({318, 80}), "screw0 attached"},
    {"rpg7", tutorial_attach, {0, 3}, "screw0", draws({171, 54}), "screw0 attached"},
    {"rpg7",
     tutorial_detach,
     {2, 2},
     "screw2",
     draws({-53, 254}, {{3, 47}}),
     "screw1 attached, screw2 detached"},
    // Let go clearly on its way out it comes off; before that it stays, or goes back.
    {"mg42", firing, {}, "bipodClamp", draws({8, -39}), "bipodClamp detached"},
    {"BerettaM9", firing, {}, "magazine", draws({49, -134}, {{25, -67}}), "magazine unlatched"},
    {"pkm", tutorial_detach, {3}, "boltCarrier", drawsByFinger({-124, 66}), "boltCarrier detached"},
    {"sten", tutorial_detach, {2, 2}, "recoilSpring", draws({-84, 0}), "recoilSpring detached, counts"},
    {"pkm", tutorial_detach, {3}, "boltCarrier", draws({-140, 0}), "boltCarrier onSear"},
    {"pkm", tutorial_detach, {3}, "boltCarrier", draws({-95, 0}), "moved"},
    {"vss", firing, {}, "magazineCatch", drawsByFinger({72, -38}), "magazine detached"},
    {"vss", firing, {}, "magazineCatch", draws({81, 0}), "magazine unlatched"},
    {"mp5", tutorial_detach, {3, 1}, "boltCarrier", draws({91, 0}), "boltCarrier comingOut"},
    {"mp5", tutorial_detach, {2, 3}, "grip", draws({-22, -40}), "grip lifted"},
    {"mp5", tutorial_detach, {3, 1}, "boltCarrier", draws({182, 0}, {{91, 0}}), "moved"},
    {"scar", tutorial_detach, {3, 3}, "boltCarrier", draws({-49, 0}), ""},
    {"mauser98k", tutorial_detach, {3, 3}, "safety", drawsByFinger({95, 62}), ""},
    {"mauser98k", tutorial_detach, {3, 3}, "safety", draws({30, 0}), "safety comingOff"},
    {"m240", firing, {}, "dustCover", draws({0, -30}, {{0, -20}}), ""},
    {"mp5", tutorial_detach, {1}, "chargingHandle", draws({-39, 226}, {{6, 39}}), "hammer cocked"},
    {"pkm", tutorial_attach, {2}, "feedTray", drawsByFinger({-40, -53}), "moved"},
    {"svt40", firing, {}, "opticalSight", draws({-68, 0}), ""},
    {"svt40", tutorial_detach, {3}, "boltCarrier", draws({5, 139}, {{4, 97}}), "moved"},
    {"mac11", tutorial_detach, {1}, "bolt", draws({-57, 0}), "bolt onSear, counts"},
    {"sten", firing, {}, "bolt", draws({-131, 0}, {{-60, 60}}), "bolt onSear"},
    {"uzi", tutorial_detach, {2, 1}, "bolt", draws({-179, 0}, {{-81, 0}}), "bolt attached"},
    {"uzi",
     tutorial_detach,
     {3, 1},
     "barrel",
     draws({-180, 0}, {{-158, 0}, {-160, 0}}),
     "barrel detached, counts"},
    {"uzi", tutorial_detach, {3, 1}, "barrel", draws({-180, 0}, {{-145, 0}, {-147, 0}}), "barrel unseated"},
    {"ak12", tutorial_detach, {2}, "buttPad", draws({0, -38}, {{0, -32}}), ""},
    {"scar", tutorial_detach, {2, 1}, "lower", draws({-80, -10}), "lower tipping"},
    {"pkm", tutorial_detach, {1, 1}, "cleaningKit", kHolds, "cleaningKit comingOut"},
    // A pull aslant takes off what a straight one would, and nothing that has to be turned or pushed first.
    {"ak74m", firing, {}, "magazine", drawsByFinger({148, -44}), "magazine detached"},
    {"ak74m", firing, {}, "magazineCatch", draws({122, 0}, {{0, 0}}), "magazine hanging"},
    {"ak74m", firing, {}, "magazineCatch", draws({122, 0}, {{122, 60}}), "magazine detached"},
    {"c96", firing, {1}, "gripLock", drawsByFinger({49, 102}), "grip unlatched, gripLock pressed"},
    {"mg42", firing, {}, "cover", draws({-15, -69}), ""},
    {"m240", tutorial_detach, {8, 1}, "cover", draws({0, 20}), "cover detached"},
    {"ak74m", firing, {}, "cover", draws({-84, -123}, {{0, 0}}), "cover lifted"},
    {"pp91kedr", firing, {}, "cover", draws({-7, 127}), ""},
    {"an94", firing, {1}, "muzzleBrake", draws({-13, -11}, {{2, -8}}), ""},
    {"sten", tutorial_detach, {2, 1}, "endCap", draws({149, 0}), ""},
    {"sr3m", tutorial_detach, {5}, "striker", draws({-4, 175}), ""},
    {"uzi", tutorial_detach, {2, 2}, "bolt", drawsByFinger({119, 63}), "bolt onSear"},
    {"ak74m", firing, {1}, "recoilSpring", draws({200, 0}, {{200, -150}, {0, 0}}), ""},
    {"ak74m", tutorial_detach, {5, 1}, "gasTube", draws({4, 82}, {{2, 41}}), ""},
    {"ppk", tutorial_detach, {2, 1}, "slide", draws({121, 0}, {{61, 0}}), ""},
    {"PPSh41", tutorial_detach, {3}, "bolt", drawsByFinger({127, 68}), "bolt detached, counts"},
    {"mauser98k", tutorial_detach, {3, 3}, "safety", drawsByFinger({102, 58}), "safety comingOff"},
    {"af", firing, {}, "bolt", drawsByFinger({-61, 114}), "cartridge 1, hammer cocked"},
    {"mg42", firing, {}, "butt", draws({14, 69}), ""},
    {"svt40", tutorial_detach, {5}, "ring", drawsByFinger({129, 69}), ""},
    {"pkm", firing, {}, "brush", drawsByFinger({146, 77}), ""},
    {"mauser98k", firing, {}, "bolt", draws({7, 136}), "bolt drawn"},
    // A lever goes on to where it has clearly been turned; what has slipped past a rest stays there.
    {"mp5", firing, {1}, "selector", drawsByFinger({-95, -5}), "selector safe"},
    {"mac11", firing, {}, "upper", drawsByFinger({-37, 48}), ""},
    {"svd", tutorial_detach, {7}, "safety", draws({3, -93}, {{57, -11}, {55, -8}}), "safety safe"},
    {"svd", tutorial_detach, {7}, "safety", draws({150, 260}), "safety safe"},
    {"win1873", tutorial_detach, {0, 1}, "lever", draws({73, 6}, {{32, 26}, {-21, -36}}), ""},
    {"win1873",
     tutorial_detach,
     {2, 2},
     "lever",
     afterDraw("lever", {-170, 60}, draws({90, -95}, {{160, -100}, {160, -250}})),
     "lever detached",
     {-165, 55}},
    {"sks", firing, {}, "bayonet", draws({158, 11}), "bayonet between"},
    {"mac11", tutorial_detach, {4, 1}, "stock", draws({205, 0}), "stock sliding, stockButton out"},
    {"mosin", firing, {1}, "cockingPiece", draws({-366, 0}, {{-366, 150}, {0, 0}}), "cockingPiece safety"},
    // It goes the way it is pushed: not against its stop, nor back by a second push. A tap takes it on.
    {"mossberg500", firing, {}, "safety", draws({-40, 0}), "safety on"},
    {"mossberg500", firing, {}, "safety", draws({40, 0}), ""},
    {"mossberg500", firing, {}, "safety", afterDraw("safety", {-40, 0}, draws({-40, 0})), "safety on"},
    {"mossberg500", firing, {}, "safety", kTaps, "safety on"},
    {"famas", firing, {}, "burstSelector", draws({40, 0}), "burstSelector burst"},
    {"famas", firing, {}, "burstSelector", draws({-40, 0}), ""},
    {"famas", firing, {}, "burstSelector", kTaps, "burstSelector burst"},
    {"mp40", tutorial_detach, {2}, "receiverLock", draws({0, 40}), ""},
    {"mp40",
     tutorial_detach,
     {2},
     "receiverLock",
     afterDraw("receiverLock", {0, -40}, draws({0, -40})),
     "receiverLock open"},
    {"mp40", tutorial_detach, {2}, "receiverLock", kTaps, "receiverLock open"},
    {"spas12", firing, {}, "safetyAuto", draws({-40, 0}), "safetyAuto open"},
    {"spas12", firing, {}, "safetyAuto", draws({40, 0}), ""},
    {"svt40", tutorial_detach, {4}, "groupFlap", draws({0, 40}), "groupFlap open"},
    {"svt40", tutorial_detach, {4}, "groupFlap", draws({0, -40}), ""},
    {"svt40", tutorial_detach, {4}, "groupFlap", kTaps, "groupFlap open"},
    {"win1873", firing, {}, "leverLock", draws({-40, 0}), "leverLock engaged"},
    {"win1873", firing, {}, "leverLock", draws({40, 0}), ""},
    {"p38", tutorial_detach, {3}, "lockingBlock", draws({0, -40}), "lockingBlock open"},
    {"p38", tutorial_detach, {3}, "lockingBlock", draws({0, 40}), ""},
    {"tt", firing, {0, 0, true}, "slideStopClip", draws({-40, 0}), "slideStopClip open"},
    {"tt", firing, {0, 0, true}, "slideStopClip", draws({40, 0}), ""},
    {"tt", firing, {0, 0, true}, "slideStopClip", kTaps, "slideStopClip open"},
    {"pkm", firing, {}, "ramrodLatch", draws({40, 0}), "ramrodLatch on"},
    {"pkm", firing, {}, "ramrodLatch", draws({-40, 0}), ""},
    {"pkm", firing, {}, "gasKey", draws({0, 40}), "gasKey strongly"},
    {"pkm", firing, {}, "gasKey", draws({0, -40}), "gasKey weakly"},
    {"bar1918a2", firing, {}, "leftLeg", draws({100, 60}), "leftLeg folded"},
    {"bar1918a2", firing, {}, "leftLeg", draws({0, -100}), ""},
    // One that is pushed over straight goes on by one place for each grab, and never back by that push.
    {"ppk42", firing, {}, "selector", draws({0, -100}), "selector single"},
    {"ppk42", firing, {}, "selector", draws({100, 0}), "selector single"},
    {"ppk42", firing, {}, "selector", afterDraw("selector", {0, -100}, draws({0, -100})), "selector single"},
    {"vz58", firing, {}, "selector", draws({0, -100}), "selector safe"},
    {"vz58", firing, {}, "selector", draws({-100, 0}), "selector safe"},
    {"m4a1", firing, {}, "selector", draws({0, 100}), "selector single"},
    {"m4a1", firing, {}, "selector", draws({-100, 0}), "selector single"},
    // Nobody gets at what lies behind the wall under it.
    {"mac11", firing, {0, 0, true}, "selector", draws({100, 0}), ""},
    // What comes out towards the eye is drawn out any way.
    {"BenelliM4", tutorial_detach, {2, 1}, "chargingHandle", draws({100, 0}), "chargingHandle detached"},
    {"BenelliM4", tutorial_detach, {2, 1}, "chargingHandle", draws({-100, 0}), "chargingHandle detached"},
    {"BenelliM4", tutorial_detach, {2, 1}, "chargingHandle", draws({0, -100}), "chargingHandle detached"},
    // A press unscrews nothing that holds something else.
    {"ppk42", firing, {4}, "boltTube", kHolds, ""},
};

std::string HandsLine::told() const {
    static constexpr const char* kModes[] = {"attaching", "detaching",       "detaching_attaching",
                                             "firing",    "tutorial_attach", "tutorial_detach"};
    std::string text = std::string(weapon) + ", " + kModes[static_cast<int>(mode)] + ", after " +
                       std::to_string(after.steps) + " steps and " + std::to_string(after.moves) + " moves: ";
    if (does.isXray) text += "x-rayed, ";
    if (does.clickedBefore) {
        text += does.drawnBefore == Vec2(0) ? "after a click on " : "after a pull at ";
        text += does.clickedBefore + std::string(", ");
    }
    if (does.held) text += "while another finger is on " + std::string(does.held) + ", ";
    text += (does.isFinger ? "a finger on " : "the mouse on ") + std::string(part);
    if (beside != Vec2(0)) text += ", " + toText(beside.x) + ' ' + toText(beside.y) + " from its middle,";
    return text + ' ' + does.told;
}

// Where that line stands in this file, and what the comment over it says. One that begins small, or with
// dots, goes on with the one before.
struct Written {
    int row = 0;
    std::string comment = {};
};
Written findWritten(const HandsLine& line) {
    const auto isSame = [&](const HandsLine& other) { return std::string(other.weapon) == line.weapon; };
    auto left = std::count_if(kHands.data(), &line, isSame);
    std::istringstream source(readFile(programFile(__FILE__)).value_or(""));
    Written found;
    for (std::string text; std::getline(source, text);) {
        ++found.row;
        const std::string_view comes = "    // ";
        if (text.starts_with("    {\"" + std::string(line.weapon) + "\",") && left-- == 0) return found;
        if (!text.starts_with(comes)) continue;
        const std::string said = text.substr(comes.size());
        if (std::isupper(static_cast<unsigned char>(said.front()))) found.comment.clear();
        found.comment += (found.comment.empty() ? "" : " ") + said;
    }
    return {};
}

// How the game stands.
class Moment {
public:
    explicit Moment(const GameController& game)
        : shots(countShots(game.object->scene())),
          steps(game.progress_step),
          penalty(game.penalty),
          isOver(game.gameState == GameController::game_over) {
        for (const DetailController* part : game.details) {
            if (!part->object->isActive() || part == game.rootDetail) continue;
            const Legs& way = part->way();
            const Leg* leg = way.isEmpty() ? nullptr : &way.current();
            parts[part->object->name] = {
                leg && !leg->name.empty() ? leg->name : std::to_string(part->standing()),
                leg && !leg->isLoose ? way.progress() : 0, part->object->localPosition()};
        }
    }
    // "magazine detached, counts": what has come to another leg, and what the game makes of that. "moved"
    // where the hand has only moved the part on which it pressed.
    std::string toldSince(const Moment& before, const std::string& pressed) const {
        constexpr float kFar = 0.3f;    // of its way,
        constexpr float kAway = 0.15f;  // or so many units
        std::string told;
        bool hasMovedIt = false;
        const auto add = [&told](const std::string& more) { told += (told.empty() ? "" : ", ") + more; };
        for (const auto& [name, is] : parts) {
            const auto was = before.parts.find(name);
            if (was == before.parts.end()) continue;
            const bool isMoved = std::abs(is.progress - was->second.progress) > kFar ||
                                 glm::distance(is.place, was->second.place) > kAway;
            if (is.leg != was->second.leg) add(name + ' ' + is.leg);
            hasMovedIt |= isMoved && name == pressed;
        }
        if (told.empty() && hasMovedIt) add("moved");
        if (shots > before.shots) add(std::to_string(shots - before.shots) + " fired");
        if (steps > before.steps) add("counts");
        if (penalty > before.penalty) add("costs time");
        if (isOver) add("over");
        return told;
    }

private:
    struct Part {
        std::string leg;
        float progress;
        Vec3 place;
    };
    std::map<std::string, Part> parts;
    int shots;
    int steps;
    float penalty;
    bool isOver;
};

// A finger, or the mouse; and the finger that is there already.
void pass(Scene& scene, Vec2 at, bool isFinger, Touch::Phase phase, std::optional<Vec2> other = {}) {
    if (isFinger) {
        if (other) input().touches = {{.fingerId = 1, .position = *other, .phase = Touch::stationary}};
        input().touches.push_back({.fingerId = other ? 2 : 1, .position = at, .phase = phase});
    } else {
        input().mousePosition = at;
        input().left = {phase == Touch::began, phase != Touch::ended, phase == Touch::ended};
    }
    scene.step();
    input().touches.clear();
    input().endFrame();
}

constexpr int kBetweenClicks = 8;
constexpr int kLookOn = 50;
constexpr int kBefore = 20;
void make(const HandDoes& it, Vec2 at, Scene& scene, int lookOn = kLookOn, std::optional<Vec2> other = {}) {
    input() = Input();
    input().handheld = it.isFinger;
    input().mousePosition = at;
    scene.step();
    if (other) pass(scene, *other, true, Touch::began);
    if (other) *other += it.heldSlips;
    for (int i = 0; i < kBefore && other && (it.heldSlips + it.heldGoes) != Vec2(0); ++i)
        pass(scene, *other, true, Touch::moved);
    for (int click = 0; click < it.clicks; ++click) {
        for (int i = 0; click > 0 && i < kBetweenClicks; ++i)
            scene.step();
        pass(scene, at, it.isFinger, Touch::began, other);
        for (int i = 0; i < it.rests; ++i)
            pass(scene, at, it.isFinger, Touch::stationary, other);
        for (const Vec2 place : it.places)
            pass(scene, at + place, it.isFinger, Touch::moved, other);
        pass(scene, it.places.empty() ? at : at + it.places.back(), it.isFinger, Touch::ended, other);
    }
    for (const Vec2 place : it.heldGoes == Vec2(0) ? std::vector<Vec2>() : draws(it.heldGoes).places)
        pass(scene, *other + place, true, Touch::moved);
    if (other) pass(scene, *other + it.heldGoes, true, Touch::ended);
    for (int i = 0; i < lookOn; ++i)
        scene.step();
}

// Bring the weapon there.
void playSome(Finger& finger, GameController& game, Stands wanted) {
    std::vector<TutorClip> clips = game.tutor_animation->clipsFor(!game.isAttachingGame());
    if (game.isFiringGame()) clips.insert(clips.begin(), game.tutor_animation->clipToFire());
    std::vector<TutorClip> moves;
    for (int step = 0; step <= wanted.steps && step < static_cast<int>(clips.size()); ++step) {
        std::vector<TutorClip> actions = clips[static_cast<size_t>(step)].actions();
        if (step == wanted.steps) actions.resize(static_cast<size_t>(wanted.moves));
        moves.insert(moves.end(), actions.begin(), actions.end());
    }
    finger.wait(30);
    for (const TutorClip& clip : moves) {
        EXPECT_EQ(finger.play(clip), "");
        finger.letGoOfAll();
        finger.wait(20);
    }
    if (wanted.isTurnedOver) game.FlipRootDetail();
    finger.waitForRest();
}

}  // namespace

TEST_P(WeaponTest, HandsAreUnderstood) {
    std::vector<const HandsLine*> lines;
    for (const HandsLine& line : kHands) {
        if (line.weapon == std::string(hints().weapon)) lines.push_back(&line);
    }
    const auto standing = [](const HandsLine* line) {
        return std::tuple(line->mode, line->after.steps, line->after.moves, line->after.isTurnedOver);
    };
    std::ranges::stable_sort(lines, {}, standing);
    const HandsLine* before = nullptr;  // with which the weapon was brought to where it is
    for (const HandsLine* each : lines) {
        const HandsLine& line = *each;
        if (!before || standing(&line) != standing(before)) {
            start(line.mode);
            playSome(*finger, *game, line.after);
        }
        before = &line;
        const auto middleOf = [&](const char* part) {
            return PartsInPicture(*scene).middleOf(*scene->find(part)->get<DetailController>());
        };
        const HandDoes& does = line.does;
        const std::optional<Vec2> middle = middleOf(line.part);
        const std::optional<Vec2> begin = does.clickedBefore ? middleOf(does.clickedBefore) : middle;
        const std::optional<Vec2> held = does.held ? middleOf(does.held) : std::nullopt;
        const auto attempt = [&] {
            if (does.isXray) game->ToggleTransparent();
            const Moment was(*game);
            if (does.clickedBefore)
                make(does.drawnBefore == Vec2(0) ? kTaps : draws(does.drawnBefore), *begin, *scene,
                     kBetweenClicks);
            make(does, *middle + line.beside, *scene, kLookOn, held);
            return Moment(*game).toldSince(was, line.part);
        };
        const bool isSeen = middle && begin && (held || !does.held);
        const std::string came = isSeen ? tryAside(attempt) : "it can't be seen";
        if (came == line.comes) continue;
        const Written written = findWritten(line);
        ADD_FAILURE_AT(__FILE__, written.row)
            << written.comment << "\n"
            << line.told() << "\n  comes to: " << came << "\n  and not to: " << line.comes;
        if (isSeen) attempt();
        leavePicture(scene->find(line.part)->get<DetailController>());
        before = nullptr;  // it stands otherwise now
    }
}

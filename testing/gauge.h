// Measures what a gunsmith would see in a weapon that is loaded and fires: whether cartridges lie where the
// bolt and the barrel hold them, pass what is in their way, and are struck; and whether something holds what
// is cocked.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

class FeedingEmmiter;
class NotchedHammer;

class Gauge {
public:
    explicit Gauge(const Scene& itsScene) : scene(itsScene), sight(itsScene.sight()) {}

    // After each step of the game.
    void measure();

    // What is wrong, and by how many millimetres or degrees at worst.
    std::map<std::string, std::string> faults() const;

private:
    struct Worst {
        float amount = 0;
        std::string where;
    };
    void note(const std::string& what, float amount, float allowed, const std::string& where = {});
    // Of the steps of a blow the one counts in which it is nearest.
    void noteGap(const std::string& what, float gap);
    void measureChambered(const FeedingEmmiter& cartridge);
    void measureOnBolt(const FeedingEmmiter& cartridge);
    void measureWay(const FeedingEmmiter& cartridge);
    void measureBlow(const Object& cartridge);
    void measureHammer(const Object& pin, const NotchedHammer& hammer, Vec3 backwards);
    // Something that is cocked wants to go on, each of its points in a direction of its own.
    using Way = std::function<Vec3(Vec3 point)>;
    void measureHeld(const Object& cocked, const Way& way);
    void measureSears();
    // How far what lies behind a thing's rear end is from that, which is cut away where it is hollow.
    float gapBehind(const Object& thing, Vec3 end, Vec3 backwards, const Object* wanted = nullptr) const;

    const Scene& scene;
    const Sight& sight;
    int steps = 0;
    struct Stillness {
        Vec3 position{0};
        Quat turn = kNoRotation;
        int steps = 0;
    };
    std::map<const Object*, Stillness> still;  // what is cocked
    std::map<const Object*, int> struckFor;    // steps since that cartridge was fired
    std::map<std::string, Worst> worst;
    std::map<std::string, float> gaps;
};

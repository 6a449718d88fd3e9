// Shows the widgets of a scene, and gives them the pointer: the mouse, or the first finger.
//
// The main loop calls, for each step: window.pollEvents, widgets.takePointer, scene.step; and for each
// picture: widgets.show.
#pragma once

#include <functional>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/scene/scene.h"
#include "engine/ui/painter.h"

class Rect;
class ScrollView;

class Widgets {
public:
    // `release` hears of each image that will not be shown any more (Renderer::release).
    explicit Widgets(std::function<void(const Image*)> release) : forget(std::move(release)) {}
    ~Widgets();
    Widgets(const Widgets&) = delete;
    Widgets& operator=(const Widgets&) = delete;

    // Let the topmost widget under the pointer have it. While a press belongs to a widget,
    // input().pointerTaken is set. Actions of buttons run in here. An Escape that closes something is taken
    // out of the input.
    void takePointer(Scene& scene);

    // Around each that is solid, as they are now: no press reaches what they cover. Pixels.
    static std::vector<Box> coveringOf(const Scene& scene);

    // The widgets as they are now, in the order to draw them. Valid until the next call.
    std::span<const Sheet> show(const Scene& scene);

private:
    static constexpr int kNone = -1;

    struct Node {
        Rect* rect = nullptr;
        int above = kNone;
        Place place;
        Vec4 clip{0};
        Vec4 ink{1};
        float opacity = 1;
        LookState state;
        bool isEnd = false;  // comes again after all that is in it
        bool isSolid() const;
    };

    void layOut(const Scene& scene);
    void layOut(const Object& object, int above);
    Node placed(const Object& object, Rect& rect, int above) const;
    int topmostAt(Vec2 point) const;
    int find(const Rect* rect) const;
    int foremostCloser() const;
    // Nothing is there but the scene, or what covers all of it.
    bool isBesideAll(Vec2 point) const;
    template <class Fits>
    int nearest(int from, Fits fits) const;

    void press(Vec2 point);
    void follow(Vec2 point);

    std::function<void(const Image*)> forget;
    std::vector<Node> nodes;
    Painter painter;

    // Widgets may go away at any time: these are only compared with the ones that are there.
    const Rect* hovered = nullptr;
    const Rect* held = nullptr;
    const Rect* scrolled = nullptr;
    bool isTaken = false;
    bool isScrolling = false;
    Vec2 pressedAt{0};
    Vec2 lastPoint{0};

    // Every image that was shown lately, and when last.
    struct Shown {
        SharedImage image;
        long when = 0;
    };
    std::unordered_map<const Image*, Shown> shown;
    long pictures = 0;
};

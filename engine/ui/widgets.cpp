/*
 * Flattens the tree of objects into `nodes`, a list in the order of drawing, and both draws and
 * finds what is under a point from that list. Later nodes lie in front, so painting runs forwards
 * and the search for a point runs backwards. takePointer() and show() each lay the list out anew.
 * Between them only bare pointers to widgets stay, and these count only once they match one in the
 * new list. press() chooses the widget and the scroll view of a press once, follow() moves them,
 * and the end of takePointer() lets go.
 */
#include "engine/ui/widgets.h"

#include <algorithm>
#include <utility>

#include "engine/platform/input.h"
#include "engine/ui/push_button.h"
#include "engine/ui/rect.h"
#include "engine/ui/scroll_view.h"

namespace {

// A press that moves by more than this scrolls; units.
constexpr float kDragStart = 10;
// Images not shown for so many pictures are let go.
constexpr long kKeptPictures = 120;

struct Pointer {
    Vec2 position{0};
    bool isDown = false;
    bool isHeld = false;
    bool isUp = false;
    bool isCancelled = false;
    bool canHover = false;
};

Pointer readPointer() {
    const Input& in = input();
    // As soon as there is a touch the mouse is not read, even if that touch belongs to another
    // finger than the first.
    if (in.touches.empty()) {
        return {in.mousePosition, in.left.down, in.left.held, in.left.up, in.left.cancelled, in.mousePresent};
    }
    for (const Touch& touch : in.touches) {
        if (touch.fingerId != 0) continue;
        // A cancelled touch sets isUp as well as isCancelled, so a click needs isUp without
        // isCancelled.
        const bool isOver = touch.phase == Touch::ended || touch.phase == Touch::cancelled;
        return {touch.position, touch.phase == Touch::began,     !isOver,
                isOver,         touch.phase == Touch::cancelled, false};
    }
    // Other fingers alone give a pointer that is neither held nor up: a press that was going on
    // ends without a click.
    return {};
}

// Both are a corner and a size. (0, 0, 100, 100) and (60, 20, 100, 50) share (60, 20, 40, 50).
// Where they don't meet, the size would turn negative and is raised to 0.
Vec4 common(Vec4 a, Vec4 b) {
    const Vec2 corner = glm::max(Vec2(a), Vec2(b));
    const Vec2 end = glm::min(Vec2(a) + Vec2(a.z, a.w), Vec2(b) + Vec2(b.z, b.w));
    return Vec4(corner, glm::max(end - corner, Vec2(0)));
}

}  // namespace

Widgets::~Widgets() {
    for (const auto& entry : shown)
        forget(entry.first);
}

// Builds on the finished node at `above`, so that one has to be in `nodes` already. Without one,
// the whole screen is what surrounds the widget.
Widgets::Node Widgets::placed(const Object& object, Rect& rect, int above) const {
    Node node;
    node.rect = &rect;
    node.above = above;
    node.place = {input().screen / 2.0f, canvasSize(), Vec2(pixelsPerUnit()), 0};
    node.clip = Vec4(0, 0, input().screen);
    node.ink = findColour("text").value_or(Vec4(1));
    if (above != kNone) {
        const Node& around = nodes[static_cast<size_t>(above)];
        node.place = around.place;
        node.clip = around.clip;
        node.ink = around.ink;
        node.opacity = around.opacity;
        // Only the node right inside a view narrows the clip; those further in inherit it. The
        // view keeps its own wider clip.
        if (dynamic_cast<const ScrollView*>(around.rect)) {
            const Vec2 size = around.place.extent * around.place.scale;
            node.clip = common(node.clip, Vec4(around.place.centre - size / 2.0f, size));
        }
    }
    const Vec2 around = node.place.extent;
    const Vec2 extent = rect.extentIn(around);
    const Vec2 anchor = anchorNamed(rect.anchor).value_or(Vec2(0));
    Place own;
    own.extent = extent;
    own.scale = node.place.scale * Vec2(object.localScale());
    own.degrees = node.place.degrees + object.localEuler().z;
    // First the point that the anchor names, then the middle.
    own.centre = node.place.toScreen(anchor * around + Vec2(object.localPosition()));
    // Starts from the centre set just above. With an anchor of (0.5, 0.5) in 1280 by 720, a
    // position of (-16, -16) and an extent of 200 by 48, the point is (624, 344) from the middle
    // and the widget's own middle (524, 320), at scale 1 and not turned.
    own.centre = own.toScreen(-anchor * extent);
    node.place = own;

    node.opacity *= rect.opacity;
    // A held widget looks held only while the pointer is on it, though it stays held when the
    // pointer slides off.
    node.state = {.isHovered = &rect == hovered, .isHeld = &rect == held && own.contains(lastPoint)};
    if (const auto look = rect.look(node.state); look && look->ink.a > 0) node.ink = look->ink;
    return node;
}

// The second node of a scroll view doesn't count. It comes after the content and would otherwise
// take the presses meant for it.
bool Widgets::Node::isSolid() const {
    return !isEnd && rect->enabled && rect->isSolid();
}

std::vector<Box> Widgets::coveringOf(const Scene& scene) {
    // A passing Widgets does the layout, as there is none to use in a static method. It shows no
    // image, so there is none to let go.
    Widgets widgets([](const Image*) {});
    widgets.layOut(scene);
    std::vector<Box> covering;
    for (const Node& node : widgets.nodes) {
        const Vec2 half = node.place.extent * node.place.scale / 2.0f;
        if (node.isSolid())
            covering.push_back({Vec3(node.place.centre - half, 0), Vec3(node.place.centre + half, 0)});
    }
    return covering;
}

void Widgets::layOut(const Scene& scene) {
    nodes.clear();
    for (const auto& object : scene.objects()) {
        if (!object->parent()) layOut(*object, kNone);
    }
}

// An inactive object leaves out all that is below it. An object without a Rect adds no node, and
// its children belong to the nearest Rect further up.
void Widgets::layOut(const Object& object, int above) {
    if (!object.activeSelf()) return;
    Rect* rect = object.get<Rect>();
    if (rect) {
        nodes.push_back(placed(object, *rect, above));
        above = static_cast<int>(nodes.size()) - 1;
    }
    for (const Object* child : object.allChildren())
        layOut(*child, above);
    // `above` is the view's own index here. The copy keeps its place and clip, so that show() can
    // draw the bar over the content.
    if (dynamic_cast<ScrollView*>(rect)) {
        nodes.push_back(nodes[static_cast<size_t>(above)]);
        nodes.back().isEnd = true;
    }
}

int Widgets::topmostAt(Vec2 point) const {
    for (int i = static_cast<int>(nodes.size()) - 1; i >= 0; --i) {
        const Node& node = nodes[static_cast<size_t>(i)];
        const Vec2 inClip = point - Vec2(node.clip);
        const bool isCut = inClip.x < 0 || inClip.y < 0 || inClip.x > node.clip.z || inClip.y > node.clip.w;
        if (node.isSolid() && !isCut && node.place.contains(point)) return i;
    }
    return kNone;
}

// Compares addresses and doesn't look into `rect`, which may be gone. A scroll view is found at
// its first node, not at its end.
int Widgets::find(const Rect* rect) const {
    for (size_t i = 0; rect && i < nodes.size(); ++i) {
        if (nodes[i].rect == rect) return static_cast<int>(i);
    }
    return kNone;
}

int Widgets::foremostCloser() const {
    for (int i = static_cast<int>(nodes.size()) - 1; i >= 0; --i) {
        const auto* button = dynamic_cast<const PushButton*>(nodes[static_cast<size_t>(i)].rect);
        if (button && button->closes) return i;
    }
    return kNone;
}

bool Widgets::isBesideAll(Vec2 point) const {
    const int top = topmostAt(point);
    if (top == kNone) return true;
    const Node& node = nodes[static_cast<size_t>(top)];
    // What can be scrolled is there to be looked at, however large it is.
    const bool isContent =
        node.above != kNone && dynamic_cast<const ScrollView*>(nodes[static_cast<size_t>(node.above)].rect);
    // A panel as large as the canvas that takes no press is only a backdrop, so a click on it
    // counts as beside; one that is smaller in either direction doesn't.
    return !isContent && node.rect->press() == Rect::Press::none &&
           glm::all(glm::greaterThanEqual(node.place.extent, canvasSize()));
}

// The node itself or the nearest one around it that fits.
template <class Fits>
int Widgets::nearest(int from, Fits fits) const {
    while (from != kNone && !fits(*nodes[static_cast<size_t>(from)].rect))
        from = nodes[static_cast<size_t>(from)].above;
    return from;
}

// Lays out first, as the scene may have changed since the last call. The pointers in `nodes` hold
// only until an action runs, which is why each letGo() is the last thing done.
void Widgets::takePointer(Scene& scene) {
    layOut(scene);
    for (Touch& touch : input().touches) {
        if (touch.phase == Touch::began) touch.isTaken = topmostAt(touch.position) != kNone;
    }
    const Pointer pointer = readPointer();
    const int closer = foremostCloser();
    if (closer != kNone && input().escape.down) {
        input().escape.down = false;
        return nodes[static_cast<size_t>(closer)].rect->letGo(true);
    }
    if (pointer.isDown) press(pointer.position);
    // Still true in the step of the release, so the scene doesn't get the end of a press that a
    // widget had.
    if (isTaken) {
        input().pointerTaken = true;
        follow(pointer.position);
    }

    const int top = topmostAt(pointer.position);
    const auto isPressable = [](const Rect& rect) { return rect.press() != Rect::Press::none; };
    const int over = nearest(top, isPressable);
    // While the pointer holds something, nothing else lights up.
    const bool isFree = !pointer.isHeld || (held && over == find(held));
    hovered = pointer.canHover && isFree && over != kNone ? nodes[static_cast<size_t>(over)].rect : nullptr;

    // A view that doesn't use the wheel passes it on to the next one around it.
    if (const float clicks = input().wheel; clicks != 0 && !pointer.isHeld) {
        const int view = nearest(top, [](const Rect& rect) {
            const auto* scrolling = dynamic_cast<const ScrollView*>(&rect);
            return scrolling && scrolling->usesWheel;
        });
        if (view != kNone) static_cast<ScrollView*>(nodes[static_cast<size_t>(view)].rect)->turnWheel(clicks);
    }
    // Only now, because follow() needs the point of the step before to know how far to drag.
    lastPoint = pointer.position;

    const bool isClickBeside = pointer.isUp && !pointer.isCancelled && isBesideAll(pressedAt) &&
                               glm::length(pointer.position - pressedAt) < kDragStart * pixelsPerUnit();
    if (closer != kNone && isClickBeside) {
        isTaken = isScrolling = false;
        return nodes[static_cast<size_t>(closer)].rect->letGo(true);
    }
    if (!isTaken || pointer.isHeld) return;
    isTaken = isScrolling = false;
    // `held` is emptied before the action runs. A widget that went away during the press isn't
    // found and gets nothing.
    const int let = find(std::exchange(held, nullptr));
    if (let == kNone) return;
    const Node& node = nodes[static_cast<size_t>(let)];
    const bool isClick = pointer.isUp && !pointer.isCancelled && node.place.contains(pointer.position);
    // The last thing here: what a button does may change every widget.
    node.rect->letGo(isClick);
}

// Button and view are chosen apart, so a press on a button in a list may still become scrolling. A
// solid panel without a use takes the press and leaves `held` empty.
void Widgets::press(Vec2 point) {
    const int top = topmostAt(point);
    isTaken = top != kNone;
    isScrolling = false;
    pressedAt = lastPoint = point;
    const int use = nearest(top, [](const Rect& rect) { return rect.press() != Rect::Press::none; });
    const int view = nearest(top, [](const Rect& rect) { return dynamic_cast<const ScrollView*>(&rect); });
    held = use == kNone ? nullptr : nodes[static_cast<size_t>(use)].rect;
    scrolled = view == kNone ? nullptr : nodes[static_cast<size_t>(view)].rect;
}

// The pointer moves while a widget has it.
void Widgets::follow(Vec2 point) {
    const int use = find(held);
    if (use == kNone) held = nullptr;
    if (const int at = find(scrolled); at != kNone) {
        const Node& node = nodes[static_cast<size_t>(at)];
        auto* view = static_cast<ScrollView*>(node.rect);
        // A firm widget keeps its press, so dragging it doesn't scroll the view around it.
        const bool isFirm = held && held->press() == Rect::Press::firm;
        const float way = glm::length((point - pressedAt) / node.place.scale);
        if (!isScrolling && !isFirm && way > kDragStart && view->canScroll()) {
            isScrolling = true;
            held = nullptr;
        }
        // Scrolling starts with the movement of this step alone: after two steps of 6 units the
        // way is 12, and only the second 6 scrolls.
        view->drag(isScrolling ? (point - lastPoint) / node.place.scale : Vec2(0));
    }
    // `held` is empty if the widget is gone or scrolling took over, so `use` is a valid index
    // here.
    if (held) {
        const Node& node = nodes[static_cast<size_t>(use)];
        node.rect->held(node.place.fromScreen(point));
    }
}

std::span<const Sheet> Widgets::show(const Scene& scene) {
    layOut(scene);
    painter.sheets.clear();
    painter.images.clear();
    for (const Node& node : nodes) {
        painter.place = node.place;
        painter.state = node.state;
        painter.ink = node.ink;
        painter.opacity = node.opacity;
        painter.clip = node.clip;
        if (node.isEnd) {
            static_cast<const ScrollView*>(node.rect)->paintBar(painter);
        } else if (node.rect->enabled) {
            node.rect->paint(painter);
        }
    }

    ++pictures;
    for (const SharedImage& image : painter.images)
        shown[image.get()] = {image, pictures};
    std::erase_if(shown, [&](const auto& entry) {
        // At picture 200, an image last shown in picture 79 goes and one from picture 80 stays.
        const bool isOld = entry.second.when < pictures - kKeptPictures;
        // Told before the entry is erased, while that entry still holds the image.
        if (isOld) forget(entry.first);
        return isOld;
    });
    return painter.sheets;
}

// A window onto something larger, moved by dragging and by the wheel.
#pragma once

#include "engine/ui/rect.h"

// Shows its first child, which may be larger than the view and scaled; what lies outside is cut off.
class ScrollView : public Rect {
public:
    FIELD(bool, usesWheel, true);

    void frameUpdate() override;

    bool isSolid() const override { return true; }
    // There is more to see than fits.
    bool canScroll() const;
    // The pointer moves it; to be called before each step while that lasts.
    void drag(Vec2 units);
    void turnWheel(float clicks);
    // From the top, or as far down as is needed to see all that reaches so many units down.
    void showDownTo(float units);
    // The bar that tells how far down the view is; goes over the content.
    void paintBar(Painter& painter) const;

private:
    const Rect* content() const;
    // How far the content can go, as its local positions at the left and lower end and at the right and upper
    // end.
    Vec4 range() const;
    void move(Vec2 units);

    Vec2 speed{0};           // units a second
    bool isDragged = false;  // since the last frame
};

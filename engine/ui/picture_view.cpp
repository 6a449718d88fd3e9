/*
 * Paints pictures on top of a widget's box. PictureView fits a named picture into its room and has
 * it drawn at that very pixel size, while RawPicture stretches a ready image over the whole
 * widget.
 */
#include "engine/ui/picture_view.h"

#include <algorithm>

#include "engine/ui/painter.h"

COMPONENT(PictureView);
COMPONENT(RawPicture);

void PictureView::check(const Complaint& report) {
    Rect::check(report);
    if (!anchorNamed(side)) report("a picture can't lie at the side '" + side + "'");
}

void PictureView::paint(Painter& painter) {
    Rect::paint(painter);
    if (picture) paint(painter, *picture);
}

void PictureView::paint(Painter& painter, const Picture& shown) const {
    const Vec2 room = painter.place.extent - 2 * margin;
    // The smaller ratio wins: a 20 by 20 picture in a room of 100 by 50 gets 2.5 and becomes 50 by
    // 50.
    const Vec2 fitting = room / shown.size;
    const Vec2 drawn = shown.size * std::min(fitting.x, fitting.y);
    const Vec2 pixels = glm::round(drawn * pixelsPerUnit());
    // A margin that leaves no room makes these negative and ends here as well.
    if (pixels.x < 1 || pixels.y < 1) return;
    painter.add(shown.draw(static_cast<int>(pixels.x), static_cast<int>(pixels.y), painter.ink,
                           shadow ? 1.5f * pixelsPerUnit() : 0),
                anchorNamed(side).value_or(Vec2(0)) * (room - drawn), drawn);
}

void RawPicture::paint(Painter& painter) {
    Rect::paint(painter);
    if (image) painter.add(image, Vec2(0), painter.place.extent);
}

/*
 * Turns images and boxes given in a widget's units into sheets in screen pixels. Place converts
 * points both ways. Painter::add leaves out what can't be seen and records the rest, and addBox
 * picks an image for a style and passes it to add. Place, opacity and clip are read at each call,
 * so they have to be set before anything is added.
 */
#include "engine/ui/painter.h"

#include <cmath>

#include "engine/ui/rect.h"

namespace {

// Counterclockwise with y up: 90 degrees take (1, 0) to (0, 1).
Vec2 turned(Vec2 v, float degrees) {
    if (degrees == 0) return v;
    const float angle = glm::radians(degrees);
    return {v.x * std::cos(angle) - v.y * std::sin(angle), v.x * std::sin(angle) + v.y * std::cos(angle)};
}

}  // namespace

Vec2 Place::toScreen(Vec2 units) const {
    return centre + turned(units * scale, degrees);
}

// Undoes toScreen in reverse order. The scale lies along the widget's own axes, so it comes off
// only after turning back, and neither part of it may be 0.
Vec2 Place::fromScreen(Vec2 pixels) const {
    return turned(pixels - centre, -degrees) / scale;
}

bool Place::contains(Vec2 pixels) const {
    const Vec2 point = glm::abs(fromScreen(pixels));
    return point.x <= extent.x / 2 && point.y <= extent.y / 2;
}

// A turned sheet of 30 by 40 pixels reaches 25 in every direction, half its diagonal. Merely
// touching the clip's edge does not count, and an empty clip shows nothing.
bool Painter::shows(Vec2 centre, Vec2 size) const {
    // Turned sheets are few and small: half their outline is reach enough.
    const Vec2 reach =
        place.degrees == 0 ? size * place.scale / 2.0f : Vec2(glm::length(size * place.scale) / 2);
    const Vec2 middle = place.toScreen(centre);
    return clip.z > 0 && clip.w > 0 && middle.x + reach.x > clip.x && middle.x - reach.x < clip.x + clip.z &&
           middle.y + reach.y > clip.y && middle.y - reach.y < clip.y + clip.w;
}

void Painter::add(const SharedImage& image, Vec2 centre, Vec2 size, Vec4 tint) {
    if (opacity <= 0 || !shows(centre, size)) return;
    Sheet sheet{.image = image.get(),
                .centre = place.toScreen(centre),
                .size = size * place.scale,
                .degrees = place.degrees,
                .tint = tint * Vec4(1, 1, 1, opacity),
                .clip = clip};
    // On whole pixels, edges and letters stay as sharp as they were drawn.
    if (place.degrees == 0 && place.scale == Vec2(pixelsPerUnit())) {
        // The corner is rounded, not the centre: a sheet 5 wide at 10.2 begins at 8 and gets the
        // centre 10.5.
        const Vec2 corner = glm::round(sheet.centre - sheet.size / 2.0f);
        sheet.size = glm::round(sheet.size);
        sheet.centre = corner + sheet.size / 2.0f;
    }
    sheets.push_back(sheet);
    // The sheet has only a bare pointer; this share keeps its image alive, so both lists have to
    // be kept together.
    images.push_back(image);
}

void Painter::addBox(const Look& look, Vec2 centre, Vec2 size) {
    if (look.fill.a <= 0 && look.border.a <= 0) return;
    if (look.corner <= 0 && look.border.a <= 0) return add(whitePixel(), centre, size, look.fill);
    // At least one pixel each way, so that a very thin box still has an image.
    const Vec2 pixels = glm::max(glm::round(size * pixelsPerUnit()), Vec2(1));
    add(drawBox(look, static_cast<int>(pixels.x), static_cast<int>(pixels.y), pixelsPerUnit()), centre, size);
}

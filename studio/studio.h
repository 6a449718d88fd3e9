// Photographs of a weapon's scene, for whoever draws or tests the weapon. They need no display.
#pragma once

#include <string>

#include "engine/base/image.h"
#include "engine/platform/window.h"
#include "engine/render/renderer.h"
#include "engine/scene/view.h"

class Studio {
public:
    // Throws std::runtime_error when the machine can't draw.
    Studio() = default;

    // The scene as it stands, from where its camera looks, with this region as large as it fits.
    Image photograph(const Scene& scene, const Box& region, int width, int height);

    Renderer& renderer() { return painter; }

private:
    Window window{{.title = "Pictures", .isUnseen = true}};
    Renderer painter;
    SceneView view;
};

// The box around all that is seen of an object and of what it carries.
Box seenBounds(const Object& object);

// Pictures in columns, each with a line that says what it shows.
class ContactSheet {
public:
    static constexpr int kWidth = 1280;  // of one picture
    static constexpr int kHeight = 720;

    explicit ContactSheet(int itsColumns = 2) : columns(itsColumns) {}

    // The picture is centred in its place, before this colour. A larger one is made smaller.
    void add(const Image& picture, const std::string& title, Vec4 backdrop = Vec4(0.27f, 0.27f, 0.27f, 1));
    const Image& image() const { return sheet; }

private:
    Image sheet;
    int columns;
    int count = 0;
};

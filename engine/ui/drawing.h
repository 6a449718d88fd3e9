// Drawing into images with Cairo, and sharing what comes out among the widgets that show the same.
#pragma once

#include <cairo.h>

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/image.h"
#include "engine/base/maths.h"

// Widgets show images that never change; a change makes a new one.
using SharedImage = std::shared_ptr<const Image>;

// What `draw` puts on an empty surface; its origin is at the top left.
SharedImage drawImage(int width, int height, const std::function<void(cairo_t*)>& draw);

// A name, and every number the drawing depends on.
using DrawingKey = std::pair<std::string, std::vector<float>>;

// The same for a drawing that others may show as well: drawn only when nobody holds it.
SharedImage drawShared(const DrawingKey& key, int width, int height,
                       const std::function<void(cairo_t*)>& draw);

// One white pixel, to be stretched and tinted.
const SharedImage& whitePixel();

void setColour(cairo_t* to, Vec4 colour);

// What `draw` paints, with a dark edge of so many pixels: so it is seen on any ground.
void drawWithShadow(cairo_t* pen, float shadow, const std::function<void()>& draw);

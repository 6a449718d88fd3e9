/*
 * Draws a scene from its camera's direction and puts pictures together on a sheet. photograph
 * moves the eye back until a region, such as one from seenBounds, fits the picture. ContactSheet
 * then scales, places and labels pictures, copying them through lay, which mixes by the picture's
 * alpha.
 */
#include "studio/studio.h"

#include <algorithm>
#include <cmath>

#include "engine/render/mesh_store.h"
#include "engine/scene/camera.h"
#include "engine/scene/model_view.h"
#include "engine/ui/typesetting.h"

namespace {

constexpr float kRoomAround = 1.04f;
constexpr float kFieldOfView = 15;  // from farther away than in the game: outlines look as they are drawn

// Back from the middle of the region until all its corners are in the picture.
void lookAtAll(Eye& eye, const Box& region, float shape) {
    // Half the height seen at distance 1, made smaller for a margin: tan(7.5 degrees) / 1.04 is
    // about 0.127.
    const float up = std::tan(glm::radians(eye.fieldOfView) / 2) / kRoomAround;
    float away = 0;
    for (const Vec3 corner : region.corners()) {
        const Vec3 seen = glm::inverse(eye.rotation) * (corner - region.centre());
        // seen.z grows away from the eye, so a nearer corner needs more distance. One that lies 1
        // above the centre and 2 nearer needs 1 / 0.127 + 2, about 9.9; one 2 farther needs about
        // 5.9.
        away = std::max({away, std::abs(seen.x) / (up * shape) - seen.z, std::abs(seen.y) / up - seen.z});
    }
    eye.position = region.centre() - eye.rotation * kForward * away;
    eye.nearest = away / 10;
}

// Lay a picture over the sheet, its top left corner there.
void lay(const Image& picture, Image& sheet, int left, int top) {
    const int right = std::min(left + picture.width, sheet.width);
    const int bottom = std::min(top + picture.height, sheet.height);
    for (int y = std::max(top, 0); y < bottom; ++y) {
        for (int x = std::max(left, 0); x < right; ++x) {
            const uint8_t* from = picture.at(x - left, y - top);
            uint8_t* to = sheet.at(x, y);
            // With alpha 51, 200 over 100 gives (200 * 51 + 100 * 204) / 255 = 120. The sheet's
            // own alpha stays.
            for (int i = 0; i < 3; ++i)
                to[i] = static_cast<uint8_t>((from[i] * from[3] + to[i] * (255 - from[3])) / 255);
        }
    }
}

// Half as wide and high.
Image halved(const Image& picture) {
    // An odd last row or column is dropped: a width of 5 gives 2, made from columns 0 to 3.
    Image half(picture.width / 2, picture.height / 2);
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            const uint8_t* upper = picture.at(2 * x, 2 * y);
            const uint8_t* lower = picture.at(2 * x, 2 * y + 1);
            for (int i = 0; i < 4; ++i)
                half.at(x, y)[i] =
                    static_cast<uint8_t>((upper[i] + upper[i + 4] + lower[i] + lower[i + 4]) / 4);
        }
    }
    return half;
}

}  // namespace

Image Studio::photograph(const Scene& scene, const Box& region, int width, int height) {
    Frame frame = view.look(scene);
    // Set before lookAtAll, which works out the distance from it.
    frame.eye.fieldOfView = kFieldOfView;
    lookAtAll(frame.eye, region, static_cast<float>(width) / static_cast<float>(height));
    return painter.drawPicture(frame, width, height);
}

// An inactive object gives an empty box and its children are left out too; one without an enabled
// view still counts its children. Vertices are moved into the world one by one, so the box fits a
// turned object closely.
Box seenBounds(const Object& object) {
    Box box;
    if (!object.activeSelf()) return box;
    if (const auto* view = object.get<ModelView>(); view && view->enabled && view->model) {
        const Mat4 toWorld = object.toWorld();
        for (const ModelPiece& piece : view->model->pieces) {
            for (const Vertex& vertex : piece.mesh.vertices)
                box.add(Vec3(toWorld * Vec4(vertex.position, 1)));
        }
    }
    for (const Object* child : object.allChildren())
        box.add(seenBounds(*child));
    return box;
}

void ContactSheet::add(const Image& picture, const std::string& title, Vec4 backdrop) {
    // Halved until it fits: 3000 by 1000 becomes 1500 by 500, then 750 by 250.
    if (picture.width > kWidth || picture.height > kHeight) return add(halved(picture), title, backdrop);
    const int left = count % columns * kWidth;
    const int top = count / columns * kHeight;
    ++count;
    sheet.width = columns * kWidth;
    sheet.height = top + kHeight;
    // The sheet grows downwards and its width stays, so earlier pictures keep their place.
    sheet.pixels.resize(static_cast<size_t>(sheet.width) * sheet.height * 4);
    for (int y = top; y < sheet.height; ++y) {
        for (int x = left; x < left + kWidth; ++x) {
            for (int i = 0; i < 4; ++i)
                sheet.at(x, y)[i] = static_cast<uint8_t>(backdrop[i] * 255);
        }
    }
    lay(picture, sheet, left + (kWidth - picture.width) / 2, top + (kHeight - picture.height) / 2);
    TypesetText line({.text = title,
                      .language = "en",
                      .font = *findFont("title"),
                      .room = Vec2(kWidth, 0),
                      .hasShadow = true});
    const Vec4 place = line.pieceArea(0);
    lay(*line.piece(0), sheet, left + 20 + static_cast<int>(place.x), top + 12 + static_cast<int>(place.y));
}

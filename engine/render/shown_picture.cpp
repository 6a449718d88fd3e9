/*
 * Compares each new frame with what is shown, not with the frame before it, and tells what has to
 * be drawn again. Small movements are held back: the shown place is written into the new list, so
 * that they add up until they exceed the limit. The lists and the looks of materials are copied,
 * since the caller may change its own between frames.
 */
#include "engine/render/shown_picture.h"

#include <algorithm>
#include <set>
#include <utility>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/pairs.h"

namespace {

constexpr float kUnseen = 2e-4f;  // units: springs and links tremble by less where they rest

bool isNear(const Mat4& one, const Mat4& other) {
    for (int column = 0; column < 4; ++column) {
        // The limit holds for each number of the matrix by itself, those of the rotation as well
        // as the place.
        if (glm::any(glm::greaterThan(glm::abs(one[column] - other[column]), Vec4(kUnseen)))) return false;
    }
    return true;
}

// A gliding camera comes to rest by ever smaller steps.
bool isNear(const Eye& one, const Eye& other) {
    const auto toWorld = [](const Eye& eye) {
        return glm::translate(Mat4(1), eye.position) * glm::mat4_cast(eye.rotation);
    };
    // With place and rotation made equal, the comparison below is exact for the rest, such as the
    // field of view. The rotations are compared as matrices because q and -q turn alike.
    Eye there = other;
    there.position = one.position;
    there.rotation = one.rotation;
    return one == there && isNear(toWorld(one), toWorld(other));
}

bool isSameLight(const Frame& one, const Frame& other) {
    return one.lightDirection == other.lightDirection && one.flashPower == other.flashPower &&
           one.flash == other.flash && one.flashColour == other.flashColour;
}

}  // namespace

// Those of the materials in use that a setting has changed since they were drawn.
std::set<const Material*> ShownPicture::takeOtherLooks(const Frame& next) {
    std::set<const Material*> others;
    const Material* last = nullptr;  // mostly the same one comes several times
    const auto look = [&](const Material* material) {
        if (!material || material == std::exchange(last, material)) return;
        // The first sight of a material only stores its look. Drawables hold a pointer to it,
        // which stays equal when a setting changes, so this copy is what gives the change away.
        const auto [known, isNew] = looks.try_emplace(material, *material);
        if (isNew || known->second == *material) return;
        known->second = *material;
        others.insert(material);
    };
    look(next.sky);
    for (const Drawable& thing : next.drawables)
        look(thing.material);
    return others;
}

ShownPicture::Change ShownPicture::turnTo(const Frame& next) {
    // This comes first and in every case, because it also brings the stored looks up to date;
    // otherwise a change would be told again later.
    const std::set<const Material*> otherLooks = takeOtherLooks(next);
    Change change;
    change.isOtherView = isKnown && !isNear(shown.eye, next.eye);
    change.isEverywhere = !isKnown || change.isOtherView || !isSameLight(shown, next) ||
                          shown.sky != next.sky || otherLooks.contains(next.sky);
    change.hasOtherSheets = !std::ranges::equal(sheets, next.sheets);

    std::vector<Drawable> things(next.drawables.begin(), next.drawables.end());
    // When everything is drawn again, places are taken exactly as they come and the lists of
    // changes stay empty.
    if (!change.isEverywhere) {
        const auto looksTheSame = [&](const Drawable& was, const Drawable& is) {
            if (was.owner != is.owner || was.mesh != is.mesh) return false;
            Drawable there = is;
            there.toWorld = was.toWorld;
            return was == there && isNear(was.toWorld, is.toWorld) && !otherLooks.contains(is.material);
        };
        for (const auto& [was, is] : pairsOf(drawables, things, looksTheSame)) {
            if (was && is) {
                // It keeps the shown place. With the new one, a thing moving 0.0001 a frame would
                // creep on without ever being told of.
                is->toWorld = was->toWorld;
            } else {
                change.things.push_back(was ? *was : *is);
            }
        }
        if (!std::ranges::equal(sparks, next.sparks)) {
            change.sparks = sparks;
            change.sparks.insert(change.sparks.end(), next.sparks.begin(), next.sparks.end());
        }
    }
    // Read before `shown` is overwritten below. A trembling eye stays where it is shown, like the
    // things.
    const Eye eye = change.isEverywhere ? next.eye : shown.eye;
    drawables = std::move(things);
    sparks.assign(next.sparks.begin(), next.sparks.end());
    sheets.assign(next.sheets.begin(), next.sheets.end());
    shown = next;
    shown.eye = eye;
    // From here on the frame refers to the copies kept here, so it stays readable after the
    // caller's lists are gone.
    shown.drawables = drawables;
    shown.sparks = sparks;
    shown.sheets = sheets;
    isKnown = true;
    return change;
}

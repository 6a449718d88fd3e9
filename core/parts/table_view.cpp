/*
 * Answers what can be seen on the table by comparing boxes on the screen with the picture's edges
 * and the widgets over it. The covered pieces are fetched once, on construction, so a view knows
 * the widgets of that moment only. The camera is held by reference and has to outlive the view.
 */
#include "core/parts/table_view.h"

#include <algorithm>

#include "core/parts/workbench.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"

TableView::TableView(const Workbench& game)
    : eye(*game.object->scene().findOne<Camera>()), covered(game.coveredPicture()) {}

Box TableView::bounds() const {
    Box table;
    for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
        const Ray ray = eye.rayThrough(corner * input().screen);
        table.add(ray.at(Plane({0, -1, 0}, Vec3(0)).distanceAlong(ray)));
    }
    return table;
}

bool TableView::shows(const Box& thing) const {
    const Box seen = eye.toScreen(thing);
    return glm::all(glm::greaterThanEqual(Vec2(seen.min), Vec2(0))) &&
           glm::all(glm::lessThanEqual(Vec2(seen.max), input().screen)) && !isUnderWidget(seen);
}

bool TableView::covers(const Box& thing) const {
    const Vec3 middle = eye.toScreen(thing.centre());
    // A box without extent counts as covered only strictly inside a widget.
    return isUnderWidget({middle, middle});
}

bool TableView::isUnderWidget(const Box& seen) const {
    return std::ranges::any_of(covered, [&](const Box& widget) {
        // Strict comparisons: boxes that merely share an edge do not overlap.
        return glm::all(glm::lessThan(Vec2(seen.min), Vec2(widget.max))) &&
               glm::all(glm::greaterThan(Vec2(seen.max), Vec2(widget.min)));
    });
}

bool TableView::hasRoomFor(const Box& thing) const {
    const Ray ray = eye.rayThrough(input().screen / 2.0f);
    const Vec3 middle = ray.at(Plane({0, -1, 0}, Vec3(0)).distanceAlong(ray));
    // Slides the box along the table and keeps its height.
    const Vec3 there(middle.x - thing.centre().x, 0, middle.z - thing.centre().z);
    return shows({thing.min + there, thing.max + there});
}

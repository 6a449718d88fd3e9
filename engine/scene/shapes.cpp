/*
 * Turns the shape and collider values of scene entries into models and colliders on objects.
 * `figure` builds a shape once for each place in the files and each drawn position, and hands out
 * the kept result from then on; Shapes::shape gives the object a view of it and decides from
 * `class`, `solid`, `touch` and `colliders` what can be hit. Lengths are read as drawn and divided
 * by the value's scale to get units of the scene. The views point into the kept figures, so no
 * figure may be removed.
 */
#include "engine/scene/shapes.h"

#include <map>
#include <sstream>

#include "engine/scene/collider.h"
#include "engine/scene/model_view.h"
#include "engine/shape/shape.h"

namespace {

// A shape brought into the space of the object that shows it.
struct Figure {
    Model model;
    std::vector<std::shared_ptr<const Form>> solids;
    std::vector<Mistake> mistakes;
};

// With what it leaves to the one that it changes.
YAML::Node wholeShape(const SceneValue& value) {
    if (!value.changed) return value.node;
    YAML::Node whole(YAML::NodeType::Map);  // other scenes read the same files
    // Goes from the newest back to the oldest, and a key already there stays: {at: [38, 0]} over
    // {side: ..., at: [0, 0]} gives the new `at` with the old `side`.
    for (const SceneValue* shape = &value; shape; shape = shape->changed.get()) {
        for (const auto& said : shape->node)
            if (!whole[said.first.Scalar()]) whole[said.first.Scalar()] = said.second;
    }
    return whole;
}

// Kept for the process: scenes come back, and making a shape takes long.
const Figure& figure(const SceneValue& value, const Drawn& drawn, Report& report) {
    static std::map<std::string, Figure> all;
    std::ostringstream key;
    key << value.scale;
    // The key holds the place in the text of every shape in the chain, since the same change over
    // another base is another shape. Entries of a std::map don't move, so references to them last.
    for (const SceneValue* shape = &value; shape; shape = shape->changed.get())
        key << ':' << shape->file << ':' << shape->line() << ':' << shape->node.Mark().column;
    for (const float part : {drawn.place.x, drawn.place.y, drawn.place.z, drawn.turn.w, drawn.turn.x,
                             drawn.turn.y, drawn.turn.z})
        key << ':' << part;
    const auto [found, isNew] = all.try_emplace(key.str());
    Figure& made = found->second;
    if (isNew) {
        Report own;
        own.file = value.file;
        const Shape shape = readShape(wholeShape(value), own);
        made.model.name = value.key;
        for (const ShapePiece& piece : shape.pieces) {
            Material* material = findMaterial(piece.material);
            if (!material)
                own.add(value.line(), value.key + ": there is no material called '" + piece.material + "'");
            made.model.pieces.push_back({piece.mesh, material});
            for (Vertex& vertex : made.model.pieces.back().mesh.vertices) {
                // At a scale of 2, a point 10 mm from the object's origin lands 5 units from it.
                // Normals are directions: they are only turned.
                vertex.position = drawn.toOwnSpace(vertex.position) / value.scale;
                vertex.normal = glm::inverse(drawn.turn) * vertex.normal;
            }
        }
        for (std::vector<Vec3> points : shape.solids) {
            for (Vec3& point : points)
                point = drawn.toOwnSpace(point) / value.scale;
            made.solids.push_back(Form::hull(points));
        }
        made.mistakes = own.mistakes();
    }
    // Told on every call, also when the figure was made earlier: otherwise a scene opened a second
    // time would show none of its mistakes.
    for (const Mistake& mistake : made.mistakes) {
        report.file = mistake.file;
        report.add(mistake.line, mistake.text);
    }
    return made;
}

}  // namespace

const Model* Shapes::model(const SceneValue& value) const {
    if (!value.node.IsScalar()) return &figure(value, Drawn(), report).model;
    const SceneValue* named = findValue(file.shapes, value.node.Scalar());
    if (named) return &figure(*named, Drawn(), report).model;
    values.complain(value, "there is no shape called '" + value.node.Scalar() + "'");
    return nullptr;
}

void Shapes::shape(Object& object, SceneEntry& entry, const Drawn& drawn, bool isPart) const {
    // A thing with a behaviour of its own is there to be grabbed and bumped into, unless told otherwise.
    const bool isTouched = values.yesOrNo(entry.take("touch"), true);
    // A plain part counts as a piece: it gets colliders from its shape and the layer `piece`,
    // unless `touch` is no or it lists colliders. Saying `solid` either way makes it no piece, so
    // `solid: yes` gives colliders without that layer. A `class` makes a part or an object solid
    // by default; other objects are only seen.
    const bool isPiece = isPart && !entry.has("class") && !entry.has("solid");
    const bool isSolid = values.yesOrNo(entry.take("solid"), isPiece || entry.has("class"));
    const SceneValue* colliders = entry.take("colliders");
    if (colliders) addColliders(object, *colliders, drawn);
    const SceneValue* shape = entry.take("shape");
    if (!shape) return;
    auto* view = object.add<ModelView>();
    // A shape given by name is only shown: it brings neither colliders nor a layer.
    if (shape->node.IsScalar()) {
        view->model = model(*shape);
        return;
    }
    const Figure& shown = figure(*shape, drawn, report);
    view->model = &shown.model;
    if (!isSolid) return;
    if (isPiece && (!isTouched || colliders)) return;
    if (isPiece) object.setLayer(Layer::piece);
    if (isPart && isTouched && entry.has("class")) object.setLayer(Layer::touchable);
    if (colliders) return;  // those stand for the shape
    for (const std::shared_ptr<const Form>& solid : shown.solids)
        object.add<Collider>()->make(solid);
}

void Shapes::addColliders(Object& object, const SceneValue& list, const Drawn& drawn) const {
    if (!list.node.IsSequence()) return values.complain(list, "wants a list: [{box: [1, 1, 1], at: [0, 0]}]");
    const auto toOwnSpace = [&](const Vec3 point) { return drawn.toOwnSpace(point) / list.scale; };
    for (const YAML::Node& item : list.node) {
        SceneEntry entry = values.inner(list.item(item));
        const Vec3 at = toOwnSpace(values.vector(entry.take("at"), drawn.place));
        auto* collider = object.add<Collider>();
        if (const SceneValue* box = entry.take("box")) {
            Vec3 size = values.vector(box, Vec3(1));
            if (size.x <= 0 || size.y <= 0 || size.z <= 0) {
                values.complain(*box, "wants three sizes above 0");
                size = Vec3(1);
            }
            // The leaning is applied first, in the drawing; then the inverse turn brings the box
            // into the object's space.
            const Quat leaning = aroundAxis(kForward, values.number(entry.take("turn"), 0));
            collider->makeBox(at, size / list.scale, glm::inverse(drawn.turn) * leaning);
        } else if (const SceneValue* sphere = entry.take("sphere")) {
            collider->makeSphere(at, values.above0(sphere, 1) / list.scale);
        } else if (const SceneValue* capsule = entry.take("capsule")) {
            const bool hasEnds = capsule->node.IsSequence() && capsule->node.size() == 2;
            if (!hasEnds) values.complain(*capsule, "wants its two ends: [[0, 0], [10, 0]]");
            // With ill-written ends both fall on the object's origin, so the collider still gets a
            // form.
            const auto end = [&](size_t index) {
                const SceneValue place = capsule->item(hasEnds ? capsule->node[index] : capsule->node);
                return hasEnds ? toOwnSpace(values.vector(&place, Vec3(0))) : Vec3(0);
            };
            collider->makeCapsule(end(0), end(1), values.above0(entry.take("radius"), 1) / list.scale);
        } else {
            values.complain(entry, "wants a box, a sphere or a capsule");
            collider->makeSphere(at, 1);
        }
        collider->isTrigger = values.yesOrNo(entry.take("trigger"), false);
        values.complainOfUnused(entry);
    }
}

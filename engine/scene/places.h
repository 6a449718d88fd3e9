// Where things go: parts to where they are drawn, all else to where it is in what carries it. And the points
// and ways that a drawing names.
#pragma once

#include <optional>
#include <unordered_map>

#include "engine/scene/value_reader.h"

// Where something sits in the drawing: in millimetres, and how its own axes lie there.
struct Drawn {
    Vec3 place{0};
    Quat turn = kNoRotation;

    // A point of the drawing as seen from here.
    Vec3 toOwnSpace(Vec3 point) const { return glm::inverse(turn) * (point - place); }
};

class Places {
public:
    Places(const SceneFile& sceneFile, const ValueReader& valueReader, Scene& itsScene)
        : file(sceneFile), values(valueReader), scene(itsScene) {}

    // All parts of the drawing, before the first is put in its place. The one called 'frame' carries all
    // others, unless they name another one. The entry has to stay where it is.
    void addPart(Object& part, SceneEntry& entry);
    // The part goes where it is drawn, and before it what it rides on.
    void putPart(Object& part);
    void putObject(Object& object, SceneEntry& entry);
    // To another place of the drawing.
    void move(Object& part, const Drawn& drawn, float scale);

    // Where a part is drawn. What is none sits at 0.
    const Drawn& of(const Object& part) const;
    Object* frame() const { return carrier; }

    // Angles are given as numbers, or by the name of another value of the same entry.
    std::optional<Vec3> angles(const SceneEntry& entry, const SceneValue& value) const;

    // The points of a part tell how far it has gone from its assembled place; shared points are places of the
    // drawing. Each is made into an object that bears the name of the value which wants it.
    bool isPoint(const Object& part, const std::string& name) const;
    Object* makePoint(const Object& part, const SceneValue& value, const std::string& name);
    // From point to point: each is a child of the one before it. Null when there is no such way.
    Object* makePath(const Object& part, const SceneValue& value, std::string points);
    // A body around the object, over which fingers can drop things: a cube, or a box along the drawing.
    void addZone(Object& object, const SceneValue& size);

private:
    bool carry(Object& object, Object* by, const SceneEntry& entry);
    Quat readAxes(const SceneValue& value) const;

    const SceneFile& file;
    const ValueReader& values;
    Scene& scene;
    std::unordered_map<const Object*, SceneEntry*> entries;  // of the parts
    std::unordered_map<const Object*, Drawn> drawing;        // of what has been put in its place
    Object* carrier = nullptr;
};

// What leads from one point to the next in the text of a path.
constexpr std::string_view kArrow = " > ";

// Puts what a scene file says into the fields of a component.
#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "engine/scene/scene_file.h"

struct Model;

class FieldReader {
public:
    // How names of the scene are turned into what they stand for. Each tells what is wrong by itself and then
    // returns null.
    struct Names {
        std::function<Object*(const SceneValue&)> object;
        std::function<std::vector<Object*>(const SceneValue&)> objects;
        std::function<const Model*(const SceneValue&)> model;
        std::function<void(const SceneValue&, const std::string& what)> complain;
    };
    explicit FieldReader(Names sceneNames) : names(std::move(sceneNames)) {}

    void read(const SceneValue& value, const Field& field) const;

private:
    Names names;
};

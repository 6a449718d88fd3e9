// Puts what a scene file says into the fields of a component.
#pragma once

#include <functional>
#include <optional>

#include "engine/scene/component.h"
#include "engine/scene/scene_file.h"

struct Model;

// Numbers from a list such as [1, 2.5, 0]; missing ones at the end stay as in `otherwise`. Nothing when it is
// no list of numbers or too long.
template <int Count>
std::optional<glm::vec<Count, float>> readNumbers(const YAML::Node& node, glm::vec<Count, float> otherwise) {
    if (!node.IsSequence() || node.size() > Count) return std::nullopt;
    for (size_t i = 0; i < node.size(); ++i) {
        try {
            otherwise[static_cast<int>(i)] = node[i].as<float>();
        } catch (const YAML::Exception&) {
            return std::nullopt;
        }
    }
    return otherwise;
}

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

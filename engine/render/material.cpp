/*
 * Reads materials from YAML, where each entry maps a name to its properties, and sorts these by
 * the form of their value into shader, numbers or textures. An entry can start from an earlier one
 * through `like`. Faults come out as one error that names the file and, where it could be read,
 * the line.
 */
#include "engine/render/material.h"

#include <yaml-cpp/yaml.h>

#include <stdexcept>

#include "engine/base/files.h"

namespace {

void readProperty(Material& material, const std::string& name, const YAML::Node& value) {
    if (name == "shader") {
        material.shader = value.as<std::string>();
    } else if (value.IsSequence()) {
        // [1, 0.5, 0] becomes (1, 0.5, 0, 1), while the plain number 0.5 becomes (0.5, 0, 0, 0)
        // below.
        Vec4 all(0, 0, 0, 1);  // a colour without alpha is solid
        if (value.size() > 4) throw YAML::Exception(value.Mark(), name + " has more than four numbers");
        for (size_t i = 0; i < value.size(); i++)
            all[static_cast<int>(i)] = value[i].as<float>();
        material.values[name] = all;
    } else if (float number = 0; YAML::convert<float>::decode(value, number)) {
        material.values[name] = Vec4(number, 0, 0, 0);
    } else {
        material.textures[name] = value.as<std::string>();
    }
}

// Looks only among entries already read, so no circle of likes can arise.
const Material& findLike(const Materials& above, const YAML::Node& name) {
    const auto found = above.find(name.as<std::string>());
    if (found == above.end())
        throw YAML::Exception(name.Mark(), "there is no " + name.as<std::string>() + " above");
    return found->second;
}

}  // namespace

Vec4 Material::value(std::string_view property, Vec4 otherwise) const {
    const auto found = values.find(property);
    return found == values.end() ? otherwise : found->second;
}

Materials readMaterials(const std::filesystem::path& file) {
    Materials all;
    try {
        for (const auto& entry : YAML::LoadFile(file)) {
            Material material;
            for (const auto& property : entry.second) {
                const std::string key = property.first.as<std::string>();
                if (key == "like") {
                    // Replaces the whole material, so properties that are to differ have to follow
                    // `like`. The copied name is put right after the loop.
                    material = findLike(all, property.second);
                } else {
                    readProperty(material, key, property.second);
                }
            }
            material.name = entry.first.as<std::string>();
            if (material.shader.empty())
                throw YAML::Exception(entry.first.Mark(), material.name + " has no shader");
            if (!all.emplace(material.name, material).second)
                throw YAML::Exception(entry.first.Mark(), material.name + " is there already");
        }
    } catch (const YAML::BadFile&) {
        // BadFile is a YAML::Exception too, so it has to be caught before the general one.
        throw std::runtime_error(file.string() + ": cannot be read");
    } catch (const YAML::Exception& e) {
        // yaml-cpp counts lines from 0.
        throw std::runtime_error(file.string() + ":" + std::to_string(e.mark.line + 1) + ": " + e.msg);
    }
    return all;
}

Material* findMaterial(std::string_view name) {
    // Read at the first call and then shared: a change through the returned pointer is seen by all
    // later callers.
    static Materials all = readMaterials(programFile("data/materials.yaml"));
    const auto found = all.find(name);
    return found == all.end() ? nullptr : &found->second;
}

// How a surface looks. Materials are shared by name: a property changed here shows in every scene from then
// on.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

#include "engine/base/maths.h"

struct Material {
    std::string name;
    // What draws it: the name of a file in data/shaders, which tells the properties it knows.
    std::string shader;
    // Properties by name; a plain number is kept in x. Colours are as on the screen (sRGB).
    std::map<std::string, Vec4, std::less<>> values;
    // Textures by name, from data/textures.yaml: "_MainTex", "_ReflectTex", and the sky's "_Tex".
    std::map<std::string, std::string, std::less<>> textures;

    bool isTransparent() const { return shader.starts_with("xray") || shader == "glow"; }
    Vec4 value(std::string_view property, Vec4 otherwise = Vec4(0)) const;

    bool operator==(const Material&) const = default;
};

using Materials = std::map<std::string, Material, std::less<>>;

// The material of that name from data/materials.yaml, or null when there is none.
Material* findMaterial(std::string_view name);

// All materials of a file. Throws std::runtime_error that names the file and the line at fault.
Materials readMaterials(const std::filesystem::path& file);

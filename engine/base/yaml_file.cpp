#include "engine/base/yaml_file.h"

#include "engine/base/files.h"

std::optional<YAML::Node> readYaml(const std::filesystem::path& file, Report& report) {
    const std::string inProgram = file.lexically_relative(programFile("")).string();
    report.file = inProgram.starts_with("..") ? file.string() : inProgram;
    const auto text = readFile(file);
    if (!text) {
        report.add(0, "this file can't be read");
        return std::nullopt;
    }
    try {
        return YAML::Load(*text);
    } catch (const YAML::Exception& mistake) {
        report.add(mistake.mark.line + 1, mistake.msg);
        return std::nullopt;
    }
}

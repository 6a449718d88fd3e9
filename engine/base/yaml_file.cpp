/*
 * Reads a YAML file and keeps its tree by path while the program runs, parsing again only when the
 * text differs from that last parsed.
 */
#include "engine/base/yaml_file.h"

#include <map>
#include <string>

#include "engine/base/files.h"

std::optional<YAML::Node> readYaml(const std::filesystem::path& file, Report& report) {
    const std::string inProgram = file.lexically_relative(programFile("")).string();
    report.file = inProgram.starts_with("..") ? file.string() : inProgram;
    const auto text = readFile(file);
    if (!text) {
        report.add(0, "this file can't be read");
        return std::nullopt;
    }
    // A scene is read again for each game, and what it shares with others for each of them.
    struct Known {
        std::string text;
        YAML::Node root;
    };
    static std::map<std::string, Known> all;
    Known& known = all[file.string()];
    try {
        if (known.text != *text) {
            // `reset` points this handle at the new tree; an assignment would also change nodes
            // handed out earlier.
            known.root.reset(YAML::Load(*text));
            // Only after a successful parse, so a mistake is told again at the next call.
            known.text = *text;
        }
        return known.root;
    } catch (const YAML::Exception& mistake) {
        report.add(mistake.mark.line + 1, mistake.msg);
        return std::nullopt;
    }
}

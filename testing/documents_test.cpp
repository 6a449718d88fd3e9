// What the documents tell of is there: its files, and the classes and other names of the code.
#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/files.h"

namespace fs = std::filesystem;

namespace {

const std::regex kCode("`([^`\n]+)`");
const std::regex kName(R"(\b[A-Z]\w+)");

std::vector<fs::path> documents() {
    std::vector<fs::path> all = {programFile("README.md")};
    for (const char* folder : {"docs", "core", "bench"}) {
        for (const auto& entry : fs::recursive_directory_iterator(programFile(folder)))
            if (entry.path().extension() == ".md") all.push_back(entry.path());
    }
    return all;
}

// All sources, by their names.
const std::map<fs::path, std::string>& sources() {
    static const auto all = [] {
        std::map<fs::path, std::string> texts;
        for (const char* folder :
             {"weapons", "core", "catalogue", "start", "shell", "engine", "studio", "testing"}) {
            for (const auto& entry : fs::recursive_directory_iterator(programFile(folder))) {
                const fs::path& file = entry.path();
                if (file.extension() == ".h" || file.extension() == ".cpp")
                    texts[file] = readFile(file).value_or("");
            }
        }
        return texts;
    }();
    return all;
}

std::set<std::string> matches(const std::string& text, const std::regex& what, size_t group = 0) {
    std::set<std::string> all;
    for (std::sregex_iterator found(text.begin(), text.end(), what); found != std::sregex_iterator(); ++found)
        all.insert((*found)[group]);
    return all;
}

// All names in the sources: a regular expression takes seconds for that.
std::set<std::string> wordsOfSources() {
    std::set<std::string> words;
    std::string word;
    for (const auto& [file, text] : sources()) {
        for (const char letter : text + ' ') {
            if (std::isalnum(static_cast<unsigned char>(letter)) || letter == '_') {
                word += letter;
            } else if (!word.empty()) {
                words.insert(std::exchange(word, {}));
            }
        }
    }
    return words;
}

// "weapons/KEY/scene.yaml" stands for that file of each weapon.
bool isThere(std::string path, const fs::path& document) {
    if (path.find_first_of("*[") != std::string::npos)
        path = fs::path(path.substr(0, path.find_first_of("*["))).parent_path();
    path = std::regex_replace(path, std::regex("KEY"), "pm");
    if (fs::exists(programFile(path)) || fs::exists(document.parent_path() / path)) return true;
    // Nearer by it is called by its name alone.
    return path.find('/') == std::string::npos && std::ranges::any_of(sources(), [&](const auto& source) {
               return source.first.filename() == path;
           });
}

}  // namespace

TEST(Documents, NameFilesAndFoldersThatAreThere) {
    const std::regex path(R"((\./)?([\w*\[\]]+/)*[\w*\[\]]+(/|\.(h|cpp|md|inc)))");
    const std::regex inFolder(R"((\./)?([\w*\[\]]+/)+[\w*\[\].]+)");
    for (const fs::path& document : documents()) {
        for (const std::string& code : matches(readFile(document).value(), kCode, 1)) {
            const std::string first = code.substr(0, code.find(' '));
            const bool isPath = std::regex_match(first, path) || std::regex_match(first, inFolder);
            if (!isPath || first.starts_with("build/")) continue;
            EXPECT_TRUE(isThere(first, document)) << document << ": `" << code << "`";
        }
    }
}

TEST(Documents, NameClassesThatAreThere) {
    const std::set<std::string> words = wordsOfSources();
    const std::regex ofScene(R"(class: \[?([A-Z]\w+))");
    for (const fs::path& document : documents()) {
        const std::string text = readFile(document).value();
        std::set<std::string> names = matches(text, ofScene, 1);
        for (const std::string& code : matches(text, kCode, 1)) {
            if (code.find('/') == std::string::npos) names.merge(matches(code, kName));
        }
        for (const std::string& name : names)
            EXPECT_TRUE(name.starts_with("KEY") || words.contains(name)) << document << ": " << name;
    }
}

// "`Breech` in `slide.h`"
TEST(Documents, NameTheFileInWhichAClassStands) {
    const std::regex place(R"(`(\w+)` in\s+`([\w/]+(\.h)?)`)");
    for (const fs::path& document : documents()) {
        const std::string text = readFile(document).value();
        for (std::sregex_iterator found(text.begin(), text.end(), place); found != std::sregex_iterator();
             ++found) {
            const std::string name = (*found)[1], where = (*found)[2];
            EXPECT_TRUE(std::ranges::any_of(
                sources(),
                [&](const auto& source) {
                    return source.first.string().find("/" + where) != std::string::npos &&
                           std::regex_search(source.second, std::regex("\\b" + name + "\\b"));
                }))
                << document << ": " << found->str();
        }
    }
}

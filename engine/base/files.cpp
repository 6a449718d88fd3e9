#include "engine/base/files.h"

#include <cctype>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <iterator>
#include <string_view>

namespace fs = std::filesystem;

namespace {

// The nearest folder above the running program that holds `data/`, else the working folder.
fs::path findProgramFolder() {
    std::error_code failed;
    for (fs::path at = fs::read_symlink("/proc/self/exe", failed).parent_path(); at.has_relative_path();
         at = at.parent_path()) {
        if (fs::is_directory(at / "data", failed)) return at;
    }
    return fs::current_path();
}

fs::path chooseUserFolder() {
    if (const char* home = std::getenv("ARMOURER_HOME")) return home;
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/')
        return fs::path(data) / "armourer";
    const char* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / ".local/share/armourer";
}

}  // namespace

fs::path programFile(const fs::path& name) {
    static const fs::path folder = findProgramFolder();
    return folder / name;
}

fs::path userFolder() {
    const fs::path folder = chooseUserFolder();
    std::error_code ignored;  // whoever writes into it reports what went wrong
    fs::create_directories(folder, ignored);
    return folder;
}

std::string toAddress(const fs::path& file) {
    std::string address = "file://";
    for (const unsigned char c : file.string()) {
        const bool plain = std::isalnum(c) || std::string_view("/-._~").find(c) != std::string_view::npos;
        constexpr const char* kDigits = "0123456789ABCDEF";
        if (plain)
            address += static_cast<char>(c);
        else
            address += {'%', kDigits[c / 16], kDigits[c % 16]};
    }
    return address;
}

bool setAside(const fs::path& file, std::initializer_list<const char*> companions) {
    std::string aside = file.string() + ".damaged";
    for (int count = 2; fs::exists(aside); ++count)
        aside = file.string() + ".damaged" + std::to_string(count);
    std::error_code failed, missing;
    fs::rename(file, aside, failed);
    if (failed) return false;
    for (const char* companion : companions)
        fs::rename(file.string() + companion, aside + companion, missing);
    std::cerr << file.string() << " is damaged. It is kept as " << aside << ".\n";
    return true;
}

std::optional<std::string> readFile(const fs::path& file) {
    std::error_code failed;
    std::ifstream in(file, std::ios::binary);
    if (!in || fs::is_directory(file, failed)) return std::nullopt;
    std::string text(std::istreambuf_iterator<char>(in), {});
    return in.bad() ? std::nullopt : std::optional(std::move(text));
}

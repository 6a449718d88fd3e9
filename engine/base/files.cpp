/*
 * Finds the folders of the program and of its user, and handles files there: bounded reading,
 * moving damaged ones away, locking a folder. The program's folder is searched for once and
 * remembered, while the user's is worked out from the environment at each call. A failed read or a
 * busy lock shows in the result, so callers have to look at it.
 */
#include "engine/base/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <cstdlib>
#include <iostream>
#include <string_view>
#include <thread>

namespace fs = std::filesystem;

namespace {

// The nearest folder above the running program that holds `data/`, else the working folder.
fs::path findProgramFolder() {
    std::error_code failed;
    // The root and an empty path have no relative part, so the climb ends at "/", and a link that
    // can't be read leads straight to the working folder.
    for (fs::path at = fs::read_symlink("/proc/self/exe", failed).parent_path(); at.has_relative_path();
         at = at.parent_path()) {
        if (fs::is_directory(at / "data", failed)) return at;
    }
    return fs::current_path();
}

fs::path chooseUserFolder() {
    if (const char* home = std::getenv("ARMOURER_HOME")) return home;
    // A relative path is passed over, as it would change with the working folder.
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
    // Unsigned, since a byte above 127 would otherwise be negative and index before the digits. A
    // space is 32: 32 / 16 = 2 and 32 % 16 = 0 give "%20".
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
    // Earlier damaged files are kept: the second becomes ".damaged2", the third ".damaged3".
    for (int count = 2; fs::exists(aside); ++count)
        aside = file.string() + ".damaged" + std::to_string(count);
    std::error_code failed, missing;
    fs::rename(file, aside, failed);
    if (failed) return false;
    // Companions follow once the file itself has moved, and one that doesn't exist is no failure.
    for (const char* companion : companions)
        fs::rename(file.string() + companion, aside + companion, missing);
    std::cerr << file.string() << " is damaged. It is kept as " << aside << ".\n";
    return true;
}

std::optional<std::string> readFile(const fs::path& file, size_t most) {
    // Without O_NONBLOCK a pipe would keep the program waiting for somebody to write.
    const int source = ::open(file.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (source < 0) return std::nullopt;
    struct stat about {};
    bool isRead = ::fstat(source, &about) == 0 && S_ISREG(about.st_mode);
    std::string text;
    while (isRead && text.size() < most) {
        char bytes[1 << 14];
        // With `most` at 20000 the first read asks for 16384 bytes and, if it gets them, the next
        // for 3616.
        const ssize_t count = ::read(source, bytes, std::min(sizeof bytes, most - text.size()));
        isRead = count >= 0;
        if (count <= 0) break;
        text.append(bytes, static_cast<size_t>(count));
    }
    ::close(source);
    // An error halfway drops what was read; an empty file gives an empty string.
    return isRead ? std::optional(std::move(text)) : std::nullopt;
}

FolderLock::FolderLock(const fs::path& folder)
    : handle(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    // Where a folder can't be locked, as on some networks, it goes without.
    const auto isBusy = [this] { return ::flock(handle, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; };
    // 400 trials 5 ms apart make about two seconds. The last answer stays in isTaken.
    for (int trials = 0; trials < 400 && (isTaken = isBusy()); ++trials)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

FolderLock::~FolderLock() {
    // Closing the handle also gives up the lock.
    if (handle >= 0) ::close(handle);
}

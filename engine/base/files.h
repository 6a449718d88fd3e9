// Where the program's own files and the user's files lie, and reading them whole.
#pragma once

#include <cstdint>
#include <filesystem>
#include <initializer_list>
#include <optional>
#include <string>

// A file that comes with the program, named from the top of its folder ("data/materials.yaml").
std::filesystem::path programFile(const std::filesystem::path& name);

// The folder for what the program keeps for this user; made when it is missing. The variable ARMOURER_HOME
// names another one.
std::filesystem::path userFolder();

// The file, or its first bytes, if it has more than `most`. Nothing when it can't be read, or is none, as a
// pipe.
std::optional<std::string> readFile(const std::filesystem::path& file, size_t most = SIZE_MAX);

// Give a damaged file another name, so that it can be begun anew, and tell the user. With others that belong
// to it, by what their names add to its own. False when that can't be done.
bool setAside(const std::filesystem::path& file, std::initializer_list<const char*> companions = {});

// While it lives, others that ask for the same folder wait, but only for seconds: a program may hang.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    // False when another program still changes the folder.
    bool isOurs() const { return !isTaken; }

private:
    const int handle;
    bool isTaken = false;
};

// The file as an address (file://...). Its name may hold characters that mean something else there.
std::string toAddress(const std::filesystem::path& file);

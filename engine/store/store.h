// What the program remembers from run to run: whole numbers, floats and texts, each under a key.
#pragma once

#include <chrono>
#include <filesystem>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

// Which value stays when there is one under the key already. Other programs may have the file open too.
enum class Keep {
    last,
    first,
    least,  // of those greater than 0
};

// What the user should know: the file doesn't take what is written, as its folder can't be written to, or
// else the disk; or it was damaged, and what could be was brought back.
enum class Trouble { none, disk, folder, damage };

// What was written is in the file when the call returns. What the file can't take, as with a full disk, is
// kept as long as the store, and written as soon as the file takes it.
class Store {
public:
    // Opens the file, or begins it. A damaged one is kept under another name, and begun anew with all that
    // can still be read. In ":memory:" the values last as long as the store.
    explicit Store(const std::filesystem::path& file);
    ~Store();
    Store(const Store&) = delete;
    Store& operator=(const Store&) = delete;

    bool has(std::string_view key) const;
    // A missing key reads as 0 or as no text. A value of another kind is converted.
    int getInt(std::string_view key) const;
    float getFloat(std::string_view key) const;
    std::string getText(std::string_view key) const;

    void setInt(std::string_view key, int value, Keep keep = Keep::last);
    void setFloat(std::string_view key, float value, Keep keep = Keep::last);
    void setText(std::string_view key, std::string_view value, Keep keep = Keep::last);

    // Beside the file lies a copy: take from there what the file has lost, and copy it anew. Nothing is ever
    // taken out of the store, so what is missing was damaged. The end of the store does this, too.
    void secure();
    // Once a frame: does so when nothing has been written for a second since the last copy.
    void secureWhenQuiet();

    // Whether there was damage; what was read again may be old.
    bool wasDamaged() const { return isDamaged; }
    // ... and no copy to make up for it.
    bool hasLostValues() const { return isDamaged && !isWholeAgain; }
    // Each is said only once, so that the user is told once.
    Trouble takeTrouble();

private:
    using Clock = std::chrono::steady_clock;

    int connect();
    int open(const std::string& address);
    int rescue();
    bool isReplaced() const;
    void leaveLog();
    void takeFromCopy();
    bool find(std::string_view key) const;
    void write(std::string_view key, Keep keep);
    void add(std::string_view key, Keep keep);
    void flush();

    const std::filesystem::path file;
    sqlite3* base;
    sqlite3_stmt* reading = nullptr;
    sqlite3_stmt* adding = nullptr;
    sqlite3_stmt* writing = nullptr;
    bool isWritten = false;  // all there is
    bool isCopied = true;
    Clock::time_point writtenLast;
    bool isDamaged = false;
    bool isWholeAgain = false;  // but for what is newer than the copy
    Trouble refusal = Trouble::none;
    bool isRefusalTold = false;
    bool isDamageTold = false;
};

// The user's preferences.
Store& preferences();
// Keep the preferences in another file from now on, or in ":memory:".
void openPreferences(const std::filesystem::path& file);

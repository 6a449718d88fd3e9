// What the program remembers from run to run: whole numbers, floats and texts, each under a key.
#pragma once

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
// else the disk; or it was damaged, and so was its copy.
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

    // Beside the file lies a copy from the last time this was called: take from there what the file has lost
    // since, and copy it anew. Nothing is ever taken out of the store, so what is missing was damaged.
    void secure();

    // Whether damage has taken values that the copy didn't hold either.
    bool hasLostValues() const { return isDamaged; }
    // Each is said only once, so that the user is told once.
    Trouble takeTrouble();

private:
    int connect();
    int attach(const std::string& address);
    bool rescue();
    bool find(std::string_view key) const;
    void write(std::string_view key, Keep keep);
    void flush();

    const std::filesystem::path file;
    sqlite3* base = nullptr;
    sqlite3_stmt* reading = nullptr;
    sqlite3_stmt* adding = nullptr;
    sqlite3_stmt* writing = nullptr;
    bool isWritten = false;  // all there is
    bool isDamaged = false;
    Trouble refusal = Trouble::none;
    bool isRefusalTold = false;
    bool isDamageTold = false;
};

// The user's preferences.
Store& preferences();
// Keep the preferences in another file from now on, or in ":memory:".
void openPreferences(const std::filesystem::path& file);

// What the program remembers from run to run: whole numbers, floats and texts, each under a key.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

// What was written is in the file when the call returns. A write that fails is told on stderr.
class Store {
public:
    // Opens the file, or begins it. A damaged one is set aside under another name. When there can be no file
    // at all, the values last as long as the store; so they do in ":memory:".
    explicit Store(const std::filesystem::path& file);
    ~Store();
    Store(const Store&) = delete;
    Store& operator=(const Store&) = delete;

    bool has(std::string_view key) const;
    // A missing key reads as 0 or as no text. A value of another kind is converted.
    int getInt(std::string_view key) const;
    float getFloat(std::string_view key) const;
    std::string getText(std::string_view key) const;

    void setInt(std::string_view key, int value);
    void setFloat(std::string_view key, float value);
    void setText(std::string_view key, std::string_view value);

private:
    int open(const std::string& file);
    void close();
    bool find(std::string_view key) const;
    void write(std::string_view key);

    sqlite3* base = nullptr;
    sqlite3_stmt* reading = nullptr;
    sqlite3_stmt* writing = nullptr;
};

// The user's preferences.
Store& preferences();
// Keep the preferences in another file from now on, or in ":memory:".
void openPreferences(const std::filesystem::path& file);

#include "engine/store/store.h"

#include <sqlite3.h>

#include <iostream>
#include <memory>

#include "engine/base/files.h"

namespace fs = std::filesystem;

namespace {

// With a write-ahead log a write needs no wait for the disk: it outlives the program at once, and a power cut
// takes at most the last ones.
constexpr const char* kPrepare =
    "PRAGMA journal_mode = WAL;"
    "PRAGMA synchronous = NORMAL;"
    "CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID;";

int checkWhole(sqlite3* base) {
    sqlite3_stmt* check = nullptr;
    int result = sqlite3_prepare_v2(base, "PRAGMA integrity_check(1)", -1, &check, nullptr);
    if (result == SQLITE_OK) {
        result = sqlite3_step(check);
        if (result == SQLITE_ROW) {
            const std::string found = reinterpret_cast<const char*>(sqlite3_column_text(check, 0));
            result = found == "ok" ? SQLITE_OK : SQLITE_CORRUPT;
        }
    }
    sqlite3_finalize(check);
    return result;
}

// The log goes along: next to a fresh file it would be taken for that file's own.
void setAside(const std::string& file) {
    std::string aside = file + ".damaged";
    for (int count = 2; fs::exists(aside); ++count)
        aside = file + ".damaged" + std::to_string(count);
    for (const char* part : {"", "-wal", "-shm"}) {
        std::error_code missing;
        fs::rename(file + part, aside + part, missing);
    }
    std::cerr << file << " is damaged. It is kept as " << aside << ", and a new one is begun.\n";
}

// An unfinished reading would hold up the log.
struct Finish {
    sqlite3_stmt* statement;
    ~Finish() { sqlite3_reset(statement); }
};

std::unique_ptr<Store>& openedPreferences() {
    static std::unique_ptr<Store> store;
    return store;
}

}  // namespace

Store::Store(const fs::path& file) {
    int result = open(file);
    if (result == SQLITE_CORRUPT || result == SQLITE_NOTADB) {
        close();
        setAside(file);
        result = open(file);
    }
    if (result != SQLITE_OK) {
        std::cerr << file.string() << " can't be used, nothing will be remembered: " << sqlite3_errmsg(base)
                  << "\n";
        close();
        open(":memory:");
    }
}

Store::~Store() {
    close();
}

int Store::open(const std::string& file) {
    int result = sqlite3_open(file.c_str(), &base);
    sqlite3_busy_timeout(base, 2000);  // the program may run twice
    if (result == SQLITE_OK) result = sqlite3_exec(base, kPrepare, nullptr, nullptr, nullptr);
    if (result == SQLITE_OK) result = checkWhole(base);
    if (result == SQLITE_OK)
        result =
            sqlite3_prepare_v2(base, "SELECT value FROM preferences WHERE key = ?", -1, &reading, nullptr);
    if (result == SQLITE_OK)
        result = sqlite3_prepare_v2(base, "REPLACE INTO preferences VALUES (?, ?)", -1, &writing, nullptr);
    return result;
}

void Store::close() {
    sqlite3_finalize(reading);
    sqlite3_finalize(writing);
    sqlite3_close(base);
    reading = writing = nullptr;
    base = nullptr;
}

bool Store::find(std::string_view key) const {
    sqlite3_bind_text(reading, 1, key.data(), static_cast<int>(key.size()), SQLITE_TRANSIENT);
    return sqlite3_step(reading) == SQLITE_ROW;
}

bool Store::has(std::string_view key) const {
    const Finish finish{reading};
    return find(key);
}

int Store::getInt(std::string_view key) const {
    const Finish finish{reading};
    return find(key) ? sqlite3_column_int(reading, 0) : 0;
}

float Store::getFloat(std::string_view key) const {
    const Finish finish{reading};
    return find(key) ? static_cast<float>(sqlite3_column_double(reading, 0)) : 0;
}

std::string Store::getText(std::string_view key) const {
    const Finish finish{reading};
    if (!find(key)) return {};
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(reading, 0));
    return {text, static_cast<size_t>(sqlite3_column_bytes(reading, 0))};
}

void Store::setInt(std::string_view key, int value) {
    sqlite3_bind_int(writing, 2, value);
    write(key);
}

void Store::setFloat(std::string_view key, float value) {
    sqlite3_bind_double(writing, 2, value);
    write(key);
}

void Store::setText(std::string_view key, std::string_view value) {
    sqlite3_bind_text(writing, 2, value.data(), static_cast<int>(value.size()), SQLITE_TRANSIENT);
    write(key);
}

void Store::write(std::string_view key) {
    sqlite3_bind_text(writing, 1, key.data(), static_cast<int>(key.size()), SQLITE_TRANSIENT);
    if (sqlite3_step(writing) != SQLITE_DONE)
        std::cerr << "The preference " << key << " can't be kept: " << sqlite3_errmsg(base) << "\n";
    sqlite3_reset(writing);
}

Store& preferences() {
    if (!openedPreferences()) openPreferences(userFolder() / "preferences.db");
    return *openedPreferences();
}

void openPreferences(const fs::path& file) {
    openedPreferences() = std::make_unique<Store>(file);
}

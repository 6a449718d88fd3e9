#include "engine/store/store.h"

#include <sqlite3.h>
#include <unistd.h>

#include <iostream>
#include <memory>
#include <utility>

#include "engine/base/files.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kMemory = ":memory:";
constexpr const char* kParts[] = {"", "-wal", "-shm"};  // of a file: its log lies beside it

// With a write-ahead log a write needs no wait for the disk: it outlives the program at once, and a power cut
// takes at most the last ones.
constexpr const char* kPrepare =
    "PRAGMA file.journal_mode = WAL;"
    "PRAGMA file.synchronous = NORMAL;"
    "CREATE TABLE IF NOT EXISTS file.preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID;";

// Every value waits here, in memory, until the file has taken it.
constexpr const char* kPrepareWaiting =
    "CREATE TABLE waiting (key TEXT PRIMARY KEY, value, keep INTEGER) WITHOUT ROWID;";

constexpr const char* kRead =
    "SELECT value FROM waiting WHERE key = ?1 UNION ALL SELECT value FROM file.preferences WHERE key = ?1";

// Does a fresh value take the place of the one that is there? `keep` is where the fresh one's rule is found.
std::string replaces(const std::string& keep) {
    return "CASE " + keep + " WHEN " + std::to_string(static_cast<int>(Keep::first)) + " THEN 0 WHEN " +
           std::to_string(static_cast<int>(Keep::least)) +
           " THEN (value > 0 AND value <= excluded.value) IS NOT 1"
           " ELSE value IS NOT excluded.value END";
}

const std::string kAdd =
    "INSERT INTO waiting VALUES (?1, ?2, ?3)"
    " ON CONFLICT (key) DO UPDATE SET value = excluded.value, keep = excluded.keep WHERE " +
    replaces("excluded.keep");

const std::string kWrite =
    "INSERT INTO file.preferences SELECT key, value FROM waiting WHERE true"
    " ON CONFLICT (key) DO UPDATE SET value = excluded.value WHERE " +
    replaces("(SELECT keep FROM waiting WHERE key = excluded.key)");

struct Finalize {
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, Finalize>;

// Null when the statement makes no sense, as for a table that isn't there.
Statement prepare(sqlite3* base, const std::string& text) {
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(base, text.c_str(), -1, &statement, nullptr);
    return Statement(statement);
}

int run(sqlite3* base, const std::string& text) {
    return sqlite3_exec(base, text.c_str(), nullptr, nullptr, nullptr);
}

std::string textIn(sqlite3_stmt* row, int column) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
    return {text, static_cast<size_t>(sqlite3_column_bytes(row, column))};
}

int checkWhole(sqlite3* base) {
    const Statement check = prepare(base, "PRAGMA file.integrity_check(1)");
    const int result = sqlite3_step(check.get());
    if (result != SQLITE_ROW) return result;
    return textIn(check.get(), 0) == "ok" ? SQLITE_OK : SQLITE_CORRUPT;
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

Store::Store(const fs::path& path) : file(path) {
    sqlite3_open_v2(kMemory, &base, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_URI, nullptr);
    sqlite3_busy_timeout(base, 2000);  // the program may run twice
    run(base, kPrepareWaiting);
    std::error_code missing;
    isDamaged = fs::file_size(file, missing) == 0 && !missing;  // cut to nothing
    isWritten = connect() == SQLITE_OK;
    reading = prepare(base, kRead).release();
    adding = prepare(base, kAdd).release();
    writing = prepare(base, kWrite).release();
}

Store::~Store() {
    if (!isWritten) flush();
    sqlite3_finalize(reading);
    sqlite3_finalize(adding);
    sqlite3_finalize(writing);
    sqlite3_close(base);
}

// A file that can't be opened for writing is opened for reading, if it can be. Tells what stands against
// writing.
int Store::connect() {
    const std::string address = file == kMemory ? kMemory : toAddress(fs::absolute(file));
    const auto open = [&] {
        const int result = attach(address);
        return result == SQLITE_OK ? checkWhole(base) : result;
    };
    int result = open();
    if (result == SQLITE_CORRUPT || result == SQLITE_NOTADB) {
        isDamaged = true;
        if (rescue()) result = open();
    }
    // Without the right or the room to write there can be no log, and a file that has one opens only when it
    // is said to be unchanging.
    if (result != SQLITE_OK && attach(address + "?immutable=1") != SQLITE_OK) attach(kMemory);
    return result;
}

int Store::attach(const std::string& address) {
    run(base, "DETACH file");
    const Statement attaching = prepare(base, "ATTACH ? AS file");
    sqlite3_bind_text(attaching.get(), 1, address.c_str(), -1, SQLITE_TRANSIENT);
    const int result = sqlite3_step(attaching.get());
    return result == SQLITE_DONE ? run(base, kPrepare) : result;
}

// Begins the damaged file anew. Only when that has worked the damaged one leaves its place.
bool Store::rescue() {
    const std::string fresh = file.string() + ".new";
    std::error_code failed;
    for (const char* part : kParts)
        fs::remove(fresh + part, failed);
    {
        Store rescued(fresh);
        // Reading ends at a damaged page. What is behind it is reached from the other end.
        for (const char* order : {"ASC", "DESC"}) {
            const Statement row =
                prepare(base, std::string("SELECT key, value FROM file.preferences ORDER BY key ") + order);
            while (sqlite3_step(row.get()) == SQLITE_ROW) {
                sqlite3_bind_value(rescued.adding, 2, sqlite3_column_value(row.get(), 1));
                rescued.write(textIn(row.get(), 0), Keep::first);
            }
        }
        if (!rescued.isWritten) return false;
    }
    run(base, "DETACH file");
    // The log goes along: next to a fresh file it would be taken for that file's own.
    if (!setAside(file, {"-wal", "-shm"})) return false;
    fs::rename(fresh, file, failed);
    std::cerr << "All that can still be read is taken over.\n";
    return true;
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
    return find(key) ? textIn(reading, 0) : "";
}

void Store::setInt(std::string_view key, int value, Keep keep) {
    sqlite3_bind_int(adding, 2, value);
    write(key, keep);
}

void Store::setFloat(std::string_view key, float value, Keep keep) {
    sqlite3_bind_double(adding, 2, value);
    write(key, keep);
}

void Store::setText(std::string_view key, std::string_view value, Keep keep) {
    sqlite3_bind_text(adding, 2, value.data(), static_cast<int>(value.size()), SQLITE_TRANSIENT);
    write(key, keep);
}

void Store::write(std::string_view key, Keep keep) {
    sqlite3_bind_text(adding, 1, key.data(), static_cast<int>(key.size()), SQLITE_TRANSIENT);
    sqlite3_bind_int(adding, 3, static_cast<int>(keep));
    sqlite3_step(adding);
    sqlite3_reset(adding);
    flush();
}

// Writes all that waits, if the file takes it.
void Store::flush() {
    int result = isWritten ? SQLITE_OK : connect();
    if (result == SQLITE_OK) {
        sqlite3_step(writing);
        result = sqlite3_reset(writing);
    }
    isWritten = result == SQLITE_OK;
    if (isWritten) run(base, "DELETE FROM waiting");
    if (isWritten || refusal != Trouble::none) return;
    const bool isBarred = result == SQLITE_CANTOPEN || result == SQLITE_READONLY || result == SQLITE_PERM;
    refusal = isBarred ? Trouble::folder : Trouble::disk;
    std::cerr << file.string() << " can't be written (" << sqlite3_errstr(result)
              << "). What is new is kept until it can be, or the program ends.\n";
}

void Store::secure() {
    if (!isWritten || file == kMemory) return;
    const std::string copy = file.string() + ".copy";
    const auto runWith = [&](const char* text, const std::string& name) {
        const Statement statement = prepare(base, text);
        sqlite3_bind_text(statement.get(), 1, name.c_str(), -1, SQLITE_TRANSIENT);
        return sqlite3_step(statement.get()) == SQLITE_DONE;
    };
    if (fs::exists(copy) && runWith("ATTACH ? AS copy", toAddress(fs::absolute(copy)) + "?mode=ro")) {
        const int before = sqlite3_total_changes(base);
        const int taken =
            run(base, "INSERT OR IGNORE INTO file.preferences SELECT key, value FROM copy.preferences");
        if (taken == SQLITE_OK) isDamaged = false;
        if (const int lost = sqlite3_total_changes(base) - before; lost > 0) {
            std::cerr << file.string() << " had lost " << lost << " of its values. They are taken from "
                      << copy << ".\n";
        }
        run(base, "DETACH copy");
    }
    // The old copy stays until the new one is whole. The program may run twice.
    const std::string fresh = copy + std::to_string(::getpid());
    std::error_code failed;
    if (runWith("VACUUM file INTO ?", fresh)) fs::rename(fresh, copy, failed);
    fs::remove(fresh, failed);
}

Trouble Store::takeTrouble() {
    if (isDamaged && !std::exchange(isDamageTold, true)) return Trouble::damage;
    if (refusal == Trouble::none || std::exchange(isRefusalTold, true)) return Trouble::none;
    return refusal;
}

Store& preferences() {
    if (!openedPreferences()) openPreferences(userFolder() / "preferences.db");
    return *openedPreferences();
}

void openPreferences(const fs::path& file) {
    openedPreferences() = std::make_unique<Store>(file);
    openedPreferences()->secure();
}

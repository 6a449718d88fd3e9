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

// One of the values counts how often the file was written: one that lags behind its copy has lost its log.
// Each file counts from a number of its own, so that the copy of another one is far away.
constexpr const char* kCount = "written";
constexpr const char* kIsBehindCopy =
    "SELECT 1 FROM file.preferences AS file JOIN copy.preferences AS copy USING (key)"
    " WHERE key = 'written' AND copy.value - file.value BETWEEN 1 AND 1000000000";

const std::string kWrite =
    "INSERT INTO file.preferences SELECT key, value FROM waiting"
    " UNION ALL SELECT 'written', random() >> 1 WHERE 'written' NOT IN (SELECT key FROM waiting)"
    " ON CONFLICT (key) DO UPDATE SET value = iif(key = 'written', value + 1, excluded.value)"
    " WHERE key = 'written' OR " +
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

bool isDamage(int result) {
    return result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
}

// An unfinished reading would hold up the log.
struct Finish {
    sqlite3_stmt* statement;
    ~Finish() { sqlite3_reset(statement); }
};

fs::path copyOf(const fs::path& file) {
    return file.string() + ".copy";
}

std::unique_ptr<Store>& openedPreferences() {
    static std::unique_ptr<Store> store;
    return store;
}

}  // namespace

Store::Store(const fs::path& path) : file(path) {
    sqlite3_open_v2(kMemory, &base, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_URI, nullptr);
    sqlite3_busy_timeout(base, 2000);  // the program may run twice
    run(base, kPrepareWaiting);
    // Cut to nothing; without a copy it is new, and another program may be about to fill it.
    std::error_code missing;
    isDamaged = fs::exists(copyOf(file), missing) && fs::file_size(file, missing) == 0 && !missing;
    isWritten = connect() == SQLITE_OK;
    reading = prepare(base, kRead).release();
    adding = prepare(base, kAdd).release();
    writing = prepare(base, kWrite).release();
}

Store::~Store() {
    if (!isWritten) flush();
    if (!isCopied) secure();
    leaveLog();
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
    if (isDamage(result)) {
        isDamaged = true;
        if (rescue()) result = open();
    }
    // Without the right or the room to write there can be no log, and a file that has one opens only when it
    // is said to be unchanging.
    if (result != SQLITE_OK && attach(address + "?immutable=1") != SQLITE_OK) attach(kMemory);
    return result;
}

int Store::attach(const std::string& address) {
    leaveLog();
    run(base, "DETACH file");
    const Statement attaching = prepare(base, "ATTACH ? AS file");
    sqlite3_bind_text(attaching.get(), 1, address.c_str(), -1, SQLITE_TRANSIENT);
    const int result = sqlite3_step(attaching.get());
    return result == SQLITE_DONE ? run(base, kPrepare) : result;
}

// Whether another program has found the file damaged, and begun it anew.
bool Store::isReplaced() const {
    int hasMoved = 0;
    sqlite3_file_control(base, "file", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    return hasMoved != 0;
}

// Before the file is closed: the log that lies beside a replaced one belongs to the new one.
void Store::leaveLog() {
    sqlite3_db_config(base, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, isReplaced() ? 1 : 0, nullptr);
}

// Begins the damaged file anew. Only when that has worked the damaged one leaves its place.
bool Store::rescue() {
    const std::string fresh = file.string() + ".new";
    std::error_code failed;
    for (const char* part : kParts)
        fs::remove(fresh + part, failed);
    {
        Store rescued(fresh);
        // Else a file that was cut short can't be opened.
        sqlite3_db_config(base, SQLITE_DBCONFIG_WRITABLE_SCHEMA, 1, nullptr);
        attach(toAddress(fs::absolute(file)));
        // Reading ends at a damaged page. What is behind it is reached from the other end.
        for (const char* order : {"ASC", "DESC"}) {
            const Statement row =
                prepare(base, std::string("SELECT key, value FROM file.preferences ORDER BY key ") + order);
            while (sqlite3_step(row.get()) == SQLITE_ROW) {
                sqlite3_bind_value(rescued.adding, 2, sqlite3_column_value(row.get(), 1));
                rescued.add(textIn(row.get(), 0), Keep::first);
            }
        }
        sqlite3_db_config(base, SQLITE_DBCONFIG_WRITABLE_SCHEMA, 0, nullptr);
        rescued.flush();
        rescued.isCopied = true;  // it needs none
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
    add(key, keep);
    flush();
}

// The value that is bound already waits from now on.
void Store::add(std::string_view key, Keep keep) {
    sqlite3_bind_text(adding, 1, key.data(), static_cast<int>(key.size()), SQLITE_TRANSIENT);
    sqlite3_bind_int(adding, 3, static_cast<int>(keep));
    sqlite3_step(adding);
    sqlite3_reset(adding);
}

// Writes all that waits, if the file takes it.
void Store::flush() {
    const auto write = [this] {
        sqlite3_step(writing);
        return sqlite3_reset(writing);
    };
    const bool isOpen = isWritten && !isReplaced();
    int result = isOpen ? write() : SQLITE_OK;
    if (!isOpen || isDamage(result)) {
        const FolderLock others(file.parent_path());
        result = connect();
        if (result == SQLITE_OK) result = write();
    }
    isWritten = result == SQLITE_OK;
    isCopied = false;
    writtenLast = Clock::now();
    if (isWritten) run(base, "DELETE FROM waiting");
    if (isWritten || refusal != Trouble::none) return;
    const bool isBarred = result == SQLITE_CANTOPEN || result == SQLITE_READONLY || result == SQLITE_PERM;
    refusal = isBarred ? Trouble::folder : Trouble::disk;
    std::cerr << file.string() << " can't be written (" << sqlite3_errstr(result)
              << "). What is new is kept until it can be, or the program ends.\n";
}

void Store::secure() {
    isCopied = true;
    if (!isWritten || file == kMemory) return;
    const std::string copy = copyOf(file);
    const auto runWith = [&](const char* text, const std::string& name) {
        const Statement statement = prepare(base, text);
        sqlite3_bind_text(statement.get(), 1, name.c_str(), -1, SQLITE_TRANSIENT);
        return sqlite3_step(statement.get()) == SQLITE_DONE;
    };
    if (fs::exists(copy) && runWith("ATTACH ? AS copy", toAddress(fs::absolute(copy)) + "?mode=ro")) {
        takeFromCopy();
        run(base, "DETACH copy");
    }
    if (!has(kCount)) return;  // nothing was ever written, or nothing of it is left
    // The old copy stays until the new one is whole. The program may run twice.
    const std::string fresh = copy + std::to_string(::getpid());
    std::error_code failed;
    if (runWith("VACUUM file INTO ?", fresh)) fs::rename(fresh, copy, failed);
    fs::remove(fresh, failed);
}

// What the file has lost, or all that is newer there, if it has lost its log.
void Store::takeFromCopy() {
    run(base, "BEGIN IMMEDIATE");
    const bool isBehind = sqlite3_step(prepare(base, kIsBehindCopy).get()) == SQLITE_ROW;
    const int before = sqlite3_total_changes(base);
    const int taken = run(
        base,
        std::string("INSERT INTO file.preferences SELECT key, value FROM copy.preferences"
                    " WHERE true ON CONFLICT (key) DO ") +
            (isBehind ? "UPDATE SET value = excluded.value WHERE value IS NOT excluded.value" : "NOTHING"));
    const int lost = sqlite3_total_changes(base) - before;
    run(base, taken == SQLITE_OK ? "COMMIT" : "ROLLBACK");
    if (taken != SQLITE_OK) return;
    isWholeAgain = true;
    if (lost == 0) return;
    isDamaged = true;
    std::cerr << file.string() << " had lost " << lost << " of its values. They are taken from its copy.\n";
}

void Store::secureWhenQuiet() {
    if (!isCopied && Clock::now() - writtenLast > std::chrono::seconds(1)) secure();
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
    openedPreferences().reset();
    const FolderLock others(file.parent_path());
    openedPreferences() = std::make_unique<Store>(file);
    openedPreferences()->secure();
}

#include "engine/store/store.h"

#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <iostream>
#include <iterator>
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

// Opens one more file, for statements to call it by that name.
int attach(sqlite3* base, const std::string& address, const std::string& name) {
    const Statement attaching = prepare(base, "ATTACH ? AS " + name);
    sqlite3_bind_text(attaching.get(), 1, address.c_str(), -1, SQLITE_TRANSIENT);
    const int result = sqlite3_step(attaching.get());
    return result == SQLITE_DONE ? SQLITE_OK : result;
}

struct Close {
    void operator()(sqlite3* base) const { sqlite3_close(base); }
};
using Connection = std::unique_ptr<sqlite3, Close>;

// Files are attached to it, so that all of them have to keep their texts as it does.
Connection connectToMemory() {
    sqlite3* base = nullptr;
    sqlite3_open_v2(kMemory, &base, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_URI, nullptr);
    sqlite3_busy_timeout(base, 2000);  // the program may run twice
    return Connection(base);
}

// Writes into the fresh file what can be read of the damaged one.
int takeWhatIsLeft(sqlite3* base, const std::string& damaged) {
    // In a connection of its own it harms no statement for the fresh one.
    const Connection old = connectToMemory();
    // Else a file that was cut short can't be opened.
    sqlite3_db_config(old.get(), SQLITE_DBCONFIG_WRITABLE_SCHEMA, 1, nullptr);
    attach(old.get(), damaged, "damaged");
    run(base, "BEGIN");
    const Statement taking = prepare(base, "INSERT OR IGNORE INTO file.preferences VALUES (?, ?)");
    int result = SQLITE_OK;
    // Reading ends at a damaged page. What is behind it is reached from the other end.
    for (const char* order : {"ASC", "DESC"}) {
        const Statement row = prepare(
            old.get(), std::string("SELECT key, value FROM damaged.preferences ORDER BY key ") + order);
        while (result == SQLITE_OK && sqlite3_step(row.get()) == SQLITE_ROW) {
            for (const int column : {0, 1})
                sqlite3_bind_value(taking.get(), column + 1, sqlite3_column_value(row.get(), column));
            sqlite3_step(taking.get());
            result = sqlite3_reset(taking.get());
        }
    }
    if (result == SQLITE_OK) return run(base, "COMMIT");
    run(base, "ROLLBACK");
    return result;
}

int checkWhole(sqlite3* base) {
    const Statement check = prepare(base, "PRAGMA file.integrity_check(1)");
    const int result = sqlite3_step(check.get());
    if (result != SQLITE_ROW) return result;
    return textIn(check.get(), 0) == "ok" ? SQLITE_OK : SQLITE_CORRUPT;
}

// Whether the file itself may be what stands against it. One that others use, or that finds no room, is
// whole.
bool mayBeDamage(int result) {
    constexpr int kOthers[] = {SQLITE_OK,       SQLITE_BUSY, SQLITE_LOCKED,
                               SQLITE_PROTOCOL, SQLITE_FULL, SQLITE_NOMEM};
    return std::ranges::find(kOthers, result) == std::end(kOthers);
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

Store::Store(const fs::path& path) : file(path), base(connectToMemory().release()) {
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

// A file that can't be opened for writing is opened for reading, if it can be, or else its copy. Tells what
// stands against writing.
int Store::connect() {
    const std::string address = file == kMemory ? kMemory : toAddress(fs::absolute(file));
    const auto openWhole = [&] {
        const int result = open(address);
        if (result != SQLITE_OK) return result;
        return sqlite3_db_readonly(base, "file") == 1 ? SQLITE_READONLY : checkWhole(base);
    };
    int result = openWhole();
    std::error_code missing;
    if (mayBeDamage(result) && fs::exists(file, missing)) {
        result = rescue();
        if (result == SQLITE_OK) {
            isDamaged = true;
            result = openWhole();
            takeFromCopy();
        }
    }
    // Without the right or the room to write there can be no log, and a file that has one opens only when it
    // is said to be unchanging.
    constexpr const char* kUnchanging = "?immutable=1";
    if (result != SQLITE_OK && open(address + kUnchanging) != SQLITE_OK &&
        open(toAddress(fs::absolute(copyOf(file))) + kUnchanging) != SQLITE_OK)
        open(kMemory);
    return result;
}

int Store::open(const std::string& address) {
    leaveLog();
    run(base, "DETACH file");
    const int result = attach(base, address, "file");
    return result == SQLITE_OK ? run(base, kPrepare) : result;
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

// Begins the damaged file anew. Only when that has worked the damaged one leaves its place: what keeps a
// fresh one from being written, too, is no damage.
int Store::rescue() {
    const std::string fresh = file.string() + ".new";
    const auto removeFresh = [&] {
        std::error_code missing;
        for (const char* part : kParts)
            fs::remove(fresh + part, missing);
    };
    removeFresh();
    int result = open(toAddress(fs::absolute(fresh)));
    if (result == SQLITE_OK) result = takeWhatIsLeft(base, toAddress(fs::absolute(file)));
    run(base, "DETACH file");
    // The log goes along: next to a fresh file it would be taken for that file's own.
    if (result == SQLITE_OK && !setAside(file, {"-wal", "-shm"})) result = SQLITE_CANTOPEN;
    if (result != SQLITE_OK) {
        removeFresh();
        return result;
    }
    std::error_code failed;
    fs::rename(fresh, file, failed);
    std::cerr << "All that can still be read is taken over.\n";
    return SQLITE_OK;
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
    if (!isOpen || mayBeDamage(result)) {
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
    const FolderLock others(file.parent_path());  // else the older of two copies could stay
    takeFromCopy();
    if (!has(kCount)) return;  // nothing was ever written, or nothing of it is left
    // The old copy stays until the new one is whole.
    const std::string copy = copyOf(file);
    const std::string fresh = copy + std::to_string(::getpid());
    const Statement copying = prepare(base, "VACUUM file INTO ?");
    sqlite3_bind_text(copying.get(), 1, fresh.c_str(), -1, SQLITE_TRANSIENT);
    std::error_code failed;
    if (sqlite3_step(copying.get()) == SQLITE_DONE) fs::rename(fresh, copy, failed);
    fs::remove(fresh, failed);
}

// What the file has lost, or all that is newer there, if it has lost its log.
void Store::takeFromCopy() {
    const fs::path copy = copyOf(file);
    std::error_code missing;
    if (!fs::exists(copy, missing) ||
        attach(base, toAddress(fs::absolute(copy)) + "?mode=ro", "copy") != SQLITE_OK)
        return;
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
    run(base, "DETACH copy");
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
    {
        const FolderLock others(file.parent_path());
        openedPreferences() = std::make_unique<Store>(file);
    }
    openedPreferences()->secure();
}

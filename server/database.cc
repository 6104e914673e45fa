/*
 * Runs SQL on one SQLite connection and turns its error codes into exceptions. `Query` does the
 * main work: it takes a statement from `Prepare`, binds the arguments, collects the rows and
 * resets the statement for its next use. `Execute` and `Find` are built on it, while
 * `ExecuteScript` goes past the cache of statements.
 */
#include "server/database.h"

#include <fmt/format.h>
#include <sqlite3.h>

#include <utility>

#include "base/scope_exit.h"
#include "base/text.h"

namespace game::server {
namespace {

// SQLite would bind a null pointer as NULL.
const char* NotNull(std::string_view text) { return text.empty() ? "" : text.data(); }

int Bind(sqlite3_stmt* statement, int index, int64_t value) { return sqlite3_bind_int64(statement, index, value); }

// The null destructor tells SQLite not to copy the text, so it must stay alive until `Query`
// clears the bindings.
int Bind(sqlite3_stmt* statement, int index, std::string_view text) {
  return sqlite3_bind_text64(statement, index, NotNull(text), text.size(), nullptr, SQLITE_UTF8);
}

int Bind(sqlite3_stmt* statement, int index, Database::Blob blob) {
  return sqlite3_bind_blob64(statement, index, NotNull(blob.Bytes), blob.Bytes.size(), nullptr);
}

Database::Row ReadRow(sqlite3_stmt* statement) {
  Database::Row row;
  for (int i = 0; i < sqlite3_column_count(statement); ++i) {
    // SQLite converts numbers to text here, so 42 arrives as "42". The size is read afterwards
    // because this call may change it.
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, i));
    row.Columns.emplace_back(bytes ? bytes : "", static_cast<size_t>(sqlite3_column_bytes(statement, i)));
  }
  return row;
}

}  // namespace

int64_t Database::Row::Int64(size_t column) const { return ParseNumber<int64_t>(Text(column)).value_or(0); }

// Closing fails while statements exist. `statements_` is declared after `database_` and so is
// destroyed first.
void Database::Closer::operator()(sqlite3* database) const { sqlite3_close(database); }
void Database::Closer::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

Database::Database(const std::filesystem::path& file) {
  sqlite3* opened = nullptr;
  const int result = sqlite3_open(file.c_str(), &opened);
  // Even a failed open can give a handle, which has to be closed and holds the message that
  // `Check` reads.
  database_.reset(opened);
  try {
    Check(result);
    // The empty transaction takes the lock at once, and the locking mode keeps it afterwards.
    ExecuteScript(
        "PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;"
        "BEGIN EXCLUSIVE; COMMIT");
  } catch (const DatabaseError& error) {
    throw DatabaseError(fmt::format("{}: {}", error.what(), file.string()));
  }
}

void Database::ExecuteScript(const char* sql) { Check(sqlite3_exec(database_.get(), sql, nullptr, nullptr, nullptr)); }

int Database::Execute(std::string_view sql, Arguments arguments) {
  Query(sql, arguments);
  return sqlite3_changes(database_.get());
}

std::vector<Database::Row> Database::Query(std::string_view sql, Arguments arguments) {
  sqlite3_stmt* statement = Prepare(sql);
  // Also runs when a step throws. A statement that wasn't reset would refuse new bindings.
  const ScopeExit reset([&] {
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
  });
  int index = 0;
  for (const auto& argument : arguments) {
    Check(std::visit([&](const auto& value) { return Bind(statement, ++index, value); }, argument));
  }
  std::vector<Row> rows;
  int result = 0;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) rows.push_back(ReadRow(statement));
  // `SQLITE_DONE` is the normal end, but `Check` would throw for it.
  if (result != SQLITE_DONE) Check(result);
  return rows;
}

std::optional<Database::Row> Database::Find(std::string_view sql, Arguments arguments) {
  std::vector<Row> rows = Query(sql, arguments);
  return rows.empty() ? std::nullopt : std::optional(std::move(rows.front()));
}

int64_t Database::ChangeCount() const { return sqlite3_total_changes64(database_.get()); }

bool Database::IsInTransaction() const { return !sqlite3_get_autocommit(database_.get()); }

void Database::Rollback() noexcept {
  // SQLite ends the transaction itself after some errors, and a second rollback would fail.
  if (IsInTransaction()) sqlite3_exec(database_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Check(int result) const {
  if (result != SQLITE_OK) throw DatabaseError(fmt::format("[Database] {}", sqlite3_errmsg(database_.get())));
}

// The key is the exact SQL text and entries stay until the end, so pass changing values as
// arguments. Only the first statement in the text is compiled.
sqlite3_stmt* Database::Prepare(std::string_view sql) {
  if (const auto found = statements_.find(sql); found != statements_.end()) return found->second.get();
  sqlite3_stmt* statement = nullptr;
  Check(sqlite3_prepare_v2(database_.get(), sql.data(), static_cast<int>(sql.size()), &statement, nullptr));
  statements_[std::string(sql)].reset(statement);
  return statement;
}

}  // namespace game::server

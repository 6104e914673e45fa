#pragma once

#include <cstdint>
#include <filesystem>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace game::server {

class DatabaseError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// An SQLite file. A committed transaction survives a crash of the process or the machine. Use it from one thread at a
/// time. All methods throw `DatabaseError`.
class Database {
 public:
  /// For a `?` in a statement. Wrap anything that isn't UTF-8 in a `Blob`.
  struct Blob {
    std::string_view Bytes;
  };
  using Arguments = std::initializer_list<std::variant<int64_t, std::string_view, Blob>>;

  /// NULL reads as an empty text or as 0.
  struct Row {
    std::vector<std::string> Columns;

    const std::string& Text(size_t column) const { return Columns.at(column); }
    int64_t Int64(size_t column) const;
    int32_t Int32(size_t column) const { return static_cast<int32_t>(Int64(column)); }
  };

  /// Opens or creates the file, and locks it against other servers. ":memory:" gives a database without a file.
  explicit Database(const std::filesystem::path& file);

  /// Runs several statements, such as those that create tables.
  void ExecuteScript(const char* sql);
  /// Returns the number of rows that were inserted, updated or deleted.
  int Execute(std::string_view sql, Arguments arguments = {});
  std::vector<Row> Query(std::string_view sql, Arguments arguments = {});
  /// The first row, if there is one.
  std::optional<Row> Find(std::string_view sql, Arguments arguments = {});

  /// How many rows have been inserted, updated or deleted since the file was opened.
  int64_t ChangeCount() const;
  /// Whether a transaction is open.
  bool IsInTransaction() const;
  /// Rolls back the open transaction, if there is one.
  void Rollback() noexcept;

 private:
  struct Closer {
    void operator()(sqlite3* database) const;
    void operator()(sqlite3_stmt* statement) const;
  };

  void Check(int result) const;
  sqlite3_stmt* Prepare(std::string_view sql);

  std::unique_ptr<sqlite3, Closer> database_;
  std::map<std::string, std::unique_ptr<sqlite3_stmt, Closer>, std::less<>> statements_;
};

}  // namespace game::server

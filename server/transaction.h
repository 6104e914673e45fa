#pragma once

#include <map>
#include <string>

#include "schemas/server/account.pb.h"
#include "server/database.h"

namespace game::server {

/// A database transaction with the accounts that it has loaded. Unless it is committed, nothing that happened during
/// its life is stored. Only one can be open at a time.
class Transaction {
 public:
  static void CreateTables(Database& database);

  explicit Transaction(Database& database);
  Transaction(const Transaction&) = delete;
  Transaction& operator=(const Transaction&) = delete;
  ~Transaction() { database_.Rollback(); }

  Database& Db() { return database_; }

  /// Changes to the account are saved by `Commit`. Throws if there is no such account.
  Account& GetAccount(const std::string& id);
  /// Throws if the id is taken.
  Account& CreateAccount(const std::string& id);

  /// Writes the changed accounts. Returns whether anything has changed since the transaction began.
  bool Save();
  /// Returns when the changes are on disk.
  void Commit();

 private:
  struct Loaded {
    Account Current;
    std::string StoredBytes;
  };

  Database& database_;
  int64_t changesBefore_;
  std::map<std::string, Loaded> accounts_;
};

}  // namespace game::server

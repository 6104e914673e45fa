#include "server/transaction.h"

#include <stdexcept>
#include <utility>

#include "simulation/entities/any_utils.h"

namespace game::server {

void Transaction::CreateTables(Database& database) {
  // The name is repeated outside the data, for queries over many players.
  database.ExecuteScript("CREATE TABLE IF NOT EXISTS accounts (id TEXT PRIMARY KEY, name TEXT, data BLOB)");
}

Transaction::Transaction(Database& database) : database_(database), changesBefore_(database.ChangeCount()) {
  database_.Execute("BEGIN");
}

Account& Transaction::GetAccount(const std::string& id) {
  if (const auto found = accounts_.find(id); found != accounts_.end()) return found->second.Current;
  const auto row = database_.Find("SELECT data FROM accounts WHERE id = ?", {id});
  if (!row) throw std::out_of_range("[Transaction] There is no account " + id);
  Loaded loaded{.Current = {}, .StoredBytes = row->Text(0)};
  ProtoUtils::Parse(loaded.StoredBytes, &loaded.Current);
  return accounts_.emplace(id, std::move(loaded)).first->second.Current;
}

Account& Transaction::CreateAccount(const std::string& id) {
  database_.Execute("INSERT INTO accounts (id) VALUES (?)", {id});
  Account& account = accounts_[id].Current;
  account.set_id(id);
  return account;
}

bool Transaction::Save() {
  for (auto& [id, account] : accounts_) {
    std::string bytes = ProtoUtils::ToBytes(account.Current);
    if (bytes == account.StoredBytes) continue;
    database_.Execute("UPDATE accounts SET name = ?, data = ? WHERE id = ?",
                      {account.Current.name(), Database::Blob{bytes}, id});
    account.StoredBytes = std::move(bytes);
  }
  return database_.ChangeCount() != changesBefore_;
}

void Transaction::Commit() {
  Save();
  database_.Execute("COMMIT");
}

}  // namespace game::server

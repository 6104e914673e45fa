/*
 * Loads accounts on demand, hands out references to the copies in memory, and writes back those
 * whose serialized form has changed. Each write also updates the account's row in `players`, which
 * keeps names and ratings searchable by SQL. The destructor rolls back, so callers have to reach
 * Commit for their changes to last.
 */
#include "server/transaction.h"

#include <stdexcept>
#include <utility>
#include <vector>

#include "protocol/player_names.h"
#include "simulation/entities/any_utils.h"

namespace game::server {
namespace {

// The condition on the update leaves a row with the same name and rating untouched. The search
// name needs no comparison of its own, since it is derived from the name. Columns such as
// `alliance` aren't mentioned and so keep their values.
void UpdatePlayer(Database& database, const Account& account) {
  database.Execute(
      "INSERT INTO players (id, name, search_name, rating) VALUES (?1, ?2, ?3, ?4)"
      " ON CONFLICT DO UPDATE SET name = ?2, search_name = ?3, rating = ?4 WHERE name != ?2 OR rating != ?4",
      {account.id(), account.name(), FoldCase(account.name()), account.rating()});
}

/// Earlier builds had no table of players.
void AddMissingPlayers(Database& database) {
  std::string lastId;
  while (true) {
    // One transaction for each batch of up to 1000 limits how many loaded accounts are in memory
    // at once.
    Transaction transaction(database);
    const std::vector<Database::Row> missing = database.Query(
        "SELECT id FROM accounts WHERE id > ? AND id NOT IN (SELECT id FROM players) ORDER BY id LIMIT 1000", {lastId});
    if (missing.empty()) return;
    for (const Database::Row& row : missing) UpdatePlayer(database, transaction.GetAccount(row.Text(0)));
    transaction.Commit();
    lastId = missing.back().Text(0);
  }
}

}  // namespace

void Transaction::CreateTables(Database& database) {
  // `players` has what queries over many players need. The accounts are too large to read them all.
  database.ExecuteScript(
      "CREATE TABLE IF NOT EXISTS accounts (id TEXT PRIMARY KEY, name TEXT, data BLOB);"
      "CREATE TABLE IF NOT EXISTS players (id TEXT PRIMARY KEY, name TEXT, search_name TEXT, rating INTEGER,"
      " alliance INTEGER, role INTEGER, joined INTEGER, had_gift INTEGER DEFAULT 0)");
  // Comes after the script because it reads both tables, and outside any transaction because it
  // opens its own.
  AddMissingPlayers(database);
}

Transaction::Transaction(Database& database) : database_(database), changesBefore_(database.ChangeCount()) {
  database_.Execute("BEGIN");
}

Account& Transaction::GetAccount(const std::string& id) {
  // A second call returns the same object, so all callers see each other's edits. References stay
  // valid as more accounts are loaded, because a map doesn't move its elements.
  if (const auto found = accounts_.find(id); found != accounts_.end()) return found->second.Current;
  const auto row = database_.Find("SELECT data FROM accounts WHERE id = ?", {id});
  if (!row) throw std::out_of_range("[Transaction] There is no account " + id);
  Loaded loaded{.Current = {}, .StoredBytes = row->Text(0)};
  ProtoUtils::Parse(loaded.StoredBytes, &loaded.Current);
  return accounts_.emplace(id, std::move(loaded)).first->second.Current;
}

Account& Transaction::CreateAccount(const std::string& id) {
  database_.Execute("INSERT INTO accounts (id) VALUES (?)", {id});
  // No stored bytes are set, so Save finds a difference and writes the account for the first time.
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
    UpdatePlayer(database_, account.Current);
    // Lets Commit, which calls Save again, skip accounts that were already written.
    account.StoredBytes = std::move(bytes);
  }
  // The count belongs to the database, so statements run directly through Db() are included.
  return database_.ChangeCount() != changesBefore_;
}

void Transaction::Commit() {
  Save();
  database_.Execute("COMMIT");
}

}  // namespace game::server

/*
 * Stores login tokens as digests in one table and looks each of them up by hashing the token that
 * the caller presents. The same row holds the encrypted last request, which can be read only with
 * the plain token.
 */
#include "server/tokens.h"

#include "server/crypto.h"
#include "simulation/entities/any_utils.h"

namespace game::server {
namespace {

// A link issues a token, which stays unused if the player then declines to switch accounts. Only the newest are kept.
constexpr int64_t MAX_UNUSED_TOKENS = 8;

}  // namespace

Tokens::Tokens(Database& database, Random& random) : database_(database), random_(random) {
  database_.ExecuteScript(
      "CREATE TABLE IF NOT EXISTS tokens (digest TEXT UNIQUE, player TEXT, used INTEGER DEFAULT 0, last_request BLOB);"
      "CREATE INDEX IF NOT EXISTS tokens_by_player ON tokens (player)");
}

std::string Tokens::Issue(const std::string& playerId) {
  std::string token = random_.Token();
  database_.Execute("INSERT INTO tokens (digest, player) VALUES (?, ?)", {Digest(token), playerId});
  // The offset skips the 8 newest unused tokens and the limit of -1 means no limit, so with 10
  // unused ones the 2 oldest go. It runs after the insert, so the new token is among those kept.
  // Used tokens are neither counted nor deleted.
  database_.Execute(
      "DELETE FROM tokens WHERE rowid IN "
      "(SELECT rowid FROM tokens WHERE player = ? AND NOT used ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
      {playerId, MAX_UNUSED_TOKENS});
  return token;
}

std::optional<std::string> Tokens::Use(const std::string& token) {
  const std::string digest = Digest(token);
  const auto row = database_.Find("SELECT player FROM tokens WHERE digest = ?", {digest});
  if (!row) return std::nullopt;
  // The condition keeps later logins with the same token from writing the row again.
  database_.Execute("UPDATE tokens SET used = 1 WHERE digest = ? AND NOT used", {digest});
  return row->Text(0);
}

std::optional<AnsweredRequest> Tokens::GetLastRequest(const std::string& token) {
  const auto row = database_.Find("SELECT last_request FROM tokens WHERE digest = ?", {Digest(token)});
  if (!row || row->Text(0).empty()) return std::nullopt;
  AnsweredRequest request;
  ProtoUtils::Parse(Decrypt(row->Text(0), token), &request);
  return request;
}

void Tokens::SetLastRequest(const std::string& token, const AnsweredRequest& request) {
  // The token itself is the key, while the row is found by its digest. GetLastRequest must
  // therefore be given the same token to decrypt this.
  const std::string encrypted = Encrypt(ProtoUtils::ToBytes(request), token, random_);
  database_.Execute("UPDATE tokens SET last_request = ? WHERE digest = ?", {Database::Blob{encrypted}, Digest(token)});
}

void Tokens::ForgetLastRequest(const std::string& token) {
  // Clears only the stored request. The row stays, so the token can still be used to log in.
  database_.Execute("UPDATE tokens SET last_request = NULL WHERE digest = ?", {Digest(token)});
}

}  // namespace game::server

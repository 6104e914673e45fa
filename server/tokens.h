#pragma once

#include <optional>
#include <string>

#include "schemas/server/account.pb.h"
#include "server/database.h"
#include "server/random.h"

namespace game::server {

/// The tokens that players log in with, one for each device. Only their digests are stored.
///
/// Each token also keeps its device's latest request. The answers may hold other tokens, so they are encrypted with
/// the token, which the database doesn't contain.
class Tokens {
 public:
  Tokens(Database& database, Random& random);

  /// A new token for the account.
  std::string Issue(const std::string& playerId);
  /// The id of the token's account, or nullopt. Marks the token as used.
  std::optional<std::string> Use(const std::string& token);

  std::optional<AnsweredRequest> GetLastRequest(const std::string& token);
  void SetLastRequest(const std::string& token, const AnsweredRequest& request);
  void ForgetLastRequest(const std::string& token);

 private:
  Database& database_;
  Random& random_;
};

}  // namespace game::server

/*
 * Grants or withdraws the tester tag by comparing the key sent with the one in the server's
 * settings, and remembers on the account whether the tag came from a key.
 */
#include "server/testers.h"

#include <algorithm>

#include "base/log.h"
#include "server/game_server.h"
#include "server/inventory.h"

namespace game::server {

void UpdateTesterTag(Request& request, std::string_view testerKey) {
  Account& account = request.Player();
  const std::string& ownKey = request.Server().Settings().TesterKey;
  // A server without a key of its own makes nobody a tester here, even if the player sends none
  // either.
  const bool hasKey = !ownKey.empty() && testerKey == ownKey;
  if (!hasKey && !testerKey.empty()) {
    Log::Warning("[GameServer] Player {} isn't made a tester, because the key isn't this server's", account.id());
  }
  if (hasKey && !HasTag(account, DEBUG_TAG)) {
    account.add_tags(std::string(DEBUG_TAG));
    // Set only when the key added the tag. An account that already had it keeps this unset, so a
    // later login without the key leaves its tag alone.
    account.set_istesterbykey(true);
  } else if (!hasKey && account.istesterbykey()) {
    auto& tags = *account.mutable_tags();
    tags.erase(std::remove(tags.begin(), tags.end(), DEBUG_TAG), tags.end());
    account.clear_istesterbykey();
  }
}

bool BypassesProgress(const Account& account) { return account.bypassesprogress() && HasTag(account, DEBUG_TAG); }

}  // namespace game::server

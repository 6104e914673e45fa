// Players with the tag "debug" test the game. They may cheat, and the match takes their commands to win or draw.
#pragma once

#include <string_view>

#include "schemas/server/account.pb.h"

namespace game::server {

class Request;

/// At a login: the account gets the tag if the key is the server's own. Without the key it loses the tag again, unless
/// the operator gave it.
void UpdateTesterTag(Request& request, std::string_view testerKey);

/// Whether the player may play sieges out of turn.
bool BypassesProgress(const Account& account);

}  // namespace game::server

// The forges, which hold the keys that the player has won.
#include <fmt/format.h>

#include <algorithm>

#include "server/game_server.h"
#include "server/inventory.h"

namespace game::server {
namespace {

void GiveForges(Account& account, dtos::inventory::ForgeType type, int32_t count) {
  const auto owned = std::ranges::count(account.forges(), type, &dtos::inventory::Forge::type);
  for (auto i = owned + 1; i <= count; ++i) {
    dtos::inventory::Forge* forge = account.add_forges();
    forge->set_id(fmt::format("{}_{}", dtos::inventory::ForgeType_Name(type), i));
    forge->set_type(type);
  }
}

void GiveMissingForges(Request& request) {
  const core::NewAccountSettings& start = request.Server().Data().economy.newaccount();
  GiveForges(request.Player(), dtos::inventory::PvE, start.pveforges());
  GiveForges(request.Player(), dtos::inventory::PvP, start.pvpforges());
}

void PushKeys(Request& request) {
  AnswerForges(request);
  // The server has no bonus keys and no login rewards, but the client expects to be told.
  request.Answer(msgtypes::ProgressKeys, dtos::inventory::ProgressKeys());
  request.Answer(msgtypes::LoginReward, dtos::inventory::LoginRewarded());
}

}  // namespace

void AddRewardKeys(Features& features, GameServer&) {
  features.BeforeLogin.push_back(GiveMissingForges);
  features.OnLogin.push_back(PushKeys);
}

}  // namespace game::server

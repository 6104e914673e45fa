#include "client/menus/results/unconfirmed_win.h"

#include "base/files.h"
#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/platform/current_device.h"
#include "client/player/data/player_data_service.h"
#include "engine/core/guard.h"
#include "schemas/match_validation.pb.h"

namespace game {

UnconfirmedWin::UnconfirmedWin(NetworkManagerService& network)
    : file_(CurrentDevice().Folders().Persistent / "unconfirmed_win"), request_(network.Connection()) {
  network.RequestConfigurationVersion(this, [this](const std::string& version) { Submit(version); });
}

void UnconfirmedWin::Keep(const dtos::validation::ValidateGame& win) const {
  Guard(this, "keeping a win", [&] { ReplaceFile(file_, win.SerializeAsString()); });
}

void UnconfirmedWin::Forget() const {
  std::error_code ignored;
  std::filesystem::remove(file_, ignored);
}

void UnconfirmedWin::Submit(const std::string& configurationVersion) {
  std::error_code ignored;
  if (!std::filesystem::exists(file_, ignored)) return;
  dtos::validation::ValidateGame win;
  const bool isIntact = win.ParseFromString(ReadFile(file_));
  Forget();  // first, because one that the server refuses must not end every session
  const bool isOwn = win.player() == Services::Get<PlayerDataService>().PlayerID();
  // A match can only be played again with the game data that it was played with.
  if (!isIntact || !isOwn || win.match().version() != configurationVersion) return;
  Log::Info("[UnconfirmedWin] Submitting a win of the last run, matchID: {}", win.match().matchid());
  request_.Ask(msgtypes::ValidateGame, std::move(win),
               {msgtypes::GameValidated, msgtypes::GachaReward, msgtypes::PlayReward});
}

}  // namespace game

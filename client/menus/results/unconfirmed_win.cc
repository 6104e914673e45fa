#include "client/menus/results/unconfirmed_win.h"

#include "base/files.h"
#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/platform/current_device.h"
#include "client/player/data/player_data_service.h"
#include "engine/core/clock.h"
#include "engine/core/guard.h"
#include "schemas/match_validation.pb.h"

namespace game {
namespace {

void RemoveWin(const std::filesystem::path& file) {
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
}

}  // namespace

UnconfirmedWin::UnconfirmedWin(NetworkManagerService& network)
    : file_(CurrentDevice().Folders().Persistent / "unconfirmed_win"),
      submitted_(CurrentDevice().Folders().Persistent / "submitted_win"),
      request_(network.Connection()) {
  request_.Answered.Subscribe(this, [this] { RemoveWin(submitted_); });
  // On a weak network, the verdict can come after the result screen has given up. Meanwhile, another win may be kept.
  network.Connection().Subscribe(msgtypes::GameValidated, this, [this](const dtos::validation::GameValidated& verdict) {
    dtos::validation::ValidateGame kept;
    std::error_code ignored;
    const bool isKept = std::filesystem::exists(file_, ignored) && kept.ParseFromString(ReadFile(file_));
    if (isKept && kept.match().matchid() == verdict.id()) Forget();
  });
  network.RequestConfigurationVersion(this, [this](const std::string& version) { Submit(version); });
}

void UnconfirmedWin::Keep(const dtos::validation::ValidateGame& win) const {
  Guard(this, "keeping a win", [&] { ReplaceFile(file_, win.SerializeAsString()); });
}

void UnconfirmedWin::Forget() const { RemoveWin(file_); }

bool UnconfirmedWin::IsInitialized() const {
  return !request_.IsUnanswered() || Time().RealTime() > submitTime_ + PATIENCE;
}

void UnconfirmedWin::Submit(const std::string& configurationVersion) {
  // The client may end before it has arrived, so each has two tries. One that the server refuses must not end every
  // session.
  std::error_code ignored;
  const bool isFirstTry = std::filesystem::exists(file_, ignored);
  if (isFirstTry) std::filesystem::rename(file_, submitted_, ignored);
  if (!std::filesystem::exists(submitted_, ignored)) return;
  dtos::validation::ValidateGame win;
  const bool isIntact = win.ParseFromString(ReadFile(submitted_));
  if (!isFirstTry) RemoveWin(submitted_);
  const bool isOwn = win.player() == Services::Get<PlayerDataService>().PlayerID();
  // A match can only be played again with the game data that it was played with.
  if (!isIntact || !isOwn || win.match().version() != configurationVersion) return;
  submitTime_ = Time().RealTime();
  Log::Info("[UnconfirmedWin] Submitting a win of the last run, matchID: {}", win.match().matchid());
  request_.Ask(msgtypes::ValidateGame, std::move(win),
               {msgtypes::GameValidated, msgtypes::GachaReward, msgtypes::PlayReward});
}

}  // namespace game

#include "client/menus/results/unconfirmed_win.h"

#include <exception>
#include <optional>
#include <utility>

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

constexpr const char* LOST_WIN_NOTIFICATION = "lostWin";

/// Also whatever else stands in the file's place.
void RemoveWin(const std::filesystem::path& file) {
  std::error_code ignored;
  std::filesystem::remove_all(file, ignored);
}

/// None if the file is missing or damaged, or can't be read.
std::optional<dtos::validation::ValidateGame> ReadWin(const std::filesystem::path& file) {
  try {
    if (dtos::validation::ValidateGame win; win.ParseFromString(ReadFile(file))) return win;
  } catch (const std::exception& error) {
    Log::Warning("[UnconfirmedWin] {}", error.what());
  }
  return std::nullopt;
}

}  // namespace

UnconfirmedWin::UnconfirmedWin(NetworkManagerService& network)
    : file_(CurrentDevice().Folders().Persistent / "unconfirmed_win"),
      submitted_(CurrentDevice().Folders().Persistent / "submitted_win"),
      request_(network.Connection()) {
  request_.Answered.Subscribe(this, [this] { RemoveWin(submitted_); });
  // On a weak network, the verdict can come after the result screen has given up. Meanwhile, another win may be kept.
  network.Connection().Subscribe(msgtypes::GameValidated, this, [this](const dtos::validation::GameValidated& verdict) {
    std::error_code ignored;
    if (!std::filesystem::exists(file_, ignored)) return;
    const std::optional<dtos::validation::ValidateGame> kept = ReadWin(file_);
    if (kept && kept->match().matchid() == verdict.id()) Forget();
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
  if (isFirstTry) {
    RemoveWin(submitted_);
    std::filesystem::rename(file_, submitted_, ignored);
  }
  if (!std::filesystem::exists(submitted_, ignored)) return;
  std::optional<dtos::validation::ValidateGame> win = ReadWin(submitted_);
  PlayerDataService& player = Services::Get<PlayerDataService>();
  if (win && win->player() != player.PlayerID()) return RemoveWin(submitted_);
  // A match can only be played again with the game data that it was played with.
  if (!win || win->match().version() != configurationVersion) {
    RemoveWin(submitted_);
    return player.AddPendingNotification(LOST_WIN_NOTIFICATION);
  }
  if (!isFirstTry) RemoveWin(submitted_);
  submitTime_ = Time().RealTime();
  Log::Info("[UnconfirmedWin] Submitting a win of the last run, matchID: {}", win->match().matchid());
  request_.Ask(msgtypes::ValidateGame, *std::move(win),
               {msgtypes::GameValidated, msgtypes::GachaReward, msgtypes::PlayReward});
}

}  // namespace game

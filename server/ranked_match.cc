#include "server/ranked_match.h"

#include <stdexcept>

#include "base/log.h"
#include "simulation/entities/any_utils.h"

namespace game::server {
namespace {

/// Changes whenever the machine starts.
std::string GetBootId() {
  std::ifstream file("/proc/sys/kernel/random/boot_id");
  std::string id;
  std::getline(file, id);
  return id;
}

}  // namespace

RankedMatch::RankedMatch(StoredMatch stored, std::filesystem::path file)
    : ticket_(std::move(*stored.mutable_ticket())),
      file_(std::move(file)),
      stream_(file_, std::ios::binary | std::ios::app),
      history_{{stored.players().begin(), stored.players().end()}, ProtoUtils::ToBytes(stored.history())} {
  if (stored.bootid() != GetBootId()) throw std::runtime_error("The machine has started again since");
}

void RankedMatch::Start(std::vector<core::ZozizPlayer> players, const std::string& dataVersion) {
  StoredMatch stored;
  *stored.mutable_ticket() = ticket_;
  stored.set_dataversion(dataVersion);
  stored.set_bootid(GetBootId());
  stored.mutable_players()->Add(players.begin(), players.end());
  stream_.open(file_, std::ios::binary | std::ios::trunc);
  Store(stored);
  const std::lock_guard lock(mutex_);
  history_.Players = std::move(players);
}

// Concatenating serialised messages appends their lists.
void RankedMatch::AddFrame(const dtos::multiplayer::MultiplayerFrame& frame) {
  StoredMatch addition;
  *addition.mutable_history()->add_msgs() = frame;
  Store(addition);
  const std::string bytes = ProtoUtils::ToBytes(addition.history());
  const std::lock_guard lock(mutex_);
  history_.Frames += bytes;
}

void RankedMatch::Store(const StoredMatch& addition) {
  if (!isStored_ || stream_ << ProtoUtils::ToBytes(addition) << std::flush) return;
  Log::Warning("[RankedMatch] {} can't be written, so a restart of the server would end the match", file_.string());
  isStored_ = false;
  std::error_code ignored;  // a file that lacks frames is of no use
  std::filesystem::remove(file_, ignored);
}

void RankedMatch::Close() {
  const std::lock_guard lock(mutex_);
  isClosed_ = true;
}

void RankedMatch::AddAbsentee(const std::string& playerId) {
  const std::lock_guard lock(mutex_);
  absentees_.push_back(playerId);
}

std::vector<std::string> RankedMatch::GetAbsentees() const {
  const std::lock_guard lock(mutex_);
  return absentees_;
}

RankedMatch::History RankedMatch::GetHistory() const {
  const std::lock_guard lock(mutex_);
  return history_;
}

bool RankedMatch::HasStarted() const {
  const std::lock_guard lock(mutex_);
  return !history_.Players.empty();
}

bool RankedMatch::IsClosed() const {
  const std::lock_guard lock(mutex_);
  return isClosed_;
}

}  // namespace game::server

#include "server/ranked_match.h"

#include "simulation/entities/any_utils.h"

namespace game::server {

void RankedMatch::Start(std::vector<core::ZozizPlayer> players) {
  const std::lock_guard lock(mutex_);
  history_.Players = std::move(players);
}

void RankedMatch::AddFrame(const dtos::multiplayer::MultiplayerFrame& frame) {
  // Concatenating serialised messages appends their lists.
  dtos::multiplayer::MatchStart addition;
  *addition.add_msgs() = frame;
  const std::string bytes = ProtoUtils::ToBytes(addition);
  const std::lock_guard lock(mutex_);
  history_.Frames += bytes;
}

void RankedMatch::Close(std::vector<std::string> unfinished) {
  const std::lock_guard lock(mutex_);
  isClosed_ = true;
  unfinished_ = std::move(unfinished);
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

std::vector<std::string> RankedMatch::UnfinishedPlayers() const {
  const std::lock_guard lock(mutex_);
  return unfinished_;
}

}  // namespace game::server

/*
 * Collects the players' inputs per frame and moves latestReadyFrame_ forward as frames become
 * complete; Release then drops those that are no longer needed.
 */
#include "client/battle/runner/input_cache.h"

#include <fmt/format.h>

#include <stdexcept>

#include "simulation/match/game_input.h"

namespace game {

void BaseInputCache::StoreEmpty(int32_t frame) {
  core::PlayerInputFrame empty;
  for (int32_t player = 0; player < playerCount_; ++player) {
    empty.set_playernumber(player);
    Keep(frame, empty);
  }
}

bool BaseInputCache::HasInput(int32_t frame) const {
  const auto found = playerInputBuffer_.find(frame);
  return found != playerInputBuffer_.end() && found->second.players_size() == playerCount_;
}

const core::GameInputFrame& BaseInputCache::Get(int32_t frame) const {
  if (!HasInput(frame)) throw std::logic_error(fmt::format("[BaseInputCache] No input stored for frame: {}", frame));
  return playerInputBuffer_.at(frame);
}

void BaseInputCache::Release(int32_t frame) {
  // With upper_bound the frame itself goes too: of the frames 3, 4 and 5, Release(4) leaves only
  // 5.
  playerInputBuffer_.erase(playerInputBuffer_.begin(), playerInputBuffer_.upper_bound(frame));
  releasedFrame_ = frame;
}

void BaseInputCache::Keep(int32_t frame, const core::PlayerInputFrame& input) {
  if (frame <= releasedFrame_) return;
  core::GameInputFrame& stored = playerInputBuffer_[frame];
  // Frames may become complete out of order: with 4 as the latest ready frame and 6 already
  // complete, finishing 5 moves the mark to 6.
  if (!GetPlayerInput(stored, input.playernumber())) Add(&stored, input);
  while (HasInput(latestReadyFrame_ + 1)) ++latestReadyFrame_;
}

}  // namespace game

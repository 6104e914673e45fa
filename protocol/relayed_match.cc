#include "protocol/relayed_match.h"

#include <map>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "base/log.h"
#include "protocol/utf16.h"
#include "simulation/entities/any_utils.h"
#include "simulation/match/game_input.h"

namespace game {

int32_t GetMatchSeed(std::string_view matchId) {
  uint32_t hash = 0;
  for (const char16_t unit : ToUtf16(matchId)) hash = hash * 31 + unit;
  return static_cast<int32_t>(static_cast<int32_t>(hash) < 0 ? 0 - hash : hash);  // the lowest number stays negative
}

core::GameInputFrame ReadRelayedFrame(const dtos::multiplayer::MultiplayerFrame& frame, int32_t playerCount) {
  std::map<int32_t, std::map<int32_t, core::PlayerInputFrame>> inputs;  // by player, then by the sender's frame
  for (const std::string& bytes : frame.input()) {
    core::MultiplayerInput input;
    try {
      ProtoUtils::Parse(bytes, &input);
    } catch (const std::runtime_error& error) {
      Log::Error("[NetworkInputCache] Could not dezerialize input! {0} - bytearray {1}", error.what(), bytes.size());
      continue;
    }
    const int32_t player = input.input().playernumber();
    if (player < 0 || player >= playerCount) {
      Log::Error("[NetworkInputCache] Received input for unknown player {}!", player);
    } else if (!inputs[player].try_emplace(input.frame(), std::move(*input.mutable_input())).second) {
      Log::Error("[NetworkInputCache] Received duplicate frame ({0}) input for player {1}!", input.frame(), player);
    }
  }

  core::GameInputFrame result;
  for (auto& [player, byFrame] : inputs) {
    std::vector<core::PlayerInputFrame> ordered;
    for (auto& [number, input] : byFrame) ordered.push_back(std::move(input));
    *result.add_players() = *Merge(ordered);
  }
  return result;
}

}  // namespace game

/*
 * Builds, searches and compresses the input of players. A newer command supersedes an older one of
 * the same kind for the same entity: AddCommand applies this within a frame, and Merge across
 * several frames. Merge collects commands from newest to oldest, fits the times of the valid ones
 * into the merged frame, and reverses the list at the end.
 */
#include "simulation/match/game_input.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <utility>

namespace game {
namespace {

/// Whether the newer command supersedes the packed one: same kind, same entity.
bool Replaces(const GameCommand& newer, const google::protobuf::Any& packed) {
  // Commands without an entity supersede nothing, so repeated ones are all kept.
  if (!EntityID(newer)) return false;
  const std::optional<GameCommand> older = ReadCommand(packed);
  // Equal indices mean the same message type, so the older command has an entity too and both
  // pointers can be dereferenced.
  return older && older->index() == newer.index() && *EntityID(*older) == *EntityID(newer);
}

}  // namespace

void AddFrame(core::GameInput* input, int32_t frame, const core::GameInputFrame& frameInput) {
  if (GetFrame(*input, frame)) {
    throw std::runtime_error(fmt::format("[GameInput] There is allready input registered for this frame: {}", frame));
  }
  (*input->mutable_inputframes())[frame] = frameInput;
}

const core::GameInputFrame* GetFrame(const core::GameInput& input, int32_t frame) {
  const auto found = input.inputframes().find(frame);
  return found == input.inputframes().end() ? nullptr : &found->second;
}

void Add(core::GameInputFrame* frame, const core::PlayerInputFrame& input) {
  if (GetPlayerInput(*frame, input.playernumber())) {
    throw std::runtime_error(fmt::format(
        "[GameInputFrame] This frame allready has input registered for this player ({0}).", input.playernumber()));
  }
  *frame->add_players() = input;
}

const core::PlayerInputFrame* GetPlayerInput(const core::GameInputFrame& frame, int32_t playerNumber) {
  const auto found = std::ranges::find(frame.players(), playerNumber, &core::PlayerInputFrame::playernumber);
  return found == frame.players().end() ? nullptr : &*found;
}

bool HasInput(const core::GameInputFrame& frame) {
  return std::ranges::any_of(frame.players(), [](const auto& player) { return player.scommands_size() > 0; });
}

void AddCommand(core::PlayerInputFrame* input, const GameCommand& command) {
  auto* commands = input->mutable_scommands();
  const auto isReplaced = [&](const google::protobuf::Any& packed) { return Replaces(command, packed); };
  // The old commands have to go before the new one is added, or it would match itself and be
  // removed.
  commands->erase(std::remove_if(commands->begin(), commands->end(), isReplaced), commands->end());
  *commands->Add() = PackCommand(command);
}

std::optional<core::PlayerInputFrame> Merge(const std::vector<core::PlayerInputFrame>& frames) {
  if (frames.empty()) return std::nullopt;
  core::PlayerInputFrame merged;
  // The first frame names the player for the whole result; the numbers in the other frames aren't
  // compared with it.
  merged.set_playernumber(frames.front().playernumber());
  auto* commands = merged.mutable_scommands();
  const auto count = static_cast<int32_t>(frames.size());
  const Fixed step = Fixed::One / count;
  // Going backwards finds superseded commands in one pass, so that a flood of commands can't take quadratic time.
  std::set<std::pair<size_t, std::string>> replaced;
  for (int32_t i = count; i-- > 0;) {
    const auto& packed = frames[static_cast<size_t>(i)].scommands();
    for (int c = packed.size(); c-- > 0;) {
      std::optional<GameCommand> command = ReadCommand(packed[c]);
      if (!command) {
        *commands->Add() = packed[c];
        // An unreadable command has no known kind or entity, so it can't supersede another or be
        // superseded.
        continue;
      }
      const std::string* entity = EntityID(*command);
      // The insertion fails if a later command of this kind and entity was kept already, so this
      // older one is dropped.
      if (entity && !replaced.emplace(command->index(), *entity).second) continue;
      // Each source frame gets an equal share of the merged one. With 4 frames the step is 0.25,
      // so progress 0.5 in the frame at index 2 becomes 0.625, halfway between 0.5 and 0.75.
      SetFrameProgress(&*command, Fixed::Lerp(i * step, i * step + step, FrameProgress(*command)));
      *commands->Add() = PackCommand(*command);
    }
  }
  std::reverse(commands->pointer_begin(), commands->pointer_end());
  return merged;
}

}  // namespace game

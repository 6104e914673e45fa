#pragma once

#include <map>

#include "schemas/input.pb.h"

namespace game {

/// The input of the coming frames. A frame is ready when it has an input of every player.
class BaseInputCache {
 public:
  BaseInputCache(const BaseInputCache&) = delete;
  BaseInputCache& operator=(const BaseInputCache&) = delete;
  virtual ~BaseInputCache() = default;

  /// The last frame up to which all are ready, or -1.
  int32_t LatestReadyFrame() const { return latestReadyFrame_; }

  /// Takes the input of a player on this device.
  virtual void Store(int32_t frame, const core::PlayerInputFrame& input) = 0;
  /// Completes the frame with an empty input for each player who has none.
  void StoreEmpty(int32_t frame);

  bool HasInput(int32_t frame) const;
  /// Throws unless the frame is ready.
  const core::GameInputFrame& Get(int32_t frame) const;
  /// Forgets the frames up to that one, which must have been ready. Input that still comes for them is dropped.
  void Release(int32_t frame);

  /// Whether a relay has yet to say in which frame some of this device's input takes effect.
  virtual bool IsInputUnderWay() const { return false; }

  virtual void Dispose() {}

 protected:
  explicit BaseInputCache(int32_t playerCount) : playerCount_(playerCount) {}

  int32_t PlayerCount() const { return playerCount_; }
  /// The first input for a player and frame wins.
  void Keep(int32_t frame, const core::PlayerInputFrame& input);

 private:
  int32_t playerCount_;
  std::map<int32_t, core::GameInputFrame> playerInputBuffer_;
  int32_t latestReadyFrame_ = -1;
  int32_t releasedFrame_ = -1;
};

class LocalInputCache final : public BaseInputCache {
 public:
  explicit LocalInputCache(int32_t playerCount) : BaseInputCache(playerCount) {}

  void Store(int32_t frame, const core::PlayerInputFrame& input) override { Keep(frame, input); }
};

}  // namespace game

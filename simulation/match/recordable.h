// Interfaces for the match clock and for the components that it updates.
#pragma once

#include <cstddef>
#include <cstdint>
#include <new>
#include <type_traits>

#include "simulation/math/fixed.h"

namespace game {

class ActionQueue;
class Recorder;

class IGameTimeProvider {
 public:
  virtual int32_t CurrentFrame() const = 0;
  virtual Fixed FrameDuration() const = 0;
  virtual Fixed FrameStartTime() const = 0;
  virtual Fixed FrameEndTime() const = 0;
  virtual Fixed CurrentTime() const = 0;
  virtual Fixed CurrentRelativeTime() const = 0;  // from 0 at the frame's start to 1 at its end
};

/// A callback scheduled for a time in the match. Its captures are stored inline to avoid allocations, because units
/// record several actions in every frame. It may therefore capture only trivially copyable values and pointers.
class GameAction {
 public:
  static constexpr size_t MAX_CAPTURES = 64;

  template <class Callback>
  GameAction(Callback callback) : call_([](void* captures) { (*static_cast<Callback*>(captures))(); }) {
    static_assert(sizeof(Callback) <= MAX_CAPTURES && alignof(Callback) <= alignof(int64_t));
    static_assert(std::is_trivially_copyable_v<Callback>);
    ::new (captures_) Callback(callback);
  }

  void operator()() { call_(captures_); }

 private:
  void (*call_)(void* captures);
  alignas(int64_t) std::byte captures_[MAX_CAPTURES];
};

/// A component that is updated once a frame while its entity is in the match. Update records the actions that are due.
class IRecordable {
 public:
  game::Recorder* Recorder() const { return recorder_; }
  void SetRecorder(game::Recorder* recorder) { recorder_ = recorder; }

  virtual void Update() = 0;

 private:
  friend ActionQueue;

  game::Recorder* recorder_ = nullptr;
  int32_t actionCount_ = 0;  // the number of its pending actions
};

/// MarkSafe is called at points where another thread may safely access the match.
class IThreadInteruptable {
 public:
  virtual void MarkSafe() = 0;
};

}  // namespace game

// The clock of a match, and those who act by it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <new>
#include <type_traits>

#include "simulation/math/fixed.h"

namespace game {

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

/// Something to do at a moment of the match. It keeps what it captures in place, because units record several in every
/// frame; so it may capture only plain values and pointers.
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

/// Is updated once in every frame while its entity is in the match, and then records what falls due.
class IRecordable {
 public:
  game::Recorder* Recorder() const { return recorder_; }
  void SetRecorder(game::Recorder* recorder) { recorder_ = recorder; }

  virtual void Update() = 0;

 private:
  friend game::Recorder;

  game::Recorder* recorder_ = nullptr;
  int32_t actionCount_ = 0;  // of its actions that didn't run yet
};

/// Is told when another thread may work on the match for a moment.
class IThreadInteruptable {
 public:
  virtual void MarkSafe() = 0;
};

}  // namespace game

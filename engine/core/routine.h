#pragma once

#include <coroutine>
#include <cstddef>
#include <exception>
#include <initializer_list>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/core/object.h"

namespace game {

/// What a routine waits for: `co_await Seconds(0.2);`
struct Wait {
  enum class Kind { NextFrame, GameTime, RealTime, FixedStep, EndOfFrame };

  Kind For = Kind::NextFrame;
  double Duration = 0;
};

inline Wait NextFrame() { return {}; }
/// Game time, which follows the time scale. Like `RealSeconds`, it waits at least until the next frame.
inline Wait Seconds(double duration) { return {Wait::Kind::GameTime, duration}; }
inline Wait RealSeconds(double duration) { return {Wait::Kind::RealTime, duration}; }
inline Wait NextFixedStep() { return {Wait::Kind::FixedStep}; }
/// After drawing, before objects are destroyed.
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame}; }

class RoutinePromise;

/// A function that waits and goes on in a later frame. It does nothing until a component starts it, another routine
/// awaits it, or it is stepped by hand. A routine that is a member function of an `Object` ends when that object dies.
///
///     Routine Popup::Close() {
///       Routine fade = Fade(0);
///       co_await fade;
///       while (!isSaved_) co_await NextFrame();
///     }
///
/// Awaiting a routine takes it over, runs its first step at once, and passes on its exception. It must have a name,
/// because g++ 12 frees some temporaries of a `co_await` statement twice. For the same reason, keep `co_await` a
/// statement of its own.
class [[nodiscard]] Routine {
 public:
  Routine() = default;
  Routine(Routine&& other) noexcept : promise_(std::exchange(other.promise_, nullptr)) {}
  Routine& operator=(Routine other) noexcept {
    std::swap(promise_, other.promise_);
    return *this;
  }
  /// Stops it. If that happens during its own step, it runs on to its next wait or its end, and a routine that
  /// awaits it doesn't continue.
  ~Routine();

  /// Runs it to its next wait and returns true, or to its end and returns false. An exception ends it and reaches the
  /// caller.
  bool Step();
  /// What it waits for, after a step that returned true.
  Wait CurrentWait() const;
  /// Frees it if its object has died, or else such a routine that it awaits, and returns whether it is still there.
  /// The scheduler does so before dead objects are freed, because the destructors of local variables may use `this`.
  bool FreeOrphans();

 private:
  friend class RoutinePromise;

  explicit Routine(RoutinePromise* promise) : promise_(promise) {}

  RoutinePromise* promise_ = nullptr;
};

/// The state of a routine. Only the compiler and `Routine` use it.
class RoutinePromise {
 public:
  RoutinePromise() = default;
  /// The compiler passes the routine's arguments, and before them the object of a member function.
  template <class First, class... Rest>
  explicit RoutinePromise(First& first, Rest&...) {
    if constexpr (std::is_base_of_v<Object, std::remove_cvref_t<First>>) {
      owner_ = const_cast<std::remove_cvref_t<First>*>(&first);
      hasOwner_ = true;
    }
  }

  Routine get_return_object() { return Routine(this); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error_ = std::current_exception(); }

  std::suspend_always await_transform(Wait wait) {
    wait_ = wait;
    return {};
  }

  struct RoutineAwaiter : std::suspend_always {
    void await_resume() const { Promise->RethrowError(); }
    RoutinePromise* Promise;
  };
  RoutineAwaiter await_transform(Routine& routine) {
    awaited_ = std::move(routine);
    isAwaitingRoutine_ = true;
    return {{}, this};
  }
  /// Give the routine a name first: `Routine fade = Fade(0); co_await fade;`
  RoutineAwaiter await_transform(Routine&& routine) = delete;

 private:
  friend class Routine;

  std::coroutine_handle<RoutinePromise> Handle() { return std::coroutine_handle<RoutinePromise>::from_promise(*this); }
  /// `outermost` is the routine that was stepped, and that awaits this one through any number of others.
  bool Step(const RoutinePromise& outermost);
  bool MayContinue(const RoutinePromise& outermost);
  bool IsOrphan() const { return hasOwner_ && !owner_; }
  void RethrowError();

  Wait wait_;
  Routine awaited_;
  std::exception_ptr error_;  // its own, or that of the routine that it awaited
  Ref<Object> owner_;
  bool hasOwner_ = false;
  bool isAwaitingRoutine_ = false;
  bool isStepping_ = false;
  bool isStopped_ = false;  // during its step; it is freed after that
};

template <class T>
inline constexpr bool CAN_DANGLE =
    std::is_reference_v<T> || std::is_pointer_v<T> || std::is_same_v<T, std::string_view>;
template <class T>
inline constexpr bool CAN_DANGLE<const T> = CAN_DANGLE<T>;
template <class T, size_t Size>
inline constexpr bool CAN_DANGLE<std::span<T, Size>> = true;
template <class T>
inline constexpr bool CAN_DANGLE<std::initializer_list<T>> = true;

/// The first parameter may be a reference to an `Object`, since the routine ends with it. That is how the object of a
/// member function looks here. A lambda is a member function of something else.
template <class... Parameters>
inline constexpr bool ARE_ROUTINE_PARAMETERS = true;
template <class First, class... Rest>
inline constexpr bool ARE_ROUTINE_PARAMETERS<First, Rest...> =
    !(CAN_DANGLE<Rest> || ...) && (!CAN_DANGLE<First> || std::is_base_of_v<Object, std::remove_cvref_t<First>>);

}  // namespace game

template <class... Parameters>
struct std::coroutine_traits<game::Routine, Parameters...> {
  static_assert(game::ARE_ROUTINE_PARAMETERS<Parameters...>,
                "A routine outlives its caller: it must be a free function or a member of an Object, not a lambda, and "
                "take values and Refs, not references, pointers or views");
  using promise_type = game::RoutinePromise;
};

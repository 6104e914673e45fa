// What a window, or a test in its place, tells an `App`. Positions are in the window's own pixels, from its bottom left
// corner.
#pragma once

#include <cstdint>
#include <string>
#include <variant>

#include "engine/math/vectors.h"

namespace game {

/// The mouse is a finger with this id while one of its buttons is held. Real fingers count from 0.
inline constexpr int MOUSE_FINGER = -1;

enum class TouchPhase { Began, Moved, Still, Ended, Cancelled };

/// Real fingers are always primary.
enum class PointerButton { Primary, Secondary };

// clang-format off
enum class Key : uint8_t {
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
  BackQuote, Quote, Space, Tab, Enter, Escape, Backspace, Delete, Insert,
  Left, Right, Up, Down, Home, End, PageUp, PageDown, LeftShift, RightShift,
  Count
};
// clang-format on

struct KeyModifiers {
  bool operator==(const KeyModifiers&) const = default;

  bool Shift = false;
  bool Control = false;
  bool Alt = false;
};

/// A finger lands, moves or lifts. For the mouse, `Moved` without a press is hovering.
struct TouchEvent {
  int FingerId = 0;
  TouchPhase Phase = TouchPhase::Began;
  Vector2 Position{0};
  PointerButton Button = PointerButton::Primary;
};

/// The mouse no longer hovers over the window. A press goes on.
struct MouseLeftEvent {};

/// How far the mouse itself has moved, also while the cursor is locked.
struct MouseMotionEvent {
  Vector2 Delta{0};
};

/// In notches. Positive is to the right, and away from the user.
struct WheelEvent {
  Vector2 Delta{0};
};

enum class KeyAction { Down, Repeat, Up };

struct KeyEvent {
  Key Code = Key::Escape;
  KeyAction Action = KeyAction::Down;
  KeyModifiers Modifiers{};
};

/// Finished text in UTF-8, from a keyboard or an input method. It ends a composition.
struct TextEvent {
  std::string Text;
};

/// The unfinished text of an input method, which replaces the last one. Empty if the composition is over.
struct CompositionEvent {
  std::string Text;
  /// The input method's caret, in code points from the start of the text.
  int Caret = 0;
};

using InputEvent =
    std::variant<TouchEvent, MouseLeftEvent, MouseMotionEvent, WheelEvent, KeyEvent, TextEvent, CompositionEvent>;

}  // namespace game

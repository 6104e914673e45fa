#pragma once

#include <bitset>
#include <cstddef>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/object.h"
#include "engine/input/input_event.h"
#include "engine/math/rect.h"
#include "engine/math/screen_space.h"

namespace game {

/// A finger on the screen in this frame. It is `Began` in its first frame, and `Ended` or `Cancelled` in its last.
struct Touch {
  bool IsLifted() const { return Phase == TouchPhase::Ended || Phase == TouchPhase::Cancelled; }

  int FingerId = 0;
  TouchPhase Phase = TouchPhase::Began;
  Vector2 Position{0};
  PointerButton Button = PointerButton::Primary;
};

class IClipboard {
 public:
  virtual std::string GetText() = 0;
  virtual void SetText(const std::string& text) = 0;

 protected:
  ~IClipboard() = default;
};

/// The fingers, mouse and keys of one `App`, as they are in this frame. Positions are in the pixels of its `Screen`.
/// Most code handles the events of `EventSystem` instead of asking here.
///
/// A finger does one thing in each frame. If it lands and lifts between two frames, the rest of the queue waits for the
/// next one, so nothing is lost or reordered.
class Input final : public Object {
 public:
  /// The current `App`'s.
  static Input& Current();
  Input();

  // For the window, and for tests.

  /// Queues an event for the next frame.
  void Post(InputEvent event) { queue_.push_back(std::move(event)); }
  /// In the next frame, all fingers are cancelled and all keys released. Fingers in the queue are dropped. This happens
  /// by itself when the `App` is paused or loses focus, and when its window is resized.
  void CancelAll();
  /// Null gives the `App` a clipboard of its own, as it has at first.
  void SetClipboard(IClipboard* clipboard) { clipboard_ = clipboard; }

  // Fingers and mouse.

  /// In the order of landing. The mouse is among them while it is pressed.
  const std::vector<Touch>& Touches() const { return touches_; }
  /// Null if that finger isn't on the screen.
  const Touch* FindTouch(int fingerId) const;
  bool IsMultiTouchEnabled() const { return isMultiTouchEnabled_; }
  /// While it is off, a finger that lands beside another is ignored until it lifts.
  void SetMultiTouchEnabled(bool isEnabled) { isMultiTouchEnabled_ = isEnabled; }

  // The primary pointer is the left mouse button, or a finger that landed while there was no other.

  bool WasPrimaryPressed() const;
  bool IsPrimaryHeld() const;
  /// Not if it was cancelled.
  bool WasPrimaryReleased() const;
  /// Where the primary pointer or the hovering mouse is, or was last.
  Vector2 PrimaryPosition() const { return primaryPosition_; }

  /// None if the mouse is neither over the window nor pressed.
  std::optional<Vector2> MousePosition() const;
  /// The sums of this frame's `MouseMotionEvent`s and `WheelEvent`s.
  Vector2 MouseDelta() const { return mouseDelta_; }
  Vector2 WheelDelta() const { return wheelDelta_; }
  /// A locked cursor is hidden and can't leave the window. For looking around with the mouse.
  bool IsCursorLocked() const { return isCursorLocked_; }
  void SetCursorLocked(bool isLocked) { isCursorLocked_ = isLocked; }

  // Keys. Those that are pressed during text entry belong to the text, and don't count here.

  bool WasKeyPressed(Key key) const { return pressedKeys_[static_cast<size_t>(key)]; }
  bool IsKeyHeld(Key key) const { return heldKeys_[static_cast<size_t>(key)]; }
  bool WasKeyReleased(Key key) const { return releasedKeys_[static_cast<size_t>(key)]; }
  bool WasBackPressed() const { return WasKeyPressed(Key::Escape); }
  /// As of the last key event.
  KeyModifiers Modifiers() const { return modifiers_; }

  // Text. It goes to the selected object's `ITextHandler`.

  /// Lets text be typed. An input method shows its choices beside the caret; call this again when that moves.
  void StartTextEntry(const Rect& caret) { textCaret_ = caret; }
  void StopTextEntry() { textCaret_.reset(); }
  /// None unless text is being entered.
  const std::optional<Rect>& TextCaret() const { return textCaret_; }

  std::string ClipboardText() const { return clipboard_ ? clipboard_->GetText() : ownClipboard_; }
  void SetClipboardText(const std::string& text);

 private:
  using Keys = std::bitset<static_cast<size_t>(Key::Count)>;

  void OnReadingInput();
  void ForgetLastFrame();
  void OnResized();
  void FollowResolution();
  void Cancel();
  void ReadQueue();
  bool MustWait(const InputEvent& event) const;
  void Read(const TouchEvent& event);
  void Read(const MouseLeftEvent&) { isMouseInside_ = false; }
  void Read(const MouseMotionEvent& event) { mouseDelta_ += event.Delta; }
  void Read(const WheelEvent& event) { wheelDelta_ += event.Delta; }
  void Read(const KeyEvent& event);
  void Read(const TextEvent& event);
  void Read(const CompositionEvent& event);
  const Touch* FindPrimary() const { return primaryFinger_ ? FindTouch(*primaryFinger_) : nullptr; }

  std::vector<InputEvent> queue_;
  size_t readCount_ = 0;  // how much of the queue this frame has read
  bool isCancelDue_ = false;
  PixelSize screenSize_;
  PixelSize nativeSize_;

  std::vector<Touch> touches_;
  bool isMultiTouchEnabled_ = true;
  std::optional<int> primaryFinger_;
  Vector2 primaryPosition_{0};
  Vector2 mousePosition_{0};
  bool isMouseInside_ = false;
  bool isCursorLocked_ = false;
  Vector2 mouseDelta_{0};
  Vector2 wheelDelta_{0};

  Keys pressedKeys_, heldKeys_, releasedKeys_;
  KeyModifiers modifiers_;

  std::optional<Rect> textCaret_;
  IClipboard* clipboard_ = nullptr;
  std::string ownClipboard_;
};

}  // namespace game

/*
 * Collects the events posted between frames and turns them into the state of one frame: fingers,
 * mouse, keys and modifiers. Each ReadingInput ages the last frame's state, follows the screen's
 * resolution, applies a due cancel and then reads the queue, up to the first event that has to
 * wait. Keys and text go to the EventSystem while the queue is read, pointer events once after it.
 * Fingers are cancelled only when input is next read, so their state doesn't change in the middle
 * of a frame.
 */
#include "engine/input/input.h"

#include <algorithm>

#include "engine/app/app.h"
#include "engine/input/event_system.h"

namespace game {
namespace {

bool HasLandedOrLifted(const Touch& touch) { return touch.Phase == TouchPhase::Began || touch.IsLifted(); }

}  // namespace

Input& Input::Current() { return App::Current().Global<Input>(); }

Input::Input() : screenSize_(CurrentScreen().Size()), nativeSize_(CurrentScreen().NativeSize()) {
  App& app = App::Current();
  app.ReadingInput.Subscribe<&Input::OnReadingInput>(this);
  app.GetScreen().Resized.Subscribe<&Input::OnResized>(this);
  app.PauseChanged.Subscribe(this, [this](bool isPaused) {
    if (isPaused) CancelAll();
  });
  app.FocusChanged.Subscribe(this, [this](bool hasFocus) {
    if (!hasFocus) CancelAll();
  });
}

// Changes the queue only beyond readCount_, because a key or text handler may call this while
// ReadQueue runs, and that count has to stay right. Each key gets an Up, held or not: Read counts
// it as a release only if the key was held.
void Input::CancelAll() {
  const auto unread = queue_.begin() + static_cast<std::ptrdiff_t>(readCount_);
  const auto isTouch = [](const InputEvent& event) { return std::holds_alternative<TouchEvent>(event); };
  queue_.erase(std::remove_if(unread, queue_.end(), isTouch), queue_.end());
  // The real releases would go to another window. These come after the presses that are still queued.
  for (size_t key = 0; key < heldKeys_.size(); ++key) Post(KeyEvent{static_cast<Key>(key), KeyAction::Up});
  isCancelDue_ = true;
}

const Touch* Input::FindTouch(int fingerId) const {
  const auto touch = std::ranges::find(touches_, fingerId, &Touch::FingerId);
  return touch == touches_.end() ? nullptr : &*touch;
}

bool Input::WasPrimaryPressed() const { return FindPrimary() && FindPrimary()->Phase == TouchPhase::Began; }
bool Input::IsPrimaryHeld() const { return FindPrimary() && !FindPrimary()->IsLifted(); }
bool Input::WasPrimaryReleased() const { return FindPrimary() && FindPrimary()->Phase == TouchPhase::Ended; }

std::optional<Vector2> Input::MousePosition() const {
  if (isMouseInside_ || FindTouch(MOUSE_FINGER)) return mousePosition_;
  return std::nullopt;
}

void Input::SetClipboardText(const std::string& text) {
  if (clipboard_) {
    clipboard_->SetText(text);
  } else {
    ownClipboard_ = text;
  }
}

void Input::OnReadingInput() {
  ForgetLastFrame();
  FollowResolution();
  // Comes after ForgetLastFrame, which would otherwise erase the cancelled touches before they are
  // seen, and before the queue, so that a finger posted after the cancel isn't cancelled too.
  if (std::exchange(isCancelDue_, false)) Cancel();
  ReadQueue();
  EventSystem::Current().SendPointerEvents(*this);
}

void Input::ForgetLastFrame() {
  std::erase_if(touches_, [](const Touch& touch) { return touch.IsLifted(); });
  for (Touch& touch : touches_) touch.Phase = TouchPhase::Still;
  if (!FindPrimary()) primaryFinger_.reset();
  mouseDelta_ = wheelDelta_ = Vector2(0);
  pressedKeys_.reset();
  releasedKeys_.reset();
}

void Input::OnResized() {
  // A new resolution alone cancels nothing: the player may be dragging the slider that sets it.
  const PixelSize nativeSize = CurrentScreen().NativeSize();
  if (std::exchange(nativeSize_, nativeSize) != nativeSize) CancelAll();
}

void Input::FollowResolution() {
  const PixelSize size = CurrentScreen().Size();
  if (screenSize_ == size) return;
  // From 1000 pixels wide to 500 the scale is 0.5, so a touch at x = 300 moves to 150.
  const Vector2 scale = Vector2(size) / Vector2(std::exchange(screenSize_, size));
  for (Touch& touch : touches_) touch.Position *= scale;
  primaryPosition_ *= scale;
  mousePosition_ *= scale;
  EventSystem::Current().RescalePointers(scale);
}

void Input::Cancel() {
  for (Touch& touch : touches_) touch.Phase = TouchPhase::Cancelled;
  isMouseInside_ = false;
}

void Input::ReadQueue() {
  // Handlers of keys and text run from here, and may add to the queue or cancel it.
  while (readCount_ < queue_.size() && !MustWait(queue_[readCount_])) {
    // Moved out and counted first: a handler that posts may reallocate the queue, and one that
    // cancels must not erase what has been read.
    const InputEvent event = std::move(queue_[readCount_++]);
    std::visit([this](const auto& content) { Read(content); }, event);
  }
  queue_.erase(queue_.begin(), queue_.begin() + static_cast<std::ptrdiff_t>(std::exchange(readCount_, 0)));
}

// If finger 0 lands, lifts and lands again between two frames, the first frame reads the landing,
// the second the lift, and the third the new landing, after ForgetLastFrame has erased the old
// touch.
bool Input::MustWait(const InputEvent& event) const {
  if (const TouchEvent* touchEvent = std::get_if<TouchEvent>(&event)) {
    if (const Touch* touch = FindTouch(touchEvent->FingerId)) return HasLandedOrLifted(*touch);
    // A new finger would take the place of the primary one, which has just lifted. Others have to see that first.
    return touchEvent->Phase == TouchPhase::Began && FindPrimary() && FindPrimary()->IsLifted();
  }
  // A tap may select the field that the following keys are meant for.
  const bool isTyped = std::holds_alternative<KeyEvent>(event) || std::holds_alternative<TextEvent>(event) ||
                       std::holds_alternative<CompositionEvent>(event);
  return isTyped && std::ranges::any_of(touches_, HasLandedOrLifted);
}

void Input::Read(const TouchEvent& event) {
  const Vector2 position = event.Position * (Vector2(screenSize_) / Vector2(CurrentScreen().NativeSize()));
  const auto touch = std::ranges::find(touches_, event.FingerId, &Touch::FingerId);
  if (touch == touches_.end()) {
    // True if there are no touches at all, and lifted ones don't count.
    const bool isAlone = std::ranges::all_of(touches_, &Touch::IsLifted);
    if (event.Phase == TouchPhase::Began && (isAlone || isMultiTouchEnabled_)) {
      touches_.push_back({event.FingerId, TouchPhase::Began, position, event.Button});
      if (isAlone && event.Button == PointerButton::Primary) primaryFinger_ = event.FingerId;
    }
  } else if (event.Phase == TouchPhase::Ended || event.Phase == TouchPhase::Cancelled) {
    touch->Phase = event.Phase;
    touch->Position = position;
  } else if (std::exchange(touch->Position, position) != position) {
    // MustWait holds back the events of a touch that has landed in this frame, so this can't
    // overwrite Began.
    touch->Phase = TouchPhase::Moved;
  }

  if (event.FingerId == MOUSE_FINGER) {
    mousePosition_ = position;
    isMouseInside_ = Rect::FromMinMax(Vector2(0), screenSize_).Contains(position);
  }
  // Without a primary finger, the hovering mouse moves the primary position.
  if (event.FingerId == primaryFinger_.value_or(MOUSE_FINGER)) primaryPosition_ = position;
}

void Input::Read(const KeyEvent& event) {
  const size_t key = static_cast<size_t>(event.Code);
  modifiers_ = event.Modifiers;
  if (event.Action == KeyAction::Up) {
    if (heldKeys_[key]) releasedKeys_.set(key);
    heldKeys_.reset(key);
    return;
  }
  // A press during text entry sets neither bit but still goes to the EventSystem, as repeats do.
  // An Up has returned above, also during text entry, so a key held from before it doesn't stick.
  if (event.Action == KeyAction::Down && !textCaret_) {
    pressedKeys_.set(key);
    heldKeys_.set(key);
  }
  EventSystem::Current().SendKey(event);
}

void Input::Read(const TextEvent& event) {
  if (textCaret_) EventSystem::Current().SendText(event);
}

void Input::Read(const CompositionEvent& event) {
  if (textCaret_) EventSystem::Current().SendComposition(event);
}

}  // namespace game

/*
 * Turns each SDL event into calls on the current App or posts to its Input, in pixels counted from
 * the bottom left. SetWindowSize has to run before the events of a frame, because the mouse and
 * finger positions are scaled by what it stores. Between events the translator remembers which
 * mouse button is held and which finger has which slot. Losing the focus clears both, since the
 * matching releases may never arrive.
 */
#include "engine/window/event_translator.h"

#include <SDL.h>

#include <algorithm>

#include "engine/app/app.h"
#include "engine/input/input.h"

namespace game {
namespace {

constexpr std::pair<SDL_Scancode, Key> KEYS_BY_PLACE[] = {
    {SDL_SCANCODE_0, Key::Digit0},
    {SDL_SCANCODE_GRAVE, Key::BackQuote},
    {SDL_SCANCODE_APOSTROPHE, Key::Quote},
    {SDL_SCANCODE_SPACE, Key::Space},
    {SDL_SCANCODE_TAB, Key::Tab},
    {SDL_SCANCODE_RETURN, Key::Enter},
    {SDL_SCANCODE_KP_ENTER, Key::Enter},
    {SDL_SCANCODE_ESCAPE, Key::Escape},
    {SDL_SCANCODE_AC_BACK, Key::Escape},
    {SDL_SCANCODE_BACKSPACE, Key::Backspace},
    {SDL_SCANCODE_DELETE, Key::Delete},
    {SDL_SCANCODE_INSERT, Key::Insert},
    {SDL_SCANCODE_LEFT, Key::Left},
    {SDL_SCANCODE_RIGHT, Key::Right},
    {SDL_SCANCODE_UP, Key::Up},
    {SDL_SCANCODE_DOWN, Key::Down},
    {SDL_SCANCODE_HOME, Key::Home},
    {SDL_SCANCODE_END, Key::End},
    {SDL_SCANCODE_PAGEUP, Key::PageUp},
    {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
    {SDL_SCANCODE_LSHIFT, Key::LeftShift},
    {SDL_SCANCODE_RSHIFT, Key::RightShift},
};

/// Latin letters go by the keyboard's layout. All else goes by its place, so Control-V also works in other scripts.
std::optional<Key> ToKey(const SDL_Keysym& symbol) {
  // Needs the letters in Key, and the digits from 1 to 9, to follow each other in order. Digit0 is
  // in the table because SDL's scancodes put 0 after 9.
  const auto after = [](Key first, int count) { return static_cast<Key>(static_cast<int>(first) + count); };
  // On a French layout the key at the place of Q types an a, so it gives Key::A. On a Russian one
  // the symbol at the place of V is no Latin letter, so the place decides and gives Key::V.
  if (symbol.sym >= SDLK_a && symbol.sym <= SDLK_z) return after(Key::A, symbol.sym - SDLK_a);
  const SDL_Scancode place = symbol.scancode;
  if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z) return after(Key::A, place - SDL_SCANCODE_A);
  if (place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_9) return after(Key::Digit1, place - SDL_SCANCODE_1);
  for (const auto& [scancode, key] : KEYS_BY_PLACE) {
    if (scancode == place) return key;
  }
  return std::nullopt;
}

}  // namespace

void EventTranslator::SetWindowSize(Vector2 points, Vector2 pixels) {
  pixels_ = pixels;
  // The lower bound of 1 keeps a window without a size from dividing by zero. 1280 points over
  // 2560 pixels give 2.
  pixelsPerPoint_ = pixels / glm::max(points, 1.0f);
}

Vector2 EventTranslator::ToPixels(int x, int y) const {
  // With 2 pixels per point and a height of 1440 pixels, the point (10, 20) is (21, 41) from the
  // top, which becomes (21, 1399).
  const Vector2 fromTop = (Vector2(x, y) + 0.5f) * pixelsPerPoint_;  // the middle of that point
  return {fromTop.x, pixels_.y - fromTop.y};
}

void EventTranslator::Translate(const SDL_Event& event) {
  Input& input = Input::Current();
  switch (event.type) {
    case SDL_QUIT:
      // A phone pauses an application before it ends it, and that is when screens send what they hold, such as an army.
      App::Current().SetPaused(true);
      return App::Current().Quit();
    case SDL_WINDOWEVENT:
      return Translate(event.window);
    case SDL_MOUSEMOTION:
      // The relative motion is posted besides the position. Its y is negated because SDL counts
      // downwards.
      input.Post(MouseMotionEvent{Vector2(event.motion.xrel, -event.motion.yrel) * pixelsPerPoint_});
      return input.Post(TouchEvent{MOUSE_FINGER, TouchPhase::Moved, ToPixels(event.motion.x, event.motion.y)});
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return Translate(event.button);
    case SDL_MOUSEWHEEL:
      return input.Post(WheelEvent{{event.wheel.preciseX, event.wheel.preciseY}});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return Translate(event.tfinger);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return Translate(event.key);
    case SDL_TEXTINPUT:
      return input.Post(TextEvent{event.text.text});
    case SDL_TEXTEDITING:
      return input.Post(CompositionEvent{event.edit.text, event.edit.start});
    case SDL_TEXTEDITING_EXT:
      input.Post(CompositionEvent{event.editExt.text, event.editExt.start});
      // SDL leaves the text of this kind of event to its receiver. It is freed only after the post
      // has read it.
      return SDL_free(event.editExt.text);
  }
}

// The mouse is one finger, so only the button that went down first counts.
void EventTranslator::Translate(const SDL_MouseButtonEvent& event) {
  if (event.button != SDL_BUTTON_LEFT && event.button != SDL_BUTTON_RIGHT) return;
  const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
  // With nothing held, either button passes. If left goes down, then right goes down and up, then
  // left goes up, only the two events of the left button are posted.
  if (heldButton_.value_or(event.button) != event.button) return;
  heldButton_ = isDown ? std::optional<int>(event.button) : std::nullopt;
  Input::Current().Post(
      TouchEvent{MOUSE_FINGER, isDown ? TouchPhase::Began : TouchPhase::Ended, ToPixels(event.x, event.y),
                 event.button == SDL_BUTTON_LEFT ? PointerButton::Primary : PointerButton::Secondary});
}

void EventTranslator::Translate(const SDL_TouchFingerEvent& event) {
  const SdlFinger finger{event.touchId, event.fingerId};
  auto slot = std::find(fingers_.begin(), fingers_.end(), finger);
  if (slot == fingers_.end()) {
    // A finger that isn't known can only enter by a press. This drops what is left of a touch
    // after the focus was lost, and the motion of fingers on a touch pad, whose presses the window
    // holds back.
    if (event.type != SDL_FINGERDOWN) return;
    // The first free slot is taken, and its index is the finger's id. If fingers A and B have 0
    // and 1 and A lifts, the next finger gets 0 while B keeps 1.
    slot = std::find(fingers_.begin(), fingers_.end(), std::nullopt);
    if (slot == fingers_.end()) slot = fingers_.emplace(slot);
    *slot = finger;
  }
  const TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                           : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                        : TouchPhase::Moved;
  // SDL gives a finger's place as shares of the window from its top left, so it is scaled by the
  // whole size and not by pixels per point.
  Input::Current().Post(
      TouchEvent{static_cast<int>(slot - fingers_.begin()), phase, Vector2(event.x, 1 - event.y) * pixels_});
  // The slot is emptied but not erased, because erasing it would change the ids of the fingers
  // after it.
  if (phase == TouchPhase::Ended) slot->reset();
}

void EventTranslator::Translate(const SDL_KeyboardEvent& event) {
  const std::optional<Key> key = ToKey(event.keysym);
  if (!key) return;
  const KeyAction action = event.type == SDL_KEYUP ? KeyAction::Up : event.repeat ? KeyAction::Repeat : KeyAction::Down;
  // Each mask covers the left and the right key, so either of them is enough.
  const auto isHeld = [&](int mask) { return (event.keysym.mod & mask) != 0; };
  Input::Current().Post(KeyEvent{*key, action, {isHeld(KMOD_SHIFT), isHeld(KMOD_CTRL), isHeld(KMOD_ALT)}});
}

void EventTranslator::Translate(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
      return App::Current().SetMinimized(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_SHOWN:
      return App::Current().SetMinimized(false);
    case SDL_WINDOWEVENT_LEAVE:
      return Input::Current().Post(MouseLeftEvent{});
    case SDL_WINDOWEVENT_FOCUS_LOST:
      // The `App` keeps its focus, but the releases may go to another window.
      heldButton_.reset();
      // A finger that is still down is unknown from here on, and counts again only with its next
      // press.
      fingers_.clear();
      return Input::Current().CancelAll();
  }
}

}  // namespace game

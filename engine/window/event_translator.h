#pragma once

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "engine/input/input_event.h"

union SDL_Event;
struct SDL_KeyboardEvent;
struct SDL_MouseButtonEvent;
struct SDL_TouchFingerEvent;
struct SDL_WindowEvent;

namespace game {

/// Hands SDL's events to the current `App`.
class EventTranslator {
 public:
  /// SDL counts the mouse's position in points, of which a dense display has fewer than pixels.
  void SetWindowSize(Vector2 points, Vector2 pixels);
  void Translate(const SDL_Event& event);

 private:
  /// The numbers of a touch screen and of a finger on it.
  using SdlFinger = std::pair<int64_t, int64_t>;

  Vector2 ToPixels(int x, int y) const;
  void Translate(const SDL_MouseButtonEvent& event);
  void Translate(const SDL_TouchFingerEvent& event);
  void Translate(const SDL_KeyboardEvent& event);
  void Translate(const SDL_WindowEvent& event);

  Vector2 pixels_{1};
  Vector2 pixelsPerPoint_{1};
  std::optional<int> heldButton_;
  std::vector<std::optional<SdlFinger>> fingers_;  // by our id
};

}  // namespace game

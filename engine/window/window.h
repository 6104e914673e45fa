#pragma once

#include <memory>
#include <string>

#include "engine/graphics/screen.h"

struct SDL_Window;

namespace game {

class App;

struct WindowOptions {
  std::string Title;
  PixelSize Size{1280, 720};
  /// Draws the same pictures without showing them. This needs no display.
  bool IsOffScreen = false;
};

/// A window of the desktop, and the OpenGL ES 3 context that all drawing goes through. A process has one at a time.
class Window {
 public:
  /// Throws with a text that says what is missing, if there is no display or no OpenGL ES 3.
  explicit Window(const WindowOptions& options);
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;
  ~Window();

  /// For `AppOptions`.
  ScreenOptions GetScreenOptions() const;
  /// Shows the last frame that the `App` drew.
  void Present(App& app);

 private:
  PixelSize DrawableSize() const;
  void Close();

  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
  std::unique_ptr<Gpu> gpu_;
};

}  // namespace game

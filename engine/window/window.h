#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/graphics/screen.h"
#include "engine/input/input.h"
#include "engine/window/event_translator.h"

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
///
///     Window window({"Title"});
///     options.Screen = window.GetScreenOptions();
///     App app(std::move(options));
///     window.Run(app);
class Window final : private IClipboard {
 public:
  /// Throws with a text that says what is missing, if there is no display or no OpenGL ES 3.
  explicit Window(const WindowOptions& options);
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;
  ~Window();

  /// For `AppOptions`.
  ScreenOptions GetScreenOptions() const;
  /// Runs frames until the `App` has quit, as it does when the window is closed.
  void Run(App& app);
  /// Waits until the next frame is due, hands the `App` the window's events, runs the frame with the time that has
  /// really passed, and shows it. While the window is minimised, frames go on at a low rate and draw nothing.
  void RunFrame(App& app);
  /// Shows the last frame that the `App` drew.
  void Present(App& app);

 private:
  /// In pixels, and in the points that SDL counts positions in.
  PixelSize DrawableSize() const;
  PixelSize SizeInPoints() const;
  void Close();

  /// Returns the seconds since the last frame.
  double WaitForFrame(double interval);
  double FrameInterval(const Screen& screen) const;
  void ReadEvents(App& app);
  void FollowTextEntry(const Input& input, const Screen& screen);
  std::string GetText() override;
  void SetText(const std::string& text) override;

  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
  std::unique_ptr<Gpu> gpu_;
  EventTranslator translator_;
  bool isMinimized_ = false;
  std::optional<Rect> textCaret_;  // as SDL knows it
  std::optional<double> lastFrameTime_;
  double dueTime_ = 0;  // of the last frame
};

}  // namespace game

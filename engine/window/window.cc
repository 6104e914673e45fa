#include "engine/window/window.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <stdexcept>
#include <string_view>
#include <thread>
#include <utility>

#include "engine/app/app.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/rendering.h"
#include "engine/math/scalars.h"
#include "engine/window/shader_cache.h"

namespace game {
namespace {

constexpr PixelSize MIN_WINDOW_SIZE{640, 360};
constexpr int USUAL_REFRESH_RATE = 60;
constexpr float USUAL_MONITOR_DPI = 96;
constexpr int MINIMIZED_FRAME_RATE = 20;

/// Unlike the steady clock, it goes on while the machine sleeps. The client's date and time depend on that.
double SecondsSinceBoot() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

/// Such a finger has no place on the screen. It moves the mouse.
bool IsFingerOnTouchPad(const SDL_Event& event) {
  return event.type == SDL_FINGERDOWN && SDL_GetTouchDeviceType(event.tfinger.touchId) != SDL_TOUCH_DEVICE_DIRECT;
}

void SetInputHints() {
  // Otherwise each finger would come a second time as the mouse.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  SDL_SetHint(SDL_HINT_MOUSE_AUTO_CAPTURE, "1");  // a drag goes on outside the window
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
}

}  // namespace

Window::Window(const WindowOptions& options) {
  if (SDL_WasInit(SDL_INIT_VIDEO)) throw std::logic_error("[Window] There is a window already.");
  const auto require = [this](bool isMet, const char* problem) {
    if (isMet) return;
    const std::string text = fmt::format("[Window] {} ({})", problem, SDL_GetError());
    Close();
    throw std::runtime_error(text);
  };
  // Left to itself, SDL would fall back to a window that nobody can see.
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, options.IsOffScreen ? "offscreen" : "x11,wayland",
                          options.IsOffScreen ? SDL_HINT_OVERRIDE : SDL_HINT_NORMAL);
  // SDL turns these signals into events, which only the loop of a visible window reads.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, options.IsOffScreen ? "1" : "0");
  // Where there is no driver, EGL reports that. GLX would end the process.
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
  SetInputHints();
  AvoidShaderCacheOnFullDisk();
  require(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "There is no display to open a window on.");

  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // the window only gets finished pictures
  for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
    SDL_GL_SetAttribute(channel, 8);
  window_ = SDL_CreateWindow(options.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.Size.x,
                             options.Size.y, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (window_) context_ = SDL_GL_CreateContext(window_);
  ReserveShaderCache();
  require(context_,
          "The game needs OpenGL ES 3.0, and this machine's graphics driver doesn't offer it. The packages "
          "libegl-mesa0 and libgl1-mesa-dri provide it on any machine.");
  gpu_ = std::make_unique<Gpu>();

  SDL_StopTextInput();  // SDL starts with it on
  if (options.IsOffScreen) return;
  SDL_SetWindowMinimumSize(window_, MIN_WINDOW_SIZE.x, MIN_WINDOW_SIZE.y);
  SDL_GL_SetSwapInterval(1);
}

Window::~Window() { Close(); }

void Window::Close() {
  gpu_.reset();
  if (context_) SDL_GL_DeleteContext(context_);
  if (window_) SDL_DestroyWindow(window_);
  SDL_Quit();
}

PixelSize Window::DrawableSize() const {
  PixelSize size{0};
  SDL_GL_GetDrawableSize(window_, &size.x, &size.y);
  return size;
}

PixelSize Window::SizeInPoints() const {
  PixelSize size{0};
  SDL_GetWindowSize(window_, &size.x, &size.y);
  return size;
}

ScreenOptions Window::GetScreenOptions() const {
  float dpi = 0;
  if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window_), &dpi, nullptr, nullptr) != 0) dpi = 0;
  // Virtual displays often don't tell. The default is a phone's, which would aim far ahead of the mouse.
  if (dpi <= 0 && std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen") dpi = USUAL_MONITOR_DPI;
  return {DrawableSize(), dpi, gpu_.get()};
}

void Window::Run(App& app) {
  while (app.IsRunning()) RunFrame(app);
}

void Window::RunFrame(App& app) {
  const App::Scope scope(app);
  Input& input = Input::Current();
  Rendering& rendering = Rendering::Current();
  input.SetClipboard(this);

  const double seconds = WaitForFrame(FrameInterval(app.GetScreen()));
  ReadEvents(app);
  const bool isMinimized = !app.HasFocus();
  if (std::exchange(isMinimized_, isMinimized) != isMinimized) rendering.SetSkipsFrames(isMinimized);
  app.Frame(seconds);
  if (!app.IsRunning()) return;

  FollowTextEntry(input, app.GetScreen());
  if (input.IsCursorLocked() != (SDL_GetRelativeMouseMode() == SDL_TRUE)) {
    SDL_SetRelativeMouseMode(input.IsCursorLocked() ? SDL_TRUE : SDL_FALSE);
  }
  const bool staysAwake = app.GetDevice().StandIns().System.WantsToStayAwake();
  staysAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
  if (!isMinimized_) Present(app);
}

double Window::FrameInterval(const Screen& screen) const {
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window_), &mode);
  const int displayRate = mode.refresh_rate > 0 ? mode.refresh_rate : USUAL_REFRESH_RATE;
  const int target = screen.TargetFrameRate();
  // Every frame is shown for the same number of the display's refreshes. At 60 frames a second on a display with 90,
  // every other one would stay twice as long. Displays with 59.94 refreshes tell of 59.
  const int refreshes = target > 0 ? std::max((displayRate + 1) / target, 1) : 1;
  // Just above the display's rate, so that where the driver waits for the display, that wait sets the pace.
  const double rate = refreshes == 1 ? displayRate + 1.0 : std::max<double>(target, 1.0 * displayRate / refreshes);
  return 1.0 / (isMinimized_ ? std::min<double>(rate, MINIMIZED_FRAME_RATE) : rate);
}

double Window::WaitForFrame(double interval) {
  // Counting from when the last frame was due keeps the rate exact. Frames that were missed aren't made up for.
  const double start = SecondsSinceBoot();
  dueTime_ = std::max(dueTime_ + interval, start);
  std::this_thread::sleep_for(std::chrono::duration<double>(dueTime_ - start));
  const double now = SecondsSinceBoot();
  return now - std::exchange(lastFrameTime_, now).value_or(now);
}

void Window::ReadEvents(App& app) {
  SDL_PumpEvents();
  app.GetScreen().SetNativeSize(DrawableSize());
  translator_.SetWindowSize(SizeInPoints(), DrawableSize());
  for (SDL_Event event; SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) > 0;) {
    if (!IsFingerOnTouchPad(event)) translator_.Translate(event);
  }
}

void Window::FollowTextEntry(const Input& input, const Screen& screen) {
  if (textCaret_ == input.TextCaret()) return;
  const bool wasEntering = std::exchange(textCaret_, input.TextCaret()).has_value();
  if (!textCaret_) return SDL_StopTextInput();

  const Vector2 scale = Vector2(SizeInPoints()) / Vector2(screen.Size());
  const Vector2 topLeft = InvertScreenY({textCaret_->x, textCaret_->Max().y}, screen.Size().y) * scale;
  const Vector2 size = textCaret_->Size() * scale;
  const SDL_Rect rect{RoundToInt(topLeft.x), RoundToInt(topLeft.y), RoundToInt(size.x), RoundToInt(size.y)};
  if (!wasEntering) SDL_StartTextInput();
  SDL_SetTextInputRect(&rect);
}

std::string Window::GetText() {
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void Window::SetText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

void Window::Present(App& app) {
  const App::Scope scope(app);
  RenderTarget& picture = Graphics::Current().ScreenTarget();
  const PixelSize from = picture.Size(), to = DrawableSize();
  picture.BindForReading();
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, from.x, from.y, 0, 0, to.x, to.y, GL_COLOR_BUFFER_BIT, from == to ? GL_NEAREST : GL_LINEAR);
  SDL_GL_SwapWindow(window_);
}

}  // namespace game

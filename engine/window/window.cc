#include "engine/window/window.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <fmt/format.h>

#include <stdexcept>

#include "engine/app/app.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/graphics.h"

namespace game {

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
  require(context_,
          "The game needs OpenGL ES 3.0, and this machine's graphics driver doesn't offer it. The packages "
          "libegl-mesa0 and libgl1-mesa-dri provide it on any machine.");
  gpu_ = std::make_unique<Gpu>();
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

ScreenOptions Window::GetScreenOptions() const {
  float dpi = 0;
  if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window_), &dpi, nullptr, nullptr) != 0) dpi = 0;
  return {DrawableSize(), dpi, gpu_.get()};
}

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

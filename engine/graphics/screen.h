#pragma once

#include <memory>

#include "engine/core/signal.h"
#include "engine/math/screen_space.h"

namespace game {

class Gpu;

struct ScreenOptions {
  PixelSize Size{1280, 720};
  /// 0 if the device doesn't tell.
  float Dpi = 0;
  /// From a `Window`, which has to outlive the `App`. Without one, everything happens except the drawing itself.
  Gpu* Processor = nullptr;
};

/// The surface that an `App` draws on. Positions on it are in pixels from the bottom left corner.
class Screen {
 public:
  explicit Screen(const ScreenOptions& options) : options_(options), size_(options.Size) {}

  /// The resolution that is drawn at. Pointers and canvases count in these pixels.
  PixelSize Size() const { return size_; }
  float Aspect() const { return static_cast<float>(size_.x) / static_cast<float>(size_.y); }
  /// Draws at another resolution, which is stretched over the window. When the window is resized, the ratio stays.
  void SetResolution(PixelSize size);

  /// The size and density of the window's own pixels.
  PixelSize NativeSize() const { return options_.Size; }
  float NativeDpi() const { return options_.Dpi; }
  /// For the window.
  void SetNativeSize(PixelSize size);

  /// Samples for each pixel, which smooth edges. 1 switches that off.
  int Samples() const { return samples_; }
  void SetSamples(int samples) { samples_ = samples; }

  /// How many frames a second the window's loop shows at least. It takes the next rate that the display can show
  /// evenly. 0 is for as many as the display shows.
  int TargetFrameRate() const { return targetFrameRate_; }
  void SetTargetFrameRate(int framesPerSecond) { targetFrameRate_ = framesPerSecond; }

  Gpu* Processor() const { return options_.Processor; }

  /// After `Size` changed.
  Signal<> Resized;

 private:
  void ApplyScale();

  ScreenOptions options_;
  PixelSize size_;
  Vector2 scale_{1};
  int samples_ = 1;
  int targetFrameRate_ = 0;
};

/// The screen of the current `App`.
Screen& CurrentScreen();

}  // namespace game

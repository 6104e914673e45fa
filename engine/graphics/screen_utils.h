// Physical lengths on the screen, and lowering its resolution.
#pragma once

namespace game::ScreenUtils {

/// The density that is assumed when the device reports none.
inline constexpr float DEFAULT_DPI = 400;
inline constexpr float CM_PER_INCH = 2.54f;

/// The size that is drawn at.
int Width();
int Height();
/// The size and the density of the screen's own pixels. They follow a window that is resized.
int OrigWidth();
int OrigHeight();
float OrigDpi();

/// The pixels that are drawn, for each inch and for each centimetre.
float Dpi();
inline float Dpc() { return Dpi() / CM_PER_INCH; }
inline float InchesToPixels(float inch) { return Dpi() * inch; }
inline float CentimeterToPixels(float centimeter) { return Dpc() * centimeter; }
inline float PixelsToInch(float pixels) { return pixels / Dpi(); }
inline float PixelsToCentimeter(float pixels) { return pixels / Dpc(); }

/// Never above the screen's own size.
void SetResolution(int width, int height);
/// Lowers the resolution to that density. A screen that reports none keeps its own size.
void SetDpi(int targetDpi);

}  // namespace game::ScreenUtils

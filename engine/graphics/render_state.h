#pragma once

#include <cstdint>

namespace game {

/// Which triangles are left out. The front of a triangle is the side from which its corners run clockwise.
enum class Cull : uint8_t { Off, Front, Back };

enum class BlendFactor : uint8_t { Zero, One, SourceColor, DestinationColor, SourceAlpha, OneMinusSourceAlpha };

enum class Comparison : uint8_t { Always, Less, LessOrEqual, Equal, Greater };

/// What a pixel that is drawn does to its value in the stencil buffer.
enum class StencilChange : uint8_t { Keep, Increase, Decrease };

/// How the pixels of a shader's pass reach the target.
struct RenderState {
  bool operator==(const RenderState&) const = default;

  Cull Culls = Cull::Back;
  /// The result is the new colour times `Source` plus the old one times `Destination`.
  BlendFactor Source = BlendFactor::One;
  BlendFactor Destination = BlendFactor::Zero;
  Comparison DepthTest = Comparison::LessOrEqual;
  bool WritesDepth = true;
  bool WritesColor = true;
  /// Compares `StencilValue` with the buffer's value.
  Comparison StencilTest = Comparison::Always;
  uint8_t StencilValue = 0;
  StencilChange Stencil = StencilChange::Keep;
};

}  // namespace game

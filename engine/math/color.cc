/*
 * Converts colours between floats, bytes, packed integers and text, and blends them. `ToRGBHex`
 * and `GetRandomColor` both go through the packed form of `Color32`, with red in the highest byte
 * and opacity in the lowest. `Pack`, `Unpack` and the shifts in those two functions must therefore
 * agree on that order.
 */
#include "engine/math/color.h"

#include <fmt/format.h>

#include <array>
#include <cstddef>
#include <stdexcept>

#include "engine/math/scalars.h"

namespace game {
namespace {

// As 0xRRGGBB, without opacity. The position decides which seeds get a colour, so reordering or
// inserting entries changes existing results.
constexpr std::array<uint32_t, 24> CONTRASTING_COLORS = {0x023FA5, 0x7D87B9, 0xBEC1D4, 0xD6BCC0, 0xBB7784, 0x8E063B,
                                                         0x4A6FE3, 0x8595E1, 0xB5BBE3, 0xE6AFB9, 0xE07B91, 0xD33F6A,
                                                         0x11C638, 0x8DD593, 0xC6DEC7, 0xEAD3C6, 0xF0B98D, 0xEF9708,
                                                         0x0FCFC0, 0x9CDED6, 0xD5EAE7, 0xF3E1EB, 0xF6C4E1, 0xF79C15};

// Clamping comes first, because converting a float beyond the range of the byte is undefined.
uint8_t ChannelToByte(float channel) { return static_cast<uint8_t>(Clamp01(channel) * 255); }
float ByteToChannel(uint8_t byte) { return static_cast<float>(byte) / 255; }

}  // namespace

Color32 Color32::Unpack(uint32_t bits) {
  const auto byteAt = [bits](int shift) { return static_cast<uint8_t>(bits >> shift); };
  return {byteAt(24), byteAt(16), byteAt(8), byteAt(0)};
}

// Each byte is widened before its shift; as an `int`, 255 << 24 would not fit.
uint32_t Color32::Pack() const { return uint32_t{r} << 24 | uint32_t{g} << 16 | uint32_t{b} << 8 | a; }

Color32 ToColor32(Color color) {
  return {ChannelToByte(color.r), ChannelToByte(color.g), ChannelToByte(color.b), ChannelToByte(color.a)};
}

Color ToColor(Color32 bytes) {
  return {ByteToChannel(bytes.r), ByteToChannel(bytes.g), ByteToChannel(bytes.b), ByteToChannel(bytes.a)};
}

Color Lerp(Color from, Color to, float t) {
  return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}

Color Luminance(Color color) {
  // The weights add up to 1, so white stays white.
  const float grey = color.r * 0.3f + color.g * 0.59f + color.b * 0.11f;
  return {grey, grey, grey, color.a};
}

// The shift drops the opacity, and the padding keeps leading zeros: blue is "#0000FF".
std::string ToRGBHex(Color color) { return fmt::format("#{:06X}", ToColor32(color).Pack() >> 8); }

Color GetRandomColor(int seed) {
  if (seed < 0) throw std::out_of_range(fmt::format("[GetRandomColor] The seed {} is negative.", seed));
  // Seeds repeat after the length of the table, so 25 gives the same colour as 1.
  const uint32_t rgb = CONTRASTING_COLORS[static_cast<size_t>(seed) % CONTRASTING_COLORS.size()];
  return ToColor(Color32::Unpack(rgb << 8 | 0xFF));
}

}  // namespace game

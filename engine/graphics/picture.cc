/*
 * Turns pictures into PNG bytes and back with libpng's simplified interface, and multiplies
 * colours by their opacity. Both directions use four bytes a pixel and a negative stride, so the
 * rows are flipped between PNG's top-down order and the picture's bottom-up one. Failures in
 * libpng become exceptions with its message.
 */
#include "engine/graphics/picture.h"

#include <fmt/format.h>
#include <png.h>

#include <stdexcept>

#include "base/scope_exit.h"

namespace game {
namespace {

constexpr png_uint_32 MAX_PICTURE_SIDE = 8192;

void RequirePngSuccess(int result, const png_image& image) {
  if (!result) throw std::runtime_error(fmt::format("[Picture] {}", image.message));
}

/// A negative stride tells libpng that the bottom row comes first.
int BottomUpStride(const Picture& picture) { return -4 * picture.Size.x; }

}  // namespace

std::string EncodePng(const Picture& picture) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(picture.Size.x);
  image.height = static_cast<png_uint_32>(picture.Size.y);
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;
  // An upper bound to allocate by. The write call then replaces `size` with the length it used, to
  // which the string is cut.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string bytes(size, '\0');
  RequirePngSuccess(png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.Pixels.data(),
                                              BottomUpStride(picture), nullptr),
                    image);
  bytes.resize(size);
  return bytes;
}

Picture DecodePng(std::string_view bytes) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  // Frees what libpng holds on every way out, including the throws below.
  const ScopeExit release([&] { png_image_free(&image); });
  RequirePngSuccess(png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()), image);
  // Checked before the pixels are allocated: the largest picture allowed takes 8192 * 8192 * 4
  // bytes, or 256 MiB.
  if (image.width > MAX_PICTURE_SIDE || image.height > MAX_PICTURE_SIDE) {
    throw std::runtime_error(fmt::format("[Picture] {} x {} pixels are too many.", image.width, image.height));
  }
  image.format = PNG_FORMAT_RGBA;
  Picture picture(PixelSize(image.width, image.height));
  RequirePngSuccess(png_image_finish_read(&image, nullptr, picture.Pixels.data(), BottomUpStride(picture), nullptr),
                    image);
  return picture;
}

void Premultiply(Picture* picture) {
  for (Color32& pixel : picture->Pixels) {
    // Adding 127 rounds to the nearest: 101 at opacity 128 gives (12928 + 127) / 255 = 51, where
    // plain division would give 50.
    const auto scale = [&](uint8_t channel) { return static_cast<uint8_t>((channel * pixel.a + 127) / 255); };
    pixel = {scale(pixel.r), scale(pixel.g), scale(pixel.b), pixel.a};
  }
}

}  // namespace game

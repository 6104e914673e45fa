#include "engine/graphics/texture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>
#include <stdexcept>

namespace game {
namespace {

size_t CountTextureBytes(TextureSpec::Format format, PixelSize size) {
  return static_cast<size_t>(size.x) * static_cast<size_t>(size.y) * (format == TextureSpec::Format::Channel ? 1 : 4);
}

void UploadToBoundTexture(TextureSpec::Format format, glm::ivec2 corner, PixelSize size, const uint8_t* bytes) {
  glTexSubImage2D(GL_TEXTURE_2D, 0, corner.x, corner.y, size.x, size.y,
                  format == TextureSpec::Format::Channel ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, bytes);
}

/// In strips, because getting memory for all pixels at once takes longer than the uploads.
void ClearBoundTexture(TextureSpec::Format format, PixelSize size) {
  constexpr int STRIP_HEIGHT = 16;
  const std::vector<uint8_t> zeros(CountTextureBytes(format, {size.x, STRIP_HEIGHT}));
  for (int y = 0; y < size.y; y += STRIP_HEIGHT) {
    UploadToBoundTexture(format, {0, y}, {size.x, std::min(STRIP_HEIGHT, size.y - y)}, zeros.data());
  }
}

}  // namespace

Texture::~Texture() { Texture::Release(); }

void Texture::Reset(const TextureSpec& spec) {
  if (spec.Size.x < 1 || spec.Size.y < 1) throw std::invalid_argument("[Texture] A texture needs at least one pixel.");
  Release();
  spec_ = spec;
  patches_.clear();
}

void Texture::Reset(const Picture& picture, TextureSpec::Filter filter, bool repeats) {
  Reset({picture.Size, TextureSpec::Format::Color, filter, repeats});
  Write({0, 0}, picture);
}

void Texture::Write(glm::ivec2 corner, PixelSize size, std::span<const uint8_t> bytes) {
  const glm::ivec2 end = corner + size;
  if (std::min({corner.x, corner.y, size.x, size.y}) < 0 || end.x > spec_.Size.x || end.y > spec_.Size.y ||
      bytes.size() != CountTextureBytes(spec_.Holds, size) || spec_.Holds == TextureSpec::Format::Depth) {
    throw std::invalid_argument("[Texture] The pixels don't fit.");
  }
  // A texture that is written again and again, but never drawn, mustn't grow.
  std::erase_if(patches_, [&](const Patch& old) {
    return glm::min(old.Corner, corner) == corner && glm::max(old.Corner + old.Size, end) == end;
  });
  patches_.push_back({corner, size, {bytes.begin(), bytes.end()}});
}

void Texture::Write(glm::ivec2 corner, const Picture& picture) {
  Write(corner, picture.Size, {reinterpret_cast<const uint8_t*>(picture.Pixels.data()), picture.Pixels.size() * 4});
}

unsigned Texture::Prepare() {
  if (name_ && patches_.empty()) return name_;
  if (name_) {
    glBindTexture(GL_TEXTURE_2D, name_);
  } else {
    CreateStorage();
  }
  for (const Patch& patch : patches_) UploadToBoundTexture(spec_.Holds, patch.Corner, patch.Size, patch.Bytes.data());
  patches_.clear();
  if (spec_.Filters == TextureSpec::Filter::Mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
  return name_;
}

void Texture::CreateStorage() {
  const bool hasMipmaps = spec_.Filters == TextureSpec::Filter::Mipmaps;
  const int levels =
      hasMipmaps ? static_cast<int>(std::bit_width(static_cast<unsigned>(std::max(spec_.Size.x, spec_.Size.y)))) : 1;
  constexpr GLenum FORMATS[] = {GL_RGBA8, GL_R8, GL_DEPTH_COMPONENT24};
  glGenTextures(1, &name_);
  glBindTexture(GL_TEXTURE_2D, name_);
  glTexStorage2D(GL_TEXTURE_2D, levels, FORMATS[static_cast<int>(spec_.Holds)], spec_.Size.x, spec_.Size.y);

  const GLint filter = spec_.Filters == TextureSpec::Filter::Nearest ? GL_NEAREST : GL_LINEAR;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, spec_.Repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, spec_.Repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  if (spec_.Holds == TextureSpec::Format::Depth) {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  } else if (patches_.empty() || patches_[0].Size != spec_.Size) {
    // OpenGL leaves new storage undefined.
    ClearBoundTexture(spec_.Holds, spec_.Size);
  }
}

void Texture::Release() {
  if (name_) glDeleteTextures(1, &name_);
  name_ = 0;
}

}  // namespace game

/*
 * Collects writes to a texture in memory and uploads them together in `Prepare`. The state between
 * calls is the list of patches, in the order of writing, and OpenGL's name, where 0 means that
 * storage has still to be created. `Reset` drops both, so the next `Prepare` starts with new
 * storage. `Prepare`, and `Release` once there is a name, call OpenGL and need its context to be
 * current.
 */
#include "engine/graphics/texture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>
#include <stdexcept>
#include <utility>

namespace game {
namespace {

size_t CountTextureBytes(TextureSpec::Format format, PixelSize size) {
  // Widened before multiplying, so that a large size doesn't overflow an int.
  return static_cast<size_t>(size.x) * static_cast<size_t>(size.y) * (format == TextureSpec::Format::Channel ? 1 : 4);
}

void UploadToBoundTexture(TextureSpec::Format format, glm::ivec2 corner, PixelSize size, const void* bytes) {
  glTexSubImage2D(GL_TEXTURE_2D, 0, corner.x, corner.y, size.x, size.y,
                  format == TextureSpec::Format::Channel ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, bytes);
}

/// By drawing, because a driver is much faster at that than at taking millions of zeros from us.
void ClearTexture(GLuint texture) {
  GLint drawn = 0, read = 0;
  GLboolean mask[4];
  // Binding to GL_FRAMEBUFFER replaces both the draw and the read binding, and the colour mask
  // also limits clears. All three are saved here and put back below, so that the caller's drawing
  // goes on as before.
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &drawn);
  glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &read);
  glGetBooleanv(GL_COLOR_WRITEMASK, mask);
  GLuint framebuffer = 0;
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  glColorMask(true, true, true, true);
  constexpr GLfloat ZERO[4] = {};
  glClearBufferfv(GL_COLOR, 0, ZERO);
  glColorMask(mask[0], mask[1], mask[2], mask[3]);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, static_cast<GLuint>(drawn));
  glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<GLuint>(read));
  glDeleteFramebuffers(1, &framebuffer);
}

}  // namespace

// A destructor doesn't reach overrides in derived classes, which the qualified name makes plain. A
// derived class has to free its own objects itself.
Texture::~Texture() { Texture::Release(); }

void Texture::Reset(const TextureSpec& spec) {
  // Checked before anything is released, so a bad size leaves the old texture intact.
  if (spec.Size.x < 1 || spec.Size.y < 1) throw std::invalid_argument("[Texture] A texture needs at least one pixel.");
  Release();
  spec_ = spec;
  patches_.clear();
}

void Texture::Reset(const Picture& picture, TextureSpec::Filter filter, bool repeats) {
  Reset({picture.Size, TextureSpec::Format::Color, filter, repeats});
  Write({0, 0}, picture);
}

const void* Texture::Patch::Data() const {
  return Pixels.empty() ? static_cast<const void*>(Bytes.data()) : Pixels.data();
}

void Texture::Write(glm::ivec2 corner, PixelSize size, std::span<const uint8_t> bytes) {
  AddPatch({corner, size, {bytes.begin(), bytes.end()}, {}});
}

void Texture::Write(glm::ivec2 corner, Picture picture) {
  AddPatch({corner, picture.Size, {}, std::move(picture.Pixels)});
}

void Texture::AddPatch(Patch patch) {
  const glm::ivec2 corner = patch.Corner, size = patch.Size, end = corner + size;
  // Negative sizes are caught first, before they are cast to unsigned in the count of bytes. A
  // picture has four bytes a pixel, so it doesn't fit a `Channel` texture.
  if (std::min({corner.x, corner.y, size.x, size.y}) < 0 || end.x > spec_.Size.x || end.y > spec_.Size.y ||
      patch.Bytes.size() + patch.Pixels.size() * 4 != CountTextureBytes(spec_.Holds, size) ||
      spec_.Holds == TextureSpec::Format::Depth) {
    throw std::invalid_argument("[Texture] The pixels don't fit.");
  }
  // A texture that is written again and again, but never drawn, mustn't grow.
  std::erase_if(patches_, [&](const Patch& old) {
    return glm::min(old.Corner, corner) == corner && glm::max(old.Corner + old.Size, end) == end;
  });
  patches_.push_back(std::move(patch));
}

int64_t Texture::CountMissingPixels() const {
  int64_t count = 0;
  // Pixels where patches overlap count once for each patch, as they are uploaded that often.
  for (const Patch& patch : patches_) count += int64_t{patch.Size.x} * patch.Size.y;
  return count;
}

unsigned Texture::Prepare() {
  if (name_ && patches_.empty()) return name_;
  if (name_) {
    glBindTexture(GL_TEXTURE_2D, name_);
  } else {
    // Leaves the new texture bound, as the uploads below need it.
    CreateStorage();
  }
  // In the order of writing, so that the latest write wins where patches overlap.
  for (const Patch& patch : patches_) UploadToBoundTexture(spec_.Holds, patch.Corner, patch.Size, patch.Data());
  patches_.clear();
  // After the uploads, since the smaller levels are computed from the first one.
  if (spec_.Filters == TextureSpec::Filter::Mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
  return name_;
}

void Texture::CreateStorage() {
  const bool hasMipmaps = spec_.Filters == TextureSpec::Filter::Mipmaps;
  // A full chain down to one pixel: a longer side of 1024 gives 11 levels, and 300 gives 9.
  const int levels =
      hasMipmaps ? static_cast<int>(std::bit_width(static_cast<unsigned>(std::max(spec_.Size.x, spec_.Size.y)))) : 1;
  // Indexed by `TextureSpec::Format`, so the order has to match that enum.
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
    ClearTexture(name_);  // OpenGL leaves new storage undefined
  }
}

void Texture::Release() {
  if (name_) glDeleteTextures(1, &name_);
  // Makes the next `Prepare` create storage again, and a second `Release` do nothing.
  name_ = 0;
}

}  // namespace game

/*
 * Manages the framebuffers behind a texture that can be drawn into. They are made at first use;
 * drawing goes to the multisampled one if there is one, and marks the texture stale. `Prepare`
 * then brings the texture up to date before it is sampled or read.
 */
#include "engine/graphics/render_target.h"

#include <GLES3/gl3.h>
#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace game {
namespace {

void AttachRenderbuffer(GLuint buffer, GLenum attachment, GLenum format, PixelSize size, int samples) {
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  // A count of 0 asks for plain storage without multisampling.
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, size.x, size.y);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
}

}  // namespace

// Called here because a virtual call from the base's destructor would no longer reach this class's
// `Release`.
RenderTarget::~RenderTarget() { Release(); }

void RenderTarget::Configure(const TargetSpec& spec) {
  if (spec == GetTargetSpec()) return;
  Reset(spec.Texture);
  hasDepth_ = spec.HasDepth;
  samples_ = spec.Samples;
}

void RenderTarget::BindForDrawing() {
  PrepareFramebuffers();
  glBindFramebuffer(GL_FRAMEBUFFER, sampleFramebuffer_ ? sampleFramebuffer_ : textureFramebuffer_);
  glViewport(0, 0, Size().x, Size().y);
  isTextureStale_ = true;
}

// The framebuffer is bound last, because `Prepare` may bind the multisampled one for reading.
void RenderTarget::BindForReading() {
  PrepareFramebuffers();
  Prepare();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, textureFramebuffer_);
}

unsigned RenderTarget::Prepare() {
  const unsigned name = Texture::Prepare();
  // Clearing the flag makes this work happen once after drawing. Later drawing has to start with
  // `BindForDrawing` again to be noticed.
  if (!std::exchange(isTextureStale_, false)) return name;
  if (sampleFramebuffer_) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, sampleFramebuffer_);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, textureFramebuffer_);
    // Averages the samples into the texture. Only colours are copied, not depth. The mipmaps come
    // after it, since they are made from its result.
    glBlitFramebuffer(0, 0, Size().x, Size().y, 0, 0, Size().x, Size().y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  }
  if (Spec().Filters == TextureSpec::Filter::Mipmaps) {
    glBindTexture(GL_TEXTURE_2D, name);
    glGenerateMipmap(GL_TEXTURE_2D);
  }
  return name;
}

void RenderTarget::PrepareFramebuffers() {
  if (textureFramebuffer_) return;
  const bool holdsDepth = Spec().Holds == TextureSpec::Format::Depth;
  glGenFramebuffers(1, &textureFramebuffer_);
  glBindFramebuffer(GL_FRAMEBUFFER, textureFramebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, holdsDepth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                         Texture::Prepare(), 0);
  GLint maxSamples = 1;
  glGetIntegerv(GL_MAX_SAMPLES, &maxSamples);
  // Only the `Color` format gets several samples. Asking for 8 where the limit is 4 gives 4.
  const int samples = Spec().Holds == TextureSpec::Format::Color ? std::min(samples_, maxSamples) : 1;
  glGenRenderbuffers(2, buffers_);
  if (samples > 1) {
    glGenFramebuffers(1, &sampleFramebuffer_);
    glBindFramebuffer(GL_FRAMEBUFFER, sampleFramebuffer_);
    AttachRenderbuffer(buffers_[0], GL_COLOR_ATTACHMENT0, GL_RGBA8, Size(), samples);
  }
  // Goes to whichever framebuffer was bound last, the one that drawing uses. Its sample count has
  // to match the colours', or the framebuffer is incomplete.
  if (hasDepth_ && !holdsDepth) {
    AttachRenderbuffer(buffers_[1], GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, Size(), samples);
  }
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
    // Resets the names to 0, so that a later call starts afresh instead of taking the target for
    // ready.
    Release();
    throw std::runtime_error(
        fmt::format("[RenderTarget] The graphics processor can't draw into {} x {} pixels.", Size().x, Size().y));
  }
}

void RenderTarget::Release() {
  if (textureFramebuffer_) {
    glDeleteFramebuffers(1, &textureFramebuffer_);
    // OpenGL ignores the name 0, so this needs no check when there is no multisampled framebuffer.
    glDeleteFramebuffers(1, &sampleFramebuffer_);
    glDeleteRenderbuffers(2, buffers_);
  }
  textureFramebuffer_ = sampleFramebuffer_ = 0;
  isTextureStale_ = false;
  Texture::Release();
}

}  // namespace game

#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/graphics/picture.h"

namespace game {

struct TextureSpec {
  enum class Format : uint8_t {
    Color,    // four bytes a pixel, with premultiplied opacity
    Channel,  // one byte a pixel, which shaders read as red
    Depth,    // only for a `RenderTarget`; shaders read it with a sampler2DShadow
  };
  enum class Filter : uint8_t { Nearest, Linear, Mipmaps };
  bool operator==(const TextureSpec&) const = default;

  PixelSize Size{1};
  Format Holds = Format::Color;
  Filter Filters = Filter::Linear;
  bool Repeats = false;
};

/// A picture that shaders can read. Changes are collected, and reach the graphics processor when it is next drawn.
class Texture : public Asset {
 public:
  ~Texture() override;

  const TextureSpec& Spec() const { return spec_; }
  PixelSize Size() const { return spec_.Size; }

  /// Gives it another size or format. All pixels become 0.
  void Reset(const TextureSpec& spec);
  /// The same, with the size and the pixels of a picture.
  void Reset(const Picture& picture, TextureSpec::Filter filter = TextureSpec::Filter::Linear, bool repeats = false);
  /// Replaces a rectangle of it. The bytes are rows from the bottom, in its format. Throws if they don't fit.
  void Write(glm::ivec2 corner, PixelSize size, std::span<const uint8_t> bytes);
  void Write(glm::ivec2 corner, Picture picture);
  /// Forgets what hasn't been uploaded yet.
  void DropWrites() { patches_.clear(); }

  /// How many pixels the next `Prepare` has to upload.
  virtual int64_t CountMissingPixels() const;
  /// Brings OpenGL's copy up to date, and returns its name. For `Graphics`.
  virtual unsigned Prepare();

 protected:
  /// Frees OpenGL's copy.
  virtual void Release();

 private:
  struct Patch {
    glm::ivec2 Corner;
    PixelSize Size;
    std::vector<uint8_t> Bytes;
    std::vector<Color32> Pixels;  // in place of bytes

    const void* Data() const;
  };

  void AddPatch(Patch patch);
  void CreateStorage();

  TextureSpec spec_;
  std::vector<Patch> patches_;
  unsigned name_ = 0;
};

}  // namespace game

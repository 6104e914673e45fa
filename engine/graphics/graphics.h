#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <optional>
#include <vector>

#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/render_target.h"

namespace game {

/// One pass of a material over a mesh.
struct DrawCall {
  const Mesh* Geometry = nullptr;
  const Material* Look = nullptr;
  Matrix4 ToWorld{1};
  int Pass = 0;
  /// Values and keywords on top of the material's.
  const Properties* Own = nullptr;
  /// In place of the material's and the pass's.
  const RenderState* State = nullptr;
  size_t FirstIndex = 0;
  size_t IndexCount = std::numeric_limits<size_t>::max();
  /// The shader tells the copies apart by `gl_InstanceID`.
  int InstanceCount = 1;
};

/// Draws, for one `App`: into a target, through a view, at once. Cameras and canvases are built on it.
class Graphics {
 public:
  struct Statistics {
    int64_t DrawCalls = 0;
    int64_t Triangles = 0;
  };

  /// The current `App`'s.
  static Graphics& Current();
  Graphics();

  /// False without a graphics processor, and in a frame that is skipped. Drawing is then only counted.
  bool IsDrawing() const { return gpu_ && !isSkipping_; }
  /// For `Rendering`.
  void SetSkipping(bool isSkipping) { isSkipping_ = isSkipping; }

  /// Values and keywords for all shaders.
  Properties& Globals() { return globals_; }

  /// What the window shows. It follows the size of the `Screen`.
  RenderTarget& ScreenTarget();
  /// Null is the screen.
  void SetTarget(RenderTarget* target);
  RenderTarget& GetTarget() { return target_ ? *target_ : ScreenTarget(); }

  /// `view` leads from the world into the camera's space, where z is forward.
  void SetView(const Matrix4& view, const Matrix4& projection);
  const Matrix4& View() const { return view_; }
  const Matrix4& Projection() const { return projection_; }

  /// Clears the depth and the stencil buffer, and the colours too if one is given.
  void Clear(std::optional<Color> color);
  /// Does nothing if the mesh is empty or the shader is missing or broken.
  void Draw(const DrawCall& call);
  /// Covers the destination with a pass of the material, which gets the source as `_MainTex`, and `aUv0` from 0 to 1.
  /// Without a material it copies the source. A null destination is the screen. The target and the view stay.
  void Blit(Texture* source, RenderTarget* destination, const Material* material = nullptr, int pass = 0);
  /// All black without a graphics processor.
  Picture ReadPixels(RenderTarget& target);

  /// A target from a pool, with undefined pixels. Give it back when it has been read.
  RenderTarget& Borrow(const TargetSpec& spec);
  void GiveBack(RenderTarget& target);

  /// Starts the statistics anew, and frees the pool's targets that haven't been used for a while.
  void BeginFrame();
  /// Since the frame's drawing began.
  const Statistics& Counted() const { return counted_; }

 private:
  struct Pooled {
    Owned<RenderTarget> Target;
    bool IsBorrowed = false;
    int IdleFrames = 0;
  };

  uint32_t FindKeywordMask(const Shader& shader, const DrawCall& call) const;

  Gpu* gpu_;
  bool isSkipping_ = false;
  Properties globals_;
  Properties blitValues_;
  Owned<RenderTarget> screen_;
  Ref<RenderTarget> target_;
  Matrix4 view_{1};
  Matrix4 projection_{1};
  Owned<Mesh> cover_;
  Owned<Material> copy_;
  std::vector<Pooled> pool_;
  Statistics counted_;
};

}  // namespace game

// Drawing vertex by vertex, for shapes that change in every frame. It goes into the current target through the current
// view, so it belongs in a camera's hook, such as `CameraEvents::PostRender`:
//
//     ImmediateDrawing& drawing = ImmediateDrawing::Current();
//     drawing.SetPass(*material);
//     const ImmediateDrawing::MatrixScope frame(GetTransform().LocalToWorld());
//     drawing.Begin(ImmediateDrawing::Mode::Lines);
//     drawing.SetColor(WHITE);
//     drawing.AddVertex({0, 0, 0});
//     drawing.AddVertex({0, 2, 0});
//     drawing.End();
//
// `GLUtils` has ready-made shapes.
#pragma once

#include <array>
#include <cstdint>

#include "engine/core/signal.h"
#include "engine/graphics/graphics.h"

namespace game {

class ImmediateDrawing {
 public:
  enum class Mode { Lines, Triangles, TriangleStrip, Quads };

  /// Multiplies the current matrix by another while it exists. Scopes nest, and take the place of a matrix stack that
  /// an exception could leave unbalanced.
  class MatrixScope {
   public:
    explicit MatrixScope(const Matrix4& local);
    MatrixScope(Vector3 position, Quaternion rotation, Vector3 scale = Vector3(1));
    MatrixScope(const MatrixScope&) = delete;
    MatrixScope& operator=(const MatrixScope&) = delete;
    ~MatrixScope() { drawing_.matrix_ = outer_; }

   private:
    ImmediateDrawing& drawing_ = Current();
    Matrix4 outer_ = drawing_.matrix_;
  };

  /// The current `App`'s.
  static ImmediateDrawing& Current();

  /// What everything is drawn with from now on. The material's values count as they are at each `End`.
  void SetPass(Material& material, int pass = 0);
  /// From the space of the vertices into the world.
  const Matrix4& Matrix() const { return matrix_; }

  /// Starts a batch. One that wasn't ended is dropped.
  void Begin(Mode mode);
  // These two apply to all later vertices, in later batches too.
  void SetColor(Color color) { color_ = ToColor32(color); }
  /// Shaders read set 0 as `aUv0` and set 1 as `aUv1`.
  void SetTexCoord(size_t set, float x, float y, float z = 0) { texCoords_.at(set) = {x, y, z, 0}; }
  /// Throws outside a batch.
  void AddVertex(Vector3 position);
  /// The next vertex starts a new strip in the same batch.
  void RestartStrip() { connected_ = 0; }
  /// Draws the batch with the current matrix, in one call. Vertices that complete no shape are left out. Throws outside
  /// a batch, and if no material is set or it was destroyed.
  void End();

  /// The matrix leads into the world by itself: the current one doesn't count. Throws without a material.
  void DrawMesh(const Mesh& mesh, const Matrix4& toWorld);

  /// After each batch or mesh, so that tests can read the vertices. The mesh of a batch is reused for the next.
  Signal<const DrawCall&> Drawn;

 private:
  void RequireBatch() const;

  Owned<Mesh> mesh_ = CreateAsset<Mesh>();
  Ref<Material> material_;
  int pass_ = 0;
  Matrix4 matrix_{1};
  Color32 color_{255, 255, 255, 255};
  std::array<Vector4, 2> texCoords_{};
  Mode mode_ = Mode::Triangles;
  bool isInBatch_ = false;
  uint32_t connected_ = 0;  // vertices since the batch or the strip began
};

}  // namespace game

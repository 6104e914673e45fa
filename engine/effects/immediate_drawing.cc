/*
 * Collects vertices in one reused mesh and draws it with the current material and matrix. `Begin`
 * clears the mesh, `AddVertex` copies the current colour and coordinates and adds indices once a
 * shape is complete, and `End` hands the mesh to `DrawMesh`. Strips and quads become plain
 * triangles on the way, so a batch's mesh holds only lines or triangles.
 */
#include "engine/effects/immediate_drawing.h"

#include <glm/ext/matrix_transform.hpp>
#include <stdexcept>
#include <vector>

#include "engine/app/app.h"

namespace game {

// `outer_` already holds the old matrix, as members are initialized before this body runs.
// Multiplying from the right applies `local` first and the outer matrix after it.
ImmediateDrawing::MatrixScope::MatrixScope(const Matrix4& local) { drawing_.matrix_ *= local; }

// Scales first, then turns, then moves.
ImmediateDrawing::MatrixScope::MatrixScope(Vector3 position, Quaternion rotation, Vector3 scale)
    : MatrixScope(glm::scale(glm::translate(Matrix4(1), position) * glm::mat4_cast(rotation), scale)) {}

ImmediateDrawing& ImmediateDrawing::Current() { return App::Current().Global<ImmediateDrawing>(); }

void ImmediateDrawing::SetPass(Material& material, int pass) {
  material_ = &material;
  pass_ = pass;
}

void ImmediateDrawing::Begin(Mode mode) {
  MeshData& data = mesh_->Edit();
  data.Clear();
  data.Connects = mode == Mode::Lines ? MeshData::Topology::Lines : MeshData::Topology::Triangles;
  mode_ = mode;
  isInBatch_ = true;
  connected_ = 0;
}

void ImmediateDrawing::AddVertex(Vector3 position) {
  RequireBatch();
  MeshData& data = mesh_->Edit();
  const auto last = static_cast<uint32_t>(data.Positions.size());
  data.Positions.push_back(position);
  data.Colors.push_back(color_);
  data.Uv0.push_back(texCoords_[0]);
  data.Uv1.push_back(texCoords_[1]);

  ++connected_;
  std::vector<uint32_t>& indices = data.Indices;
  switch (mode_) {
    case Mode::Lines:
      if (connected_ % 2 == 0) indices.insert(indices.end(), {last - 1, last});
      break;
    case Mode::Triangles:
      if (connected_ % 3 == 0) indices.insert(indices.end(), {last - 2, last - 1, last});
      break;
    case Mode::TriangleStrip: {
      // Every second triangle is turned round, so that all face the same way.
      const uint32_t turn = 1 - connected_ % 2;
      // Vertices 0 to 3 give the triangles 0, 1, 2 and 2, 1, 3.
      if (connected_ >= 3) indices.insert(indices.end(), {last - 2 + turn, last - 1 - turn, last});
      break;
    }
    case Mode::Quads:
      if (connected_ % 4 == 0) indices.insert(indices.end(), {last - 3, last - 2, last - 1, last - 3, last - 1, last});
      break;
  }
}

void ImmediateDrawing::End() {
  RequireBatch();
  // The batch is closed before drawing, so it stays closed even if `DrawMesh` throws.
  isInBatch_ = false;
  DrawMesh(*mesh_, matrix_);
}

void ImmediateDrawing::DrawMesh(const Mesh& mesh, const Matrix4& toWorld) {
  if (!material_) throw std::logic_error("[ImmediateDrawing] No material is set.");
  const DrawCall call{.Geometry = &mesh, .Look = material_.Get(), .ToWorld = toWorld, .Pass = pass_};
  Graphics::Current().Draw(call);
  Drawn.Raise(call);
}

void ImmediateDrawing::RequireBatch() const {
  if (!isInBatch_) throw std::logic_error("[ImmediateDrawing] No batch has begun.");
}

}  // namespace game

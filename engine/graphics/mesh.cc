#include "engine/graphics/mesh.h"

#include <GLES3/gl3.h>
#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace game {
namespace {

/// How far apart the lists of vertex values begin in their buffer, at least. Mesa joins lists that begin closer
/// together, and then compiles the shader again for each distance between them, which is for each number of vertices.
constexpr GLsizeiptr MIN_STREAM_DISTANCE = 2048;

/// One list of vertex values, as OpenGL takes it.
struct VertexStream {
  template <class T>
  VertexStream(const std::vector<T>& values, GLint components, GLenum type, bool isNormalized = false)
      : Values(values.data()),
        Count(values.size()),
        Bytes(static_cast<GLsizeiptr>(values.size() * sizeof(T))),
        Components(components),
        Type(type),
        IsNormalized(isNormalized) {}

  /// None if it is empty.
  GLsizeiptr Room() const { return Count ? std::max(Bytes, MIN_STREAM_DISTANCE) : 0; }

  const void* Values;
  size_t Count;
  GLsizeiptr Bytes;
  GLint Components;
  GLenum Type;
  bool IsNormalized;
};

}  // namespace

void MeshData::Clear() {
  const auto clear = [](auto&... lists) { (lists.clear(), ...); };
  clear(Positions, Normals, Tangents, Colors, Uv0, Uv1, Bones, Indices, BindPoses);
}

void MeshData::RecalculateNormals() {
  Normals.assign(Positions.size(), Vector3(0));
  for (size_t i = 0; i + 2 < Indices.size(); i += 3) {
    const uint32_t a = Indices[i], b = Indices[i + 1], c = Indices[i + 2];
    const Vector3 normal = glm::cross(Positions.at(b) - Positions.at(a), Positions.at(c) - Positions[a]);
    for (const uint32_t corner : {a, b, c}) Normals[corner] += normal;
  }
  for (Vector3& normal : Normals) normal = normal == Vector3(0) ? WORLD_UP : glm::normalize(normal);
}

Bounds MeshData::Measure() const {
  Bounds bounds = Positions.empty() ? Bounds{} : Bounds{Positions[0], Positions[0]};
  for (const Vector3 position : Positions) bounds = Encapsulate(bounds, {position, position});
  return bounds;
}

Mesh::~Mesh() {
  if (!vertexArray_) return;
  glDeleteVertexArrays(1, &vertexArray_);
  glDeleteBuffers(2, buffers_);
}

MeshData& Mesh::Edit() {
  bounds_.reset();
  isUploaded_ = false;
  return data_;
}

const Bounds& Mesh::GetBounds() const {
  if (!bounds_) bounds_ = data_.Measure();
  return *bounds_;
}

void Mesh::Bind() const {
  if (!vertexArray_) {
    glGenVertexArrays(1, &vertexArray_);
    glGenBuffers(2, buffers_);
  }
  glBindVertexArray(vertexArray_);
  if (!isUploaded_) Upload();
}

void Mesh::Upload() const {
  // In the order of the locations in gpu.cc.
  const VertexStream streams[] = {{data_.Positions, 3, GL_FLOAT},    {data_.Normals, 3, GL_FLOAT},
                                  {data_.Tangents, 4, GL_FLOAT},     {data_.Colors, 4, GL_UNSIGNED_BYTE, true},
                                  {data_.Uv0, 4, GL_FLOAT},          {data_.Uv1, 4, GL_FLOAT},
                                  {data_.Bones, 1, GL_UNSIGNED_BYTE}};
  // Drivers don't check this, and would read past the end of the buffer.
  const size_t count = data_.Positions.size();
  if (std::ranges::any_of(streams, [&](const VertexStream& stream) { return stream.Count && stream.Count != count; }) ||
      std::ranges::any_of(data_.Indices, [&](uint32_t index) { return index >= count; })) {
    throw std::logic_error(fmt::format("[Mesh] The lists of {} don't fit its {} positions.", DebugName(), count));
  }

  GLsizeiptr size = 0;
  for (const VertexStream& stream : streams) size += stream.Room();
  glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
  // New storage each time, so that the driver needn't wait for draws that still use the old.
  glBufferData(GL_ARRAY_BUFFER, size, nullptr, GL_DYNAMIC_DRAW);
  GLintptr offset = 0;
  for (GLuint location = 0; location < std::size(streams); ++location) {
    const VertexStream& stream = streams[location];
    if (!stream.Count) {
      glDisableVertexAttribArray(location);
      continue;
    }
    glBufferSubData(GL_ARRAY_BUFFER, offset, stream.Bytes, stream.Values);
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location, stream.Components, stream.Type, stream.IsNormalized, 0,
                          reinterpret_cast<const void*>(offset));
    offset += stream.Room();
  }
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[1]);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(data_.Indices.size() * sizeof(uint32_t)),
               data_.Indices.data(), GL_DYNAMIC_DRAW);
  isUploaded_ = true;
}

}  // namespace game

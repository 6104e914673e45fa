#include "engine/models/occlusion.h"

#include <algorithm>
#include <cmath>

namespace game {
namespace {

constexpr float CUBES_ALONG_MODEL = 94;
constexpr int OCCLUSION_RAYS = 48;
// Lengths, in cubes of the grid.
constexpr float RAY_LIFT = 1.8f;  // so that a surface doesn't shade itself
constexpr float RAY_LENGTH = 15;
constexpr float GRID_MARGIN = RAY_LIFT + RAY_LENGTH + 2;  // so that no ray leaves the grid

}  // namespace

Occlusion::Occlusion(const Bounds& bounds)
    : cubeSize_(std::max({bounds.Size().x, bounds.Size().y, bounds.Size().z, 0.1f}) / CUBES_ALONG_MODEL),
      origin_(bounds.Min - GRID_MARGIN * cubeSize_),
      counts_(ToGrid(bounds.Max) + GRID_MARGIN),
      isFilled_(size_t{counts_.x} * counts_.y * counts_.z) {
  if (std::abs(bounds.Min.y) < 0.2f) {
    const float floor = std::clamp(ToGrid(Vector3(0)).y, 0.0f, static_cast<float>(counts_.y));
    std::fill_n(isFilled_.begin(), std::min(GetIndex({0, floor, 0}), isFilled_.size()), 1);
  }
  // A spiral with the golden angle spreads the rays evenly over the sphere.
  for (float i = 0; i < OCCLUSION_RAYS; ++i) {
    const float y = 1 - (2 * i + 1) / OCCLUSION_RAYS;
    const float radius = std::sqrt(1 - y * y), angle = i * 2.399963f;
    rays_.emplace_back(radius * std::cos(angle), y, radius * std::sin(angle));
  }
}

size_t Occlusion::GetIndex(Vector3 inGrid) const {
  const glm::uvec3 cube = glm::ivec3(inGrid);
  // The limit only matters for a model so far from its origin that floats are coarser than the margin.
  return std::min((size_t{cube.y} * counts_.z + cube.z) * counts_.x + cube.x, isFilled_.size() - 1);
}

void Occlusion::AddTriangle(Vector3 a, Vector3 b, Vector3 c) {
  const Vector3 start = ToGrid(a), toB = ToGrid(b) - start, toC = ToGrid(c) - start;
  const float stepsToB = std::ceil(glm::length(toB) * 1.5f + 0.01f);
  const float stepsToC = std::ceil(glm::length(toC) * 1.5f + 0.01f);
  for (float i = 0; i <= stepsToB; ++i) {
    const Vector3 onEdge = start + toB * (i / stepsToB);
    for (float j = 0; j <= stepsToC * (1 - i / stepsToB); ++j) isFilled_[GetIndex(onEdge + toC * (j / stepsToC))] = 1;
  }
}

float Occlusion::GetLight(Vector3 position, Vector3 normal) const {
  const Vector3 start = ToGrid(position) + normal * RAY_LIFT;
  float total = 0, blocked = 0;
  for (const Vector3 ray : rays_) {
    const float weight = glm::dot(ray, normal);
    if (weight < 0.15f) continue;
    total += weight;
    float distance = 1;
    while (distance <= RAY_LENGTH && !isFilled_[GetIndex(start + ray * distance)]) ++distance;
    // Near things take more light than far ones.
    if (distance <= RAY_LENGTH) blocked += weight * (1 - distance / (1.5f * RAY_LENGTH));
  }
  return 1 - 0.8f * blocked / total;
}

}  // namespace game

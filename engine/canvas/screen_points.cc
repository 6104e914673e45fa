/*
 * Casts a ray from a screen point into the world and meets it with a transform's plane, and
 * projects points back the other way. The forms without a camera look up the one of the canvas and
 * pass it on. The hit test holds the local point against GetRect, which is in the same space.
 */
#include "engine/canvas/screen_points.h"

#include <cmath>

#include "engine/canvas/canvas.h"
#include "engine/graphics/screen.h"

namespace game {
namespace {

const Camera* FindCanvasCamera(const SceneMember& member) {
  const Ref<Canvas> canvas = FindCanvas(member);
  return canvas ? canvas->GetCamera().Get() : nullptr;
}

WorldRay GetPointerRay(Vector2 screen, const Camera* camera) {
  if (!camera) return {{screen, 0}, WORLD_FORWARD};
  // The screen and the camera's target can differ in pixels, so the point is scaled to the
  // camera's size before it makes the ray.
  return camera->ScreenPointToRay(RescalePixels({screen, 0}, CurrentScreen().Size(), camera->GetPixelSize()));
}

}  // namespace

std::optional<Vector2> ScreenPointToLocalPoint(const Transform& transform, Vector2 screen, const Camera* camera) {
  // Solves origin + x * right + y * up = ray.Origin + distance * ray.Direction, by Cramer's rule.
  const WorldRay ray = GetPointerRay(screen, camera);
  const Matrix4& toWorld = transform.LocalToWorld();
  const Vector3 right = toWorld[0], up = toWorld[1], offset = ray.Origin - Vector3(toWorld[3]);
  const Vector3 normal = glm::cross(right, up);
  const float determinant = glm::dot(normal, ray.Direction);
  // It is zero where the ray runs along the plane or the transform is flattened. This also turns
  // away infinities and NaN before the divisions.
  if (!std::isnormal(determinant)) return std::nullopt;
  const float distance = -glm::dot(normal, offset) / determinant;
  // The plane is behind the camera here. An overlay has no such side, so its rectangles count at
  // any z.
  if (camera && distance < 0) return std::nullopt;
  return Vector2(glm::dot(glm::cross(offset, up), ray.Direction), glm::dot(glm::cross(right, offset), ray.Direction)) /
         determinant;
}

std::optional<Vector2> ScreenPointToLocalPoint(const Transform& transform, Vector2 screen) {
  return ScreenPointToLocalPoint(transform, screen, FindCanvasCamera(transform));
}

bool ContainsScreenPoint(const RectTransform& rect, Vector2 screen, const Camera* camera) {
  const std::optional<Vector2> local = ScreenPointToLocalPoint(rect, screen, camera);
  return local && rect.GetRect().Contains(*local);
}

bool ContainsScreenPoint(const RectTransform& rect, Vector2 screen) {
  return ContainsScreenPoint(rect, screen, FindCanvasCamera(rect));
}

Vector2 WorldToScreenPoint(Vector3 world, const Camera* camera) {
  return camera ? Vector2(camera->WorldToViewportPoint(world)) * Vector2(CurrentScreen().Size()) : Vector2(world);
}

Vector2 LocalPointToScreenPoint(const Transform& transform, Vector2 local) {
  return WorldToScreenPoint(transform.TransformPoint({local, 0}), FindCanvasCamera(transform));
}

}  // namespace game

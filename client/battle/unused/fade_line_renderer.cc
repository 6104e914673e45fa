#include "client/battle/unused/fade_line_renderer.h"

#include <algorithm>

#include "engine/effects/line_renderer.h"
#include "engine/graphics/camera.h"
#include "engine/scene/transform.h"

namespace game {

float FadeLineRenderer::GetOpacity(Vector3 forward, Vector3 fromCamera) {
  if (glm::cross(forward, fromCamera).y >= 0) return 1;
  return std::clamp(std::abs(glm::dot(forward, fromCamera)) * 2 - 0.3f, 0.0f, 1.0f);
}

void FadeLineRenderer::OnStart() { origColor_ = GetComponent<LineRenderer>()->OwnMaterial().GetColor("_Color"); }

void FadeLineRenderer::OnFrame() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Vector3 offset = GetTransform().Position() - camera->GetTransform().Position();
  Color color = origColor_;
  if (offset != Vector3(0)) color.a *= GetOpacity(GetTransform().Forward(), glm::normalize(offset));
  GetComponent<LineRenderer>()->OwnMaterial().Values().SetColor("_Color", color);
}

}  // namespace game

/*
 * Lets several cameras draw into one shared target and then copies the result to the target of a
 * last camera. The replacer redirects its camera on creation and again before each render. Enabled
 * quad renderers keep themselves in a list held by the app, and before a render only the top one
 * copies.
 */
#include "client/battle/unused/shared_target.h"

#include <algorithm>
#include <vector>

#include "base/log.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/graphics.h"

namespace game {

namespace {

struct ScreenQuadRenderers {
  static std::vector<ScreenQuadRenderer*>& All() { return App::Current().Global<ScreenQuadRenderers>().Enabled; }

  std::vector<ScreenQuadRenderer*> Enabled;
};

}  // namespace

void CameraTargetReplacer::Describe(Fields& fields) { fields.Add("postProcessingRT", postProcessingRT_); }

void CameraTargetReplacer::OnCreated() {
  if (postProcessingRT_) GetCamera()->SetTarget(&postProcessingRT_->RT());
}

void CameraTargetReplacer::OnBeforeRender(Camera& camera) {
  if (postProcessingRT_) return camera.SetTarget(&postProcessingRT_->RT());
  // Without a shared target the camera goes back to a null target, and the component disables
  // itself rather than fail at each render.
  Log::Error("{}postProcessingRT is null.", LogFlag());
  camera.SetTarget(nullptr);
  SetEnabled(false);
}

ScreenQuadRenderer* ScreenQuadRenderer::TopRenderer() {
  // The list is in order of enabling, so among equal depths the one enabled first wins.
  const std::vector<ScreenQuadRenderer*>& all = ScreenQuadRenderers::All();
  const auto top =
      std::ranges::max_element(all, {}, [](const ScreenQuadRenderer* one) { return one->GetCamera()->Depth(); });
  return top == all.end() ? nullptr : *top;
}

void ScreenQuadRenderer::Describe(Fields& fields) {
  fields.Add("postProcessingRT", postProcessingRT_);
  fields.Add("shader", shader_);
}

void ScreenQuadRenderer::OnEnabled() { ScreenQuadRenderers::All().push_back(this); }

void ScreenQuadRenderer::OnDisabled() { std::erase(ScreenQuadRenderers::All(), this); }

void ScreenQuadRenderer::OnBeforeRender(Camera& camera) {
  // Decided at each render, so another renderer takes over when the top one is disabled or the
  // depths change.
  if (TopRenderer() != this || !postProcessingRT_) return;
  if (!shader_) return Log::Error("{}Please Assign a shader on the inspector", LogFlag());
  if (!material_) material_ = Material::Create(shader_);
  Graphics::Current().Blit(&postProcessingRT_->RT(), camera.GetTarget().Get(), material_.get());
}

}  // namespace game

#include "client/battle/unused/progress_visualizers.h"

#include "base/log.h"
#include "engine/animation/animation_clip.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/renderer.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"

namespace game {

void FadeProgressVisualizer::Describe(Fields& fields) { fields.Add("renderer", renderer_); }

void FadeProgressVisualizer::SetProgress(float progress) {
  IProgressVisualizer::SetProgress(progress);
  if (!renderer_) return;
  // A model fades by its tint, which also chooses a material that can be seen through.
  if (auto* model = dynamic_cast<ModelRenderer*>(renderer_.Get())) return model->SetOpacity(1 - progress);

  Material& material = renderer_->OwnMaterial();
  Color color = material.GetColor(MAIN_COLOR);
  color.a = 1 - progress;
  material.Values().SetColor(MAIN_COLOR, color);
}

void AnimationProgressSync::Describe(Fields& fields) { fields.Add("clip", clip_); }

void AnimationProgressSync::OnCreated() {
  animation_ = GetComponent<ClipPlayer>();
  if (!clip_ || !animation_) {
    Log::Error("Missing Animation Clip");
    return SetEnabled(false);
  }
  ClipState* known = animation_->FindState(*clip_);
  ClipState& state = known ? *known : animation_->AddClip(*clip_);
  state.Speed = 0;
  state.Wrap = WrapMode::ClampForever;
  animation_->Play(state.Name());
}

void AnimationProgressSync::OnFrame() {
  if (ClipState* state = animation_ ? animation_->FindState(*clip_) : nullptr) state->SetNormalizedTime(Progress());
}

void TimelineProgressSpawner::Describe(Fields& fields) {
  fields.Add("triggerValue", triggerValue_);
  fields.Add("engineObject", engineObject_);
}

void TimelineProgressSpawner::SetProgress(float progress) {
  IProgressVisualizer::SetProgress(progress);
  if (!IsEnabled() || progress < triggerValue_ || !engineObject_) return;
  SetEnabled(false);
  Instantiate(*engineObject_, GetTransform().Position(), NO_ROTATION, nullptr);
}

}  // namespace game

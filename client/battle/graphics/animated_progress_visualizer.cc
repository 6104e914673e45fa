#include "client/battle/graphics/animated_progress_visualizer.h"

#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"

namespace game {

void AnimatedProgressVisualizer::Describe(Fields& fields) { fields.Add("animation", animation_); }

void AnimatedProgressVisualizer::OnCreated() { animator_ = GetComponentInChildren<ClipPlayer>(); }

void AnimatedProgressVisualizer::SetProgress(float progress) {
  IProgressVisualizer::SetProgress(progress);
  ClipState* state = animator_ ? animator_->FindState(animation_) : nullptr;
  if (!state) return;

  state->Wrap = WrapMode::ClampForever;  // in a loop, the end would be the start
  state->SetNormalizedTime(progress);
  state->Weight = 1;
  state->IsEnabled = true;
  animator_->Sample();
  state->IsEnabled = false;
}

}  // namespace game

#pragma once

#include "client/toolkit/effects/transition_listener.h"
#include "client/toolkit/effects/transition_preset.h"
#include "engine/scene/scene_component.h"

//     GenericSubTransition: {transitionPreset: kit/transitions/from_bottom.yaml}

namespace game {

/// Moves, scales and turns its object while the panel above it opens or closes. The panel sets the pace, so here the
/// preset's speed multiplies its values instead. Don't put it on a child of a layout group.
class GenericSubTransition final : public SceneComponent, public IUITransitionListener {
 public:
  void Describe(Fields& fields) override;

  void OnPlayingUITransition(float progress, OpenState state) override;

 private:
  void OnCreated() override;

  Ref<TransitionPreset> transitionPreset_;
  Vector3 initialScale_{1};
  Vector3 initialRotation_{0};
  Vector3 offset_{0};  // by which it has moved its object
};

}  // namespace game

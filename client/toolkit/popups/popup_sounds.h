#pragma once

#include "client/toolkit/effects/transition_listener.h"
#include "engine/scene/scene_component.h"

namespace game {

class AudioAsset;

/// On or below a `MenuTransitionController`.
///
///     PopupSounds: {appearEffect: sounds/ui/popup_open.yaml, disappearEffect: sounds/ui/popup_close.yaml}
class PopupSounds final : public SceneComponent, public IUITransitionListener {
 public:
  void Describe(Fields& fields) override;
  void OnTransitionStateChanged(OpenState state) override;

 private:
  Ref<AudioAsset> appearEffect_;
  Ref<AudioAsset> disappearEffect_;
};

}  // namespace game

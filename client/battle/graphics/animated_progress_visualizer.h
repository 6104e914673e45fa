#pragma once

#include <string>

#include "client/battle/view/visualizers.h"
#include "engine/scene/scene_component.h"

namespace game {

class ClipPlayer;

/// Poses the first `ClipPlayer` on or below its object at that point of a clip, without playing it.
///
///     AnimatedProgressVisualizer: {animation: chargeup}
class AnimatedProgressVisualizer final : public SceneComponent, public IProgressVisualizer {
 public:
  void Describe(Fields& fields) override;
  void SetProgress(float progress) override;

 private:
  void OnCreated() override;

  std::string animation_ = "chargeup";
  Ref<ClipPlayer> animator_;
};

}  // namespace game

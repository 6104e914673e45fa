// Components that fit an effect to the entity whose graphic it is part of.
#pragma once

#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/visualizers.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Scales its object, so that an effect that was made for this `radius` covers just the area that its entity affects.
/// It also stands it upright, because an explosion is turned like the shot that caused it.
///
///     AreaScale: {radius: 3}
class AreaScale final : public SceneComponent, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

  void SetViewItem(const Ref<GameViewItem>& viewItem) override;

 private:
  void OnStart() override;

  float radius_ = 1;
};

/// Raises an event when the entity gains at least that share of its health at once.
///
///     HealVisualizer: {minShare: 0.05, onHealed: [Sparkles.Play]}
class HealVisualizer final : public SceneComponent, public IHealthVisualizer {
 public:
  void Describe(Fields& fields) override;

  void SetHealth(Fixed health, bool hide) override;

 private:
  float minShare_ = 0.05f;
  WiredEvent<> onHealed_;

  float health_ = 1;
};

}  // namespace game

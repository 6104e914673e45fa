#pragma once

#include <memory>
#include <vector>

#include "client/battle/view/game_view_item.h"
#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/visualizers.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Shows its object while the entity has a component, such as a status effect. If that has a progress, the progress
/// visualizers on and below the object show it.
///
///     ComponentGraphics: {type: Game.Core.StunnedComponent, disableDelay: 0.3, onHideCallbacks: [Stars.Stop]}
///
/// Writing `active: false` beside it saves waking the object up for each unit that appears.
class ComponentGraphics final : public SceneComponent, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;
  void SetViewItem(const Ref<GameViewItem>& viewItem) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnComponentAdded(const GameViewItem::SharedComponent& component);
  void OnComponentRemoved(const GameViewItem::SharedComponent& component);
  Routine Hide();

  const ComponentType* type_ = nullptr;
  float disableDelay_ = 0;
  WiredEvent<> onHideCallbacks_;

  std::vector<Ref<IProgressVisualizer>> progressVisualizers_;
};

}  // namespace game

// Components of a graphic that depend on whose entity it shows.
#pragma once

#include <vector>

#include "client/battle/view/graphic_parts.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

class FactionInterpolator;

/// Whose an entity is. A shot belongs to whoever has fired it.
FactionInterpolator& GetSide(GameViewItem& item);

///     {eventToTrigger: [Sparks.Play], objectsToEnable: [Glow], objectsToDisable: [Lid]}
struct ObjectsContainer {
  void Describe(Fields& fields);
  void Enable();

  WiredEvent<> EventToTrigger;
  std::vector<Ref<SceneObject>> ObjectsToEnable;
  std::vector<Ref<SceneObject>> ObjectsToDisable;
};

/// Enables one of its containers, once.
///
///     FactionDependentBehaviour:
///       localFactionBehaviour: {objectsToEnable: [Range]}
///       notLocalFactionBehaviour: {objectsToDisable: [Range]}
class FactionDependentBehaviour final : public SceneComponent, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  ObjectsContainer localFactionBehaviour_;
  ObjectsContainer notLocalFactionBehaviour_;
};

/// Gives the ribbon or the particles beside it the colour of the side that the entity belongs to. Each colour keeps its
/// opacity.
///
///     TeamTint: {}
class TeamTint final : public SceneComponent, public IViewItemInteractor {
 public:
  void SetViewItem(const Ref<GameViewItem>& viewItem) override;

 private:
  void Paint();
};

}  // namespace game

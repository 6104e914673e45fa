#pragma once

#include "client/battle/input/world_input_submodule.h"
#include "engine/core/signal.h"
#include "simulation/math/fixed.h"

namespace game {

class Entity;
class GameFacade;

/// Before the match starts, a tap asks what is there. It uses every tap.
class InspectInputModule final : public IWorldInputModule {
 public:
  static constexpr Fixed RAYCAST_DISTANCE = 220;

  explicit InspectInputModule(GameFacade& game);

  /// At every tap: the entity, or null, and a point at its middle. The model is parked while the handlers run.
  Signal<const Entity*, Vector3> OnInspectEntity;

  void TapInput(PointerEventData& event) override;

 private:
  Ref<GameFacade> game_;
};

}  // namespace game

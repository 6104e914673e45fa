#pragma once

#include <cstdint>

#include "client/battle/input/world_input_submodule.h"

namespace game {

class GameFacade;
class GameViewItem;

/// A tap selects the player's nearest aim group, or deselects if none is near. It uses every tap.
class SelectInputModule final : public IWorldInputModule {
 public:
  /// From the edge of the group's nearest engine.
  static constexpr float MAXIMUM_SELECTION_DISTANCE = 3;

  SelectInputModule(GameFacade& game, int32_t playerNumber);

  void TapInput(PointerEventData& event) override;

 private:
  GameViewItem* GetSelectableViewItem(Vector2 screenPoint) const;

  Ref<GameFacade> game_;
  int32_t playerNumber_;
};

}  // namespace game

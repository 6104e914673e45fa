#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/toolkit/object_display.h"
#include "engine/scene/scene_component.h"
#include "schemas/protocol/inventory.pb.h"

namespace game {

/// Shows the player's first catalyst.
///
///     FirstCatalystPopup: {catalystRewardCardTemplate: catalyst_card.yaml, catalystRewardCardContainer: Body}
class FirstCatalystPopup final : public SceneComponent, public IInputReceiver {
 public:
  /// The player's record of it.
  static constexpr DataKey<Shared<dtos::inventory::Unit>> DATA_CATALYST_UNIT{"CATALYST_UNIT"};

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  Ref<SceneObject> catalystRewardCardTemplate_;
  Ref<SceneObject> catalystRewardCardContainer_;
};

}  // namespace game

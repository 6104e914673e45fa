#pragma once

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class Button;
class Label;

/// Steps through the sieges of a story campaign, whatever the player has reached. The siege that it shows is the next
/// one that the flow plays. It stays chosen when the screen closes.
///
///     LevelSelectScreen: {zozizName: Name, previousButton: Previous, nextButton: Next}
class LevelSelectScreen final : public SceneComponent, public IDataInteractor {
 public:
  /// The position of the campaign in the library.
  static constexpr DataKey<int32_t> CAMPAIGN_INDEX{"CampaignIndex"};

  void Describe(Fields& fields) override;
  void PreviousZoziz() { Step(-1); }
  void NextZoziz() { Step(1); }

 private:
  void OnStart() override;
  void Step(int32_t way);

  Ref<Label> zozizName_;
  Ref<Button> previousButton_;
  Ref<Button> nextButton_;
};

}  // namespace game

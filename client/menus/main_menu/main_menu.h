#pragma once

#include "engine/scene/scene_component.h"

namespace game {

class DynamicLocalize;
class Image;

/// Says on the main menu who the player is, and where they stand. menus/main/main_menu.yaml shows its fields.
class MainMenu final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void ShowHero();
  void ShowCampaign();
  void ShowArena();
  void ShowDailyRewards();

  Ref<DynamicLocalize> heroName_;
  Ref<DynamicLocalize> heroLevel_;
  Ref<DynamicLocalize> campaignName_;
  Ref<Image> campaignProgress_;
  Ref<DynamicLocalize> arenaName_;
  Ref<SceneObject> dailyRewards_;  // the way to the calendar
};

}  // namespace game

#pragma once

#include <optional>
#include <string>

#include "client/flow/screen_parts.h"
#include "client/menus/campaign/campaign_asset.h"
#include "client/menus/campaign/campaign_map.h"
#include "client/toolkit/displays/select_object_event.h"

namespace game {

class Image;
class SiegePanel;

/// The map of a campaign or event, on which the player goes from siege to siege. It shows the map as the player last
/// saw it, and then plays what has been won since. Meanwhile it takes no touches.
///
///     campaignInfo: Info               # holds the next two
///     campaignTitle: Info/Title
///     difficultyText: Info/Difficulty
///     difficultyImage: Info/Icon
///     difficultyStyles: styles/difficulties.yaml
///     mapContainer: Map                # a scroll view
///     inputBlocker: Blocker
///     siegePanel: Siege                # about the siege that comes next
class BaseZozizSelectScreen : public SceneComponent,
                              public IDataInteractor,
                              public IEventSender,
                              public IInputReceiver,
                              public SelectObjectEvent<int>::IHandler {
 public:
  static constexpr char PLAY_EVENTNAME[] = "Play";
  static constexpr char TO_CAMPAING_SELECTOR[] = "Campaign";
  static constexpr char LOSE_KEY_EVENTNAME[] = "LoseKey";
  static constexpr char CONTINUE_TO_ZOZIZ_INPUT[] = "ContinueToZoziz";
  static constexpr DataKey<bool> FOLLOW_CAMPAIGN_PROGRESS{"followCampaingProgress"};

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void OnSelected(SelectObjectEvent<int>& eventData) override;

 protected:
  /// A difficulty and how far the player is in it.
  struct Place {
    /// `before` is the next siege when the player last saw the map. It doesn't count if the difficulty has begun again.
    Place(const Campaign& campaign, int32_t difficulty, int32_t before, int32_t now)
        : Shown(campaign), Difficulty(difficulty), Before(before < 0 || before > now ? now : before), Now(now) {}

    Campaign Shown;
    int32_t Difficulty;
    int32_t Before;
    int32_t Now;
  };

  void OnStart() override;

  virtual CampaignType GetCampaignType() const = 0;
  /// Empty if the player is nowhere, as after the end of an event.
  virtual std::optional<Place> FetchPlace() const = 0;
  virtual bool IsZozizCompleted(const Place& place, int32_t siege) const = 0;
  virtual void MarkProgressShown() = 0;
  /// What differs between campaigns and events.
  virtual void ShowCampaign(const Place& /*place*/, const CampaignAsset& /*asset*/) {}

  bool IsMapPopulated() const { return isMapPopulated_; }

 private:
  Routine Populate();
  bool ZozizHasGoodReward(int32_t siege) const;
  const core::RewardData& GetRewards(int32_t siege) const;
  ZozizMapData MakeMapData(int32_t current) const;
  void ShowSiege(int32_t siege);
  void StartSelected();

  Ref<SceneObject> campaignInfo_, mapContainer_, inputBlocker_;
  Ref<DynamicLocalize> campaignTitle_, difficultyText_;
  Ref<Image> difficultyImage_;
  Ref<CampaignDifficultyStyleLibrary> difficultyStyles_;
  Ref<SiegePanel> siegePanel_;

  std::optional<Place> place_;
  Ref<CampaignMap> campaignMap_;
  int32_t selectedZozizIndex_ = 0;
  bool isMapPopulated_ = false;
};

/// The map of a story campaign. menus/campaign/map_screen.yaml shows its fields.
class ZozizSelectScreen final : public BaseZozizSelectScreen {
 public:
  /// Where the player is in the story.
  static std::optional<Place> FindPlace();

  void Describe(Fields& fields) override;

 private:
  CampaignType GetCampaignType() const override { return CampaignType::PVECampaign; }
  std::optional<Place> FetchPlace() const override { return FindPlace(); }
  bool IsZozizCompleted(const Place& place, int32_t siege) const override;
  void MarkProgressShown() override;
  void ShowCampaign(const Place& place, const CampaignAsset& asset) override;

  Ref<DynamicLocalize> campaignNumber_;
};

/// In the menu that leads to the map of the story: prepares the land there while the player looks around.
///
///     StoryMapPreloader: {delay: 4}     # in seconds
class StoryMapPreloader final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override { Start(Prepare()); }
  Routine Prepare();

  float delay_ = 0;
};

}  // namespace game

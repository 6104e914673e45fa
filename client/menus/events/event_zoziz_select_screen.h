#pragma once

#include "client/menus/campaign/base_zoziz_select_screen.h"

namespace game {

class CountdownTimer;

/// The map of an event. The player has to leave it when the event ends. menus/events/map_screen.yaml shows its fields.
class EventZozizSelectScreen final : public BaseZozizSelectScreen {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void LeaveIfOver();

  CampaignType GetCampaignType() const override { return CampaignType::PVEEventCampaign; }
  std::optional<Place> FetchPlace() const override;
  bool IsZozizCompleted(const Place& place, int32_t siege) const override;
  void MarkProgressShown() override;
  void ShowCampaign(const Place& place, const CampaignAsset& asset) override;

  Ref<CountdownTimer> eventTimer_;
  Ref<Image> eventIcon_;
};

}  // namespace game

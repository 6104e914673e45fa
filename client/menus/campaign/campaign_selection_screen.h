#pragma once

#include "client/menus/campaign/base_campaign_selection_screen.h"
#include "client/menus/campaign/campaign_display.h"
#include "schemas/protocol/campaign_progress.pb.h"

namespace game {

/// The choice of a story campaign. The first one isn't listed: new players are in it without choosing it.
/// menus/campaign/campaigns.yaml shows its fields.
class CampaignSelectionScreen final : public BaseCampaignSelectionScreen {
 public:
  void Describe(Fields& fields) override;

 private:
  using Progress = dtos::inventory::CampaignProgress;

  void OnCreated() override;
  void ShowLateWin(const Shared<Progress>& now);
  Routine Populate() override;
  std::optional<Campaign> FindCampaign(int32_t id) const override;
  void MakeOnGoing(const DifficultySelectionData& difficulty) override;
  void Reset(const Campaign& campaign, int32_t difficulty, ServerRequest* request) override;
  int32_t GetNextSiege(const DifficultySelectionData& difficulty) const override;
  void OnReset(const DifficultySelectionData& difficulty) override;

  static List<Shared<CampaignData>> ListCampaigns(const Progress& progress);
  static int GetStartingPage(const Progress& progress);

  Ref<CampaignCollectionDisplay> campaignCollectionDisplay_;
};

}  // namespace game

#pragma once

#include "client/toolkit/buttons/button_validator.h"

namespace game {

/// Why the player can't fight in the story now. It has no lock for new players, who begin with its hidden campaign.
std::optional<Refusal> WhyNoStory();

/// The main menu's way into the story. It shows the number of the on-going campaign as {NUM}, except for the first.
///
///     StoryCampaignsButton: {eventName: Story, campaignProgressText: Chapter}
class StoryCampaignsButton final : public GatedButton<WhyNoStory> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  Ref<DynamicLocalize> campaignProgressText_;
};

}  // namespace game

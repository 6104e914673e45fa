#pragma once

#include "client/toolkit/buttons/button_validator.h"

namespace game {

class DynamicLocalize;

/// The main menu's way into the story. It shows the number of the on-going campaign as {NUM}, except for the first.
///
///     StoryCampaignsButton: {campaignProgressText: Chapter}
class StoryCampaignsButton final : public ButtonValidator {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  std::string DefaultOutput() const override { return "Story"; }
  std::optional<Error> GetValidationError() override;

  Ref<DynamicLocalize> campaignProgressText_;
};

}  // namespace game

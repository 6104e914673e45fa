// Founding an alliance, and changing its settings. A refusal is told with "Failed", which carries the texts of a popup.
#pragma once

#include <string>
#include <vector>

#include "client/connection/server_request.h"
#include "client/menus/alliance/alliance_screen.h"
#include "client/menus/alliance/setting_widgets.h"
#include "client/menus/widgets/price_display.h"
#include "master_data/localized_string.h"

namespace game {

/// What both have in common.
///
///     allianceDescriptionWidget: Description
///     allianceLocationWidget: Location
///     allianceBadgeWidget: Badge
///     allianceTypeWidget: Type
///     allianceRequiredScoreWidget: RequiredScore
class BaseAllianceForm : public BaseAllianceScreen {
 public:
  void Describe(Fields& fields) override;

 protected:
  void Fill(const AllianceInfo& info);
  /// Tells the player if the description is too long.
  bool CheckDescription() const;
  void Fail(const std::string& title, const std::string& message,
            const std::vector<LocalizedString::Variable>& variables = {}) const;

  ServerRequest request_;
  Ref<AllianceDescriptionWidget> allianceDescriptionWidget_;
  Ref<AllianceLocationWidget> allianceLocationWidget_;
  Ref<AllianceBadgeWidget> allianceBadgeWidget_;
  Ref<AllianceTypeWidget> allianceTypeWidget_;
  Ref<AllianceRequiredScoreWidget> allianceRequiredScoreWidget_;
};

/// Who has too little gold is sent to the store with "InsufficientSC", and the input "ContinueCreate" brings them back.
/// It sends "Created" at the end.
///
///     AllianceCreateTabScreen: {allianceNameWidget: Name, price: Create, created: [Fanfare.Play]}
class AllianceCreateTabScreen final : public BaseAllianceForm {
 public:
  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

  void Create();

 private:
  void OnStart() override;

  Ref<AllianceNameWidget> allianceNameWidget_;
  Ref<PriceDisplay> price_;
  WiredEvent<> created_;
};

/// Only the leader can open it. It sends "Saved" at the end.
///
///     AllianceSettingsPopup: {}
class AllianceSettingsPopup final : public BaseAllianceForm {
 public:
  void Describe(Fields& fields) override;

  void Save();

 private:
  void OnStart() override;
};

}  // namespace game

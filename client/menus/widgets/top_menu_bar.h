#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class Button;
class CountingNumber;
class Label;
class ProfabHolder;

/// The player's currencies and progress, at the top of a menu. What has changed since the last menu is counted up once
/// the menu is there. Every field is optional.
///
///     TopMenuBar:
///       softCurrencyAmountLabel: Gold       # a CountingNumber
///       hardCurrencyAmountLabel: Gems       # the same
///       pvpProgressLabel: Rating            # the same
///       campaignProgressLabel: Chapter      # a Label, for the highest campaign that is unlocked
///       playerProfileButton: Player         # sends "ShowPlayer"
///       backButtonPH: Back                  # the flow's "ShowBackButton" and "ShowHomeButton" can disable these two
///       homeButtonPH: Home
class TopMenuBar final : public SceneComponent, public IDataInteractor, public IInputReceiver, public IEventSender {
 public:
  static constexpr DataKey<std::string> PLAYER_ID{"PlayerId"};
  static constexpr DataKey<bool> SHOW_BACK_BUTTON{"ShowBackButton"};
  static constexpr DataKey<bool> SHOW_HOME_BUTTON{"ShowHomeButton"};

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  void OnStart() override;
  Routine ShowAmounts();
  void ShowCurrencies();
  void ShowCampaignProgress();
  void ShowPvPProgress();
  void OnPlayerProfileClicked();

  Ref<ProfabHolder> backButtonPH_;
  Ref<ProfabHolder> homeButtonPH_;
  Ref<Label> campaignProgressLabel_;
  Ref<CountingNumber> pvpProgressLabel_;
  Ref<CountingNumber> softCurrencyAmountLabel_;
  Ref<CountingNumber> hardCurrencyAmountLabel_;
  Ref<Button> playerProfileButton_;
};

}  // namespace game

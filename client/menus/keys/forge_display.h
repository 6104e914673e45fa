// One forge of the key maker. Exactly one of its states is visible:
//
//     ForgeDisplay: {keyStyles: styles/keys.yaml, timeLocalizations: styles/time.yaml, title: Origin, titleLabel: Text}
//     /Empty: {ForgeEmptyState: {}}          # there is no key in it
//     /Waiting: {ForgeCraftState: {...}}     # the key can be charged
//     /Charging: {ForgeCraftingState: {...}}
//     /Ready: {ForgeUseState: {}}            # the key can be opened
//
// The displays of a key in it, such as a KeyIconDisplay in each state, get the forge's key.
//
// A key becomes ready by the client's clock. All other changes come with a new record from the server.
#pragma once

#include "client/player/keys/player_keys.h"
#include "client/toolkit/displays/collection_display.h"
#include "client/toolkit/displays/multi_state_display.h"

namespace game {

class DynamicLocalize;
class Image;
class KeyStyleLibrary;
class PriceDisplay;
class TimeLocalizations;

using Forge = PlayerKeys::Forge;

class ForgeDisplay;

class ForgeState : public StateDisplay<Shared<Forge>> {
 public:
  /// When the player taps the forge.
  virtual void Clicked() {}

 protected:
  /// Draws the forge. It has a key that the game data knows.
  virtual void Show() {}
  const core::GachaKey& GachaKey() const;
  void ShowTime(DynamicLocalize& label, int32_t seconds) const;
  void ShowCraftingDialog();

  Ref<ForgeDisplay> display_;

 private:
  void OnCreated() override;
  void OnEnabled() override { Refresh(); }
  void OnDataChanged() override { Refresh(); }
  void Refresh();
};

class ForgeDisplay final : public MultiStateObjectDisplay<Shared<Forge>, ForgeState> {
 public:
  void Describe(Fields& fields) override;

  /// What is in the forge, or null.
  const Shared<core::GachaKey>& GachaKey() const { return gachaKey_; }

  void Click();

 private:
  friend class ForgeState;

  void OnDataChanged() override;

  Ref<KeyStyleLibrary> keyStyles_;
  Ref<TimeLocalizations> timeLocalizations_;
  Ref<SceneObject> title_;  // with the label that says where the key comes from
  Ref<DynamicLocalize> titleLabel_;
  Shared<core::GachaKey> gachaKey_;
};

class ForgeEmptyState final : public ForgeState {
 public:
  bool IsValid() const override;
};

/// The padlock shows while another key of the same kind is charging.
///
///     ForgeCraftState: {timeRemainingLabel: Time, craftNowLabel: Charge, lockIcon: Lock}
class ForgeCraftState final : public ForgeState {
 public:
  void Describe(Fields& fields) override;
  bool IsValid() const override;
  void Clicked() override { ShowCraftingDialog(); }

 private:
  void Show() override;
  void OnFrame() override;

  Ref<DynamicLocalize> timeRemainingLabel_;
  Ref<SceneObject> craftNowLabel_;
  Ref<SceneObject> lockIcon_;
};

///     ForgeCraftingState: {progressBar: Fill, timeRemainingLabel: Time, costLabel: Rush}
class ForgeCraftingState final : public ForgeState {
 public:
  void Describe(Fields& fields) override;
  bool IsValid() const override;
  void Clicked() override { ShowCraftingDialog(); }

 private:
  void Show() override;
  void OnFrame() override;

  Ref<Image> progressBar_;
  Ref<DynamicLocalize> timeRemainingLabel_;
  Ref<PriceDisplay> costLabel_;
  int32_t totalTime_ = 0;
  int32_t shownSeconds_ = -1;
};

class ForgeUseState final : public ForgeState {
 public:
  bool IsValid() const override;
  void Clicked() override;
};

///     ForgeCollectionDisplay: {elementTemplate: forge.yaml}
class ForgeCollectionDisplay final : public BaseObjectCollectionDisplay<Shared<Forge>> {};

}  // namespace game

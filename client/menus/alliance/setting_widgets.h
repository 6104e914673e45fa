// What the player sets the properties of an alliance with, and what they search by. The limits and the choices are in
// the game's configuration. Each has a template in menus/alliance/widgets/, which shows its fields.
#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/alliance/alliance_widget.h"
#include "client/menus/alliance/badge_displays.h"
#include "schemas/alliance_config.pb.h"

namespace game {

class Button;
class DynamicLocalize;
class LimitedInputField;
class OptionBox;
class Sprite;

// ---- To type into

class BaseTextWidget : public BaseAllianceWidget<std::string> {
 protected:
  void OnCreated() override;
  void UpdateWidgetValue() final;
  /// Limits the field's length.
  virtual void InitializeField(const core::AllianceConfig& config) = 0;
  /// What becomes of a text when the player has typed something, or has finished.
  virtual std::string Correct(const std::string& text, bool /*isFinished*/) const { return text; }

  Ref<LimitedInputField> field_;

 private:
  void Take(const std::string& text);
};

class AllianceNameWidget final : public BaseTextWidget {
 public:
  void Describe(Fields& fields) override;

 private:
  void InitializeField(const core::AllianceConfig& config) override;
  std::string Correct(const std::string& text, bool isFinished) const override;
};

class AllianceNameSearchWidget final : public BaseTextWidget {
 public:
  void Describe(Fields& fields) override;

  void Search() { SearchClicked.Raise(); }
  /// While a search runs, no other can be started.
  void SetLoading(bool loading);

  WiredEvent<> SearchClicked;

 private:
  static constexpr int MAX_LENGTH = 30;

  void InitializeField(const core::AllianceConfig& config) override;

  Ref<Button> searchButton_;
};

class AllianceDescriptionWidget final : public BaseTextWidget {
 public:
  void Describe(Fields& fields) override;

 private:
  void InitializeField(const core::AllianceConfig& config) override;
};

// ---- To step through

/// Its options are numbers, such as "20+". A value between two of them becomes the smaller one.
class BaseStepWidget : public BaseAllianceWidget<int> {
 public:
  void Describe(Fields& fields) override;

 protected:
  void OnCreated() override;
  void UpdateWidgetValue() final;
  /// In ascending order.
  virtual std::vector<int> GetSteps(const core::AllianceConfig& config) const = 0;

 private:
  void ShowSteps();

  Ref<OptionBox> optionBox_;
  Ref<Sprite> icon_;
  std::vector<int> steps_;
};

class AllianceMemberCountWidget final : public BaseStepWidget {
  std::vector<int> GetSteps(const core::AllianceConfig& config) const override;
};

class AllianceRequiredScoreWidget final : public BaseStepWidget {
  std::vector<int> GetSteps(const core::AllianceConfig& config) const override;
};

/// True for an open alliance, which is the first of two options.
class AllianceTypeWidget final : public BaseAllianceWidget<bool> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void UpdateWidgetValue() override;

  Ref<OptionBox> optionBox_;
};

// ---- To choose in a popup

/// It sends the event `question` to open the popup, and the choice comes back as the input `answer`. Another widget of
/// the screen may hear the same input, so each remembers whether it has asked.
class BaseChoiceWidget : public BaseAllianceWidget<std::string>, public IEventSender, public IInputReceiver {
 public:
  BaseChoiceWidget(const char* question, const char* answer) : question_(question), answer_(answer) {}

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

  virtual void OpenPopup() = 0;

  /// The place of the value among the choices, or -1.
  int GetIndex() const;
  void SetIndex(int index) { SetValue(choices_.at(static_cast<size_t>(index))); }
  /// For a control with which the player chooses a place.
  void OnValueChangedConvert(int index) { OnValueChanged(choices_.at(static_cast<size_t>(index))); }

  /// Once the player has chosen something.
  WiredEvent<> Chosen;

 protected:
  void OnDisabled() override { isChoosing_ = false; }
  void Ask(const std::string& title, const DataChannelEntry& options);

  std::vector<std::string> choices_;

 private:
  const char* question_;
  const char* answer_;
  bool isChoosing_ = false;
};

class AllianceLocationWidget final : public BaseChoiceWidget {
 public:
  /// What a search for all locations has.
  static constexpr char ANY[] = "any";

  AllianceLocationWidget() : BaseChoiceWidget("LocationSelection", "LocationSelected") {}

  void Describe(Fields& fields) override;
  void OpenPopup() override;

 private:
  void OnCreated() override;
  void UpdateWidgetValue() override;

  bool filterWidget_ = false;  // it can be any location
  Ref<DynamicLocalize> label_;
};

class AllianceBadgeWidget final : public BaseChoiceWidget {
 public:
  AllianceBadgeWidget() : BaseChoiceWidget("BadgeSelection", "BadgeSelected") {}

  void Describe(Fields& fields) override;
  void OpenPopup() override;

 private:
  void OnCreated() override;
  void UpdateWidgetValue() override;

  Ref<AllianceBadgeListEntryDisplay> badgeDisplay_;
};

}  // namespace game

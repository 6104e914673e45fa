#include "client/menus/alliance/setting_widgets.h"

#include <algorithm>

#include "client/toolkit/buttons/limited_input_fields.h"
#include "client/toolkit/lists/option_box.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/popups/text_selection_popup.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/app/app.h"
#include "engine/localization/number_format.h"
#include "protocol/player_names.h"

namespace game {
namespace {

/// Both kinds of selection popup have the same key for it.
constexpr DataKey<int> SELECTION_INDEX = TextSelectionPopup::SELECTION_INDEX_PARAMETER;

const core::AllianceConfig& Config() { return *Services::Get<AllianceService>().Config(); }

}  // namespace

// ---- To type into

void BaseTextWidget::OnCreated() {
  InitializeField(Config());
  field_->ValueChanged.Subscribe(this, [this](const std::string& text) { Take(Correct(text, false)); });
  field_->EditEnded.Subscribe(this, [this](const std::string& text) { Take(Correct(text, true)); });
}

void BaseTextWidget::UpdateWidgetValue() { field_->SetText(value_); }

void BaseTextWidget::Take(const std::string& text) {
  field_->SetText(text);
  OnValueChanged(field_->Text());
}

void AllianceNameWidget::Describe(Fields& fields) {
  BaseTextWidget::Describe(fields);
  fields.Add("nameField", field_);
}

void AllianceNameWidget::InitializeField(const core::AllianceConfig& config) {
  field_->InitNameInput(config.nameminlength(), config.namemaxlength(), "");
}

// The server refuses names with white space at their ends, which phones add by themselves.
std::string AllianceNameWidget::Correct(const std::string& text, bool isFinished) const {
  return TrimText(text, true, isFinished, false);
}

void AllianceNameSearchWidget::Describe(Fields& fields) {
  BaseTextWidget::Describe(fields);
  fields.Add("nameField", field_);
  fields.Add("searchButton", searchButton_);
  fields.Add("onSearchClicked", SearchClicked);
  fields.Add("Search", &AllianceNameSearchWidget::Search);
}

void AllianceNameSearchWidget::InitializeField(const core::AllianceConfig&) {
  field_->InitNameInput(0, MAX_LENGTH, "");
}

void AllianceNameSearchWidget::SetLoading(bool loading) { searchButton_->SetInteractable(!loading); }

void AllianceDescriptionWidget::Describe(Fields& fields) {
  BaseTextWidget::Describe(fields);
  fields.Add("descriptionField", field_);
}

void AllianceDescriptionWidget::InitializeField(const core::AllianceConfig& config) {
  field_->InitNameInput(0, config.descriptionmaxlength(), "");
}

// ---- To step through

void BaseStepWidget::Describe(Fields& fields) {
  BaseAllianceWidget::Describe(fields);
  fields.Add("optionBox", optionBox_);
  fields.Add("icon", icon_);
}

void BaseStepWidget::OnCreated() {
  steps_ = GetSteps(Config());
  Follow<&BaseStepWidget::ShowSteps>(App::Current().TranslationsChanged);
  optionBox_->ValueChanged.Subscribe(this,
                                     [this](int option) { OnValueChanged(steps_.at(static_cast<size_t>(option))); });
}

void BaseStepWidget::ShowSteps() {
  std::vector<OptionBox::OptionData> options;
  for (const int step : steps_) options.push_back({FormatNumber(step) + "+", icon_});
  optionBox_->SetOptions(std::move(options));
}

void BaseStepWidget::UpdateWidgetValue() {
  const auto above = std::ranges::upper_bound(steps_, value_);
  optionBox_->SetValue(std::max(0, static_cast<int>(above - steps_.begin()) - 1));
}

std::vector<int> AllianceMemberCountWidget::GetSteps(const core::AllianceConfig& config) const {
  std::vector<int> steps;
  for (int step = 0; step < config.maxmembers(); step += config.membercountwidgetincrement()) steps.push_back(step);
  return steps;
}

std::vector<int> AllianceRequiredScoreWidget::GetSteps(const core::AllianceConfig& config) const {
  return {config.requiredscorewidgetsteps().begin(), config.requiredscorewidgetsteps().end()};
}

void AllianceTypeWidget::Describe(Fields& fields) {
  BaseAllianceWidget::Describe(fields);
  fields.Add("optionBox", optionBox_);
}

void AllianceTypeWidget::OnCreated() {
  optionBox_->ValueChanged.Subscribe(this, [this](int option) { OnValueChanged(option == 0); });
}

void AllianceTypeWidget::UpdateWidgetValue() { optionBox_->SetValue(value_ ? 0 : 1); }

// ---- To choose in a popup

void BaseChoiceWidget::Describe(Fields& fields) {
  BaseAllianceWidget::Describe(fields);
  fields.Add("onChosen", Chosen);
  fields.Add("OpenPopup", &BaseChoiceWidget::OpenPopup);
  fields.Add("SetIndex", &BaseChoiceWidget::SetIndex);
  fields.Add("OnValueChangedConvert", &BaseChoiceWidget::OnValueChangedConvert);
}

int BaseChoiceWidget::GetIndex() const {
  const auto found = std::ranges::find(choices_, value_);
  return found != choices_.end() ? static_cast<int>(found - choices_.begin()) : -1;
}

void BaseChoiceWidget::Ask(const std::string& title, const DataChannelEntry& options) {
  isChoosing_ = true;
  SendEvent(question_, {{Popup::TITLE_DATA_KEY, title}, options, {SELECTION_INDEX, GetIndex()}});
}

void BaseChoiceWidget::ReceiveInput(const std::string& inputEvent, const EventData& eventData) {
  if (inputEvent != answer_ || !std::exchange(isChoosing_, false)) return;
  const auto index = static_cast<size_t>(eventData->Get(SELECTION_INDEX, -1));
  if (index >= choices_.size()) return;
  SetValue(choices_[index]);
  Chosen.Raise();
}

void AllianceLocationWidget::Describe(Fields& fields) {
  BaseChoiceWidget::Describe(fields);
  fields.Add("filterWidget", filterWidget_);
  fields.Add("label", label_);
}

void AllianceLocationWidget::OnCreated() {
  if (filterWidget_) choices_.push_back(ANY);
  choices_.insert(choices_.end(), Config().locations().begin(), Config().locations().end());
}

void AllianceLocationWidget::UpdateWidgetValue() {
  label_->SetTerm(AllianceService::GetLocationLocalizationTerm(value_));
}

void AllianceLocationWidget::OpenPopup() {
  std::vector<LocalizedString> names;
  for (const std::string& location : choices_) {
    names.push_back({AllianceService::GetLocationLocalizationTerm(location), {}});
  }
  Ask("Alliance/alliance_column_location", {TextSelectionPopup::OPTIONS_PARAMETER, MakeList(std::move(names))});
}

void AllianceBadgeWidget::Describe(Fields& fields) {
  BaseChoiceWidget::Describe(fields);
  fields.Add("badgeDisplay", badgeDisplay_);
}

void AllianceBadgeWidget::OnCreated() {
  for (const core::AllianceBadge& badge : Config().badges()) choices_.push_back(badge.id());
}

void AllianceBadgeWidget::UpdateWidgetValue() {
  badgeDisplay_->SetData(Services::Get<AllianceService>().GetBadgeById(value_));
}

void AllianceBadgeWidget::OpenPopup() {
  std::vector<Shared<core::AllianceBadge>> badges;
  for (const std::string& id : choices_) badges.push_back(Services::Get<AllianceService>().GetBadgeById(id));
  Ask("Alliance/alliance_column_badge", {AllianceBadgeSelectionPopup::OPTIONS_PARAMETER, MakeList(std::move(badges))});
}

}  // namespace game

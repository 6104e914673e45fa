#include "client/menus/alliance/alliance_forms.h"

#include "client/menus/alliance/spin_until_answered.h"
#include "client/menus/store/buy_popups.h"
#include "client/toolkit/popups/popup.h"
#include "engine/app/app.h"
#include "engine/text/unicode.h"

namespace game {
namespace {

constexpr char CREATE_ERROR_TITLE[] = "Alliance/alliance_createerror_title";

}  // namespace

void BaseAllianceForm::Describe(Fields& fields) {
  fields.Add("allianceDescriptionWidget", allianceDescriptionWidget_);
  fields.Add("allianceLocationWidget", allianceLocationWidget_);
  fields.Add("allianceBadgeWidget", allianceBadgeWidget_);
  fields.Add("allianceTypeWidget", allianceTypeWidget_);
  fields.Add("allianceRequiredScoreWidget", allianceRequiredScoreWidget_);
}

void BaseAllianceForm::Fill(const AllianceInfo& info) {
  allianceDescriptionWidget_->SetValue(info.description());
  allianceLocationWidget_->SetValue(info.location());
  allianceBadgeWidget_->SetValue(info.badge());
  allianceTypeWidget_->SetValue(info.open());
  allianceRequiredScoreWidget_->SetValue(info.minelo());
}

bool BaseAllianceForm::CheckDescription() const {
  const int maximum = Alliances().Config()->descriptionmaxlength();
  if (CountUtf16Units(allianceDescriptionWidget_->GetValue()) <= static_cast<size_t>(maximum)) return true;
  Fail(CREATE_ERROR_TITLE, "Alliance/alliance_createerror_desclength", {{"ARG0", maximum}});
  return false;
}

void BaseAllianceForm::Fail(const std::string& title, const std::string& message,
                            const std::vector<LocalizedString::Variable>& variables) const {
  SendEvent("Failed", {{Popup::TITLE_DATA_KEY, title},
                       {Popup::MESSAGE_DATA_KEY, message},
                       {Popup::MESSAGE_VARIABLES_DATA_KEY, variables}});
}

// ---- Founding

void AllianceCreateTabScreen::Describe(Fields& fields) {
  BaseAllianceForm::Describe(fields);
  fields.Add("allianceNameWidget", allianceNameWidget_);
  fields.Add("price", price_);
  fields.Add("created", created_);
  fields.Add("Create", &AllianceCreateTabScreen::Create);
}

void AllianceCreateTabScreen::OnStart() {
  const core::AllianceConfig& config = *Alliances().Config();
  AllianceInfo start;
  if (!config.locations().empty()) start.set_location(config.locations(0));
  if (!config.badges().empty()) {
    const size_t badge = Random().Index(static_cast<size_t>(config.badges_size()));
    start.set_badge(config.badges(static_cast<int>(badge)).id());
  }
  start.set_open(true);
  Fill(start);
  price_->SetData({.Gold = config.alliancecreationprice()});
}

void AllianceCreateTabScreen::ReceiveInput(const std::string& inputEvent, const EventData& eventData) {
  if (inputEvent == "ContinueCreate" &&
      eventData->Get(PURCHASE_RESULT_PARAMETER, PurchaseResult::Failed) == PurchaseResult::Success) {
    Create();
  }
}

void AllianceCreateTabScreen::Create() {
  const core::AllianceConfig& config = *Alliances().Config();
  const std::string name = allianceNameWidget_->GetValue();
  Log::Info("Create alliance '{}'", name);
  if (!Alliances().HasEnoughSoftCurrencyToCreate()) {
    const int32_t owned = Services::Get<PlayerDataService>().Data().GetWealth().Gold;
    return SendEvent("InsufficientSC",
                     {{InsufficientSoftCurrencyPopup::PRODUCT_PARAMETER, config.alliancecreationprice() - owned}});
  }
  const int length = static_cast<int>(CountUtf16Units(name));
  if (length < config.nameminlength() || length > config.namemaxlength()) {
    return Fail(CREATE_ERROR_TITLE, "Alliance/alliance_createerror_namelength",
                {{"ARG0", config.nameminlength()}, {"ARG1", config.namemaxlength()}});
  }
  if (!CheckDescription()) return;
  Alliances().CreateAlliance(name, allianceDescriptionWidget_->GetValue(), allianceLocationWidget_->GetValue(),
                             allianceRequiredScoreWidget_->GetValue(), allianceTypeWidget_->GetValue(),
                             allianceBadgeWidget_->GetValue(), &request_);
  SpinUntilAnswered(&request_, eventChannel_, [this](bool success) {
    Log::Info("Alliance with id '{}' created: {}", Alliances().PlayerAllianceID(), success ? "True" : "False");
    if (!success) return Fail(CREATE_ERROR_TITLE, "Alliance/alliance_createerror_unknown");
    created_.Raise();
    SendEvent("Created");
  });
}

// ---- Changing

void AllianceSettingsPopup::Describe(Fields& fields) {
  BaseAllianceForm::Describe(fields);
  fields.Add("Save", &AllianceSettingsPopup::Save);
}

void AllianceSettingsPopup::OnStart() {
  if (const Shared<AllianceInfo> own = Alliances().GetPlayerAllianceInfo()) Fill(*own);
}

void AllianceSettingsPopup::Save() {
  if (!CheckDescription()) return;
  Alliances().ChangeSettings(allianceDescriptionWidget_->GetValue(), allianceLocationWidget_->GetValue(),
                             allianceRequiredScoreWidget_->GetValue(), allianceTypeWidget_->GetValue(),
                             allianceBadgeWidget_->GetValue(), &request_);
  SpinUntilAnswered(&request_, eventChannel_, [this](bool success) {
    Log::Info("Alliance settings with id '{}' saved: {}", Alliances().PlayerAllianceID(), success ? "True" : "False");
    if (success) return SendEvent("Saved");
    Fail("Alliance/alliance_create_invalidname_title", "Alliance/alliance_create_invalidname_description");
  });
}

}  // namespace game

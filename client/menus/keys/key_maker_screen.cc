/*
 * Shows the player's forges, split into PvE and PvP, beside the two bonus keys, and turns what the
 * player picks into events for the flow. ReceiveInput notes which forge is new and stores the
 * input that opened the screen in the data channel. OnStart ties the lists to the updates of
 * PlayerDataService and picks the button to go on with from the stored input. Opening or claiming
 * a key goes through the service, while the dialogs get what they show as event parameters.
 */
#include "client/menus/keys/key_maker_screen.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/log.h"
#include "client/menus/keys/key_crafting_screen.h"
#include "client/menus/keys/key_type_displays.h"
#include "client/menus/results/results_victory_screen.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/text/dynamic_localize.h"

namespace game {

void KeyMakerScreen::KeyTypeInfo::Describe(Fields& fields) {
  fields.Add("titleTerm", TitleTerm);
  fields.Add("subtitleTerm", SubtitleTerm);
  fields.Add("descriptionTerm", DescriptionTerm);
  fields.Add("keyTypes", KeyTypes);
}

void KeyMakerScreen::Describe(Fields& fields) {
  fields.Add("pveForgesDisplay", pveForgesDisplay_);
  fields.Add("pvpForgesDisplay", pvpForgesDisplay_);
  fields.Add("storyBonusKey", storyBonusKey_);
  fields.Add("versusBonusKey", versusBonusKey_);
  fields.Add("nextZozizButton", nextZozizButton_);
  fields.Add("nextZozizLabel", nextZozizLabel_);
  fields.Add("nextBattleButton", nextBattleButton_);
  fields.Add("campaignKeysInfo", campaignKeysInfo_);
  fields.Add("pvpKeysInfo", pvpKeysInfo_);
  fields.Add("ShowCampaignKeysInfo", &KeyMakerScreen::ShowCampaignKeysInfo);
  fields.Add("ShowPvpKeysInfo", &KeyMakerScreen::ShowPvpKeysInfo);
}

void KeyMakerScreen::ReceiveInput(const std::string& inputEvent, const EventData& eventData) {
  // Back and Resume don't say what the player was doing. Storing them would overwrite the earlier
  // input, and ShowContinueButton would then hide both buttons.
  if (inputEvent == BACK_INPUT || inputEvent == RESUME_INPUT) return;
  highlightedForge_ = eventData->Get(ResultsVictoryScreen::HIGHLIGHT_FORGE);
  dataChannel_->Set(LAST_USED_INPUT_KEY, inputEvent);
}

void KeyMakerScreen::OnStart() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  Follow<&KeyMakerScreen::ShowForges>(player.ForgesUpdated);
  Follow<&KeyMakerScreen::ShowBonusKeys>(player.BonusKeysUpdated);
  ShowContinueButton();
}

void KeyMakerScreen::ShowForges() {
  // The id is taken out of the field, so one refresh highlights the forge and later ones don't do
  // it again.
  const std::string news = std::exchange(highlightedForge_, "");
  const LocalPlayerData::ForgeList& all = Services::Get<PlayerDataService>().Data().Forges();
  // Each display gets its own list, filtered by type and in the order of the player data. A forge
  // of neither type appears in neither display.
  for (const auto& [display, type] :
       {std::pair(pveForgesDisplay_, dtos::inventory::PvE), std::pair(pvpForgesDisplay_, dtos::inventory::PvP)}) {
    LocalPlayerData::ForgeList forges;
    std::ranges::copy_if(all, std::back_inserter(forges),
                         [type](const auto& forge) { return forge->Message.type() == type; });
    display->SetData(MakeList(std::move(forges)));
    // The search comes after SetData because the displays must hold the new forges by then. The
    // root of the one that matches must carry an IHighlightable.
    for (const auto& forge : display->ElementDisplays()) {
      if (forge->Data()->Message.id() == news) forge->Root().GetComponent<IHighlightable>()->SetHighlighted(true);
    }
  }
}

void KeyMakerScreen::ShowBonusKeys() {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  storyBonusKey_->SetData(player.GetBonusKey(dtos::inventory::Progress_PvE));
  versusBonusKey_->SetData(player.GetBonusKey(dtos::inventory::Progress_PvP));
}

void KeyMakerScreen::ShowContinueButton() const {
  const std::string input = dataChannel_->Get(LAST_USED_INPUT_KEY);
  // With the Campaign input and no campaign under way, the label offers the next campaign; an
  // event keeps the ordinary term. PvP shows only the battle button, and an input that is none of
  // the three shows neither button.
  const bool isCampaignOver = input == CAMPAIGN_INPUT && !Services::Get<PlayerDataService>().Data().OnGoingCampaign();
  nextZozizLabel_->SetTerm(isCampaignOver ? "keymaker_next_campaign_button" : "keymaker_next_zoziz_button");
  nextZozizButton_->SetActive(input == CAMPAIGN_INPUT || input == EVENT_INPUT);
  nextBattleButton_->SetActive(input == PVP_INPUT);
}

void KeyMakerScreen::ShowCraftingDialog(const Shared<Forge>& forge, const Shared<core::GachaKey>& key) {
  SendEvent(CRAFT_KEY_OUTPUT, {{KeyCraftingScreen::FORGE_PARAMETER, forge}, {KeyCraftingScreen::KEY_PARAMETER, key}});
}

void KeyMakerScreen::UseKey(const std::string& forgeId) {
  // The service is called before the event goes out, so the forge has been asked to open by the
  // time the flow reacts.
  Services::Get<PlayerDataService>().Open(forgeId);
  SendEvent(GACHA_OUTPUT);
}

void KeyMakerScreen::UseBonusKey(dtos::inventory::ProgressType keyType) {
  Services::Get<PlayerDataService>().ClaimBonusKey(keyType);
  SendEvent(GACHA_OUTPUT);
}

void KeyMakerScreen::ShowBonusKeyInfo(const std::string& keyId) {
  // An unknown id is logged and no event is sent. The event carries only the key and no forge,
  // unlike that of ShowCraftingDialog.
  const Shared<core::GachaKey> key = PlayerKeys::GetKey(keyId);
  if (!key) return Log::Error("[KEYMAKER] Unable to show key '{}'.", keyId);
  SendEvent(CRAFT_KEY_OUTPUT, {{KeyCraftingScreen::KEY_PARAMETER, key}});
}

void KeyMakerScreen::ShowKeyInfo(const KeyTypeInfo& info, bool pvp) {
  // The popup gets the keys of the terms, not translated text. KeyInfoPopup reads the last two
  // entries: the types to list, and whether to show the PvP houses.
  SendEvent(KEY_INFO_OUTPUT, {{Popup::TITLE_DATA_KEY, info.TitleTerm.Key},
                              {Popup::SUBTITLE_DATA_KEY, info.SubtitleTerm.Key},
                              {Popup::MESSAGE_DATA_KEY, info.DescriptionTerm.Key},
                              {KeyInfoPopup::KEY_INFO_DATA_KEY, MakeList(info.KeyTypes)},
                              {KeyInfoPopup::KEY_INFO_PVP_KEY, pvp}});
}

}  // namespace game

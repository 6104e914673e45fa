#include "client/menus/campaign/base_zoziz_select_screen.h"

#include <algorithm>

#include "base/log.h"
#include "client/battle/steps/battle_data_keys.h"
#include "client/content/documents.h"
#include "client/menus/campaign/map_land.h"
#include "client/menus/campaign/siege_panel.h"
#include "client/menus/campaign/story_campaigns_button.h"
#include "client/menus/errors/connection_notices.h"
#include "client/menus/keys/key_styles.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/effects/menu_transition_controller.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/scene/instantiate.h"
#include "protocol/campaign_progress.h"

namespace game {

void BaseZozizSelectScreen::Describe(Fields& fields) {
  fields.Add("campaignInfo", campaignInfo_);
  fields.Add("campaignTitle", campaignTitle_);
  fields.Add("difficultyText", difficultyText_);
  fields.Add("difficultyImage", difficultyImage_);
  fields.Add("difficultyStyles", difficultyStyles_);
  fields.Add("mapContainer", mapContainer_);
  fields.Add("inputBlocker", inputBlocker_);
  fields.Add("siegePanel", siegePanel_);
}

void BaseZozizSelectScreen::OnStart() {
  place_ = FetchPlace();
  if (!place_) return SendEvent(TO_CAMPAING_SELECTOR);
  Start(Populate());
}

Routine BaseZozizSelectScreen::Populate() {
  const Campaign& campaign = place_->Shown;
  const Ref<CampaignAsset> asset = CampaignAsset::Load(campaign);
  campaignTitle_->SetTerm(campaign.Title());
  asset->CampaignStyle.ApplyTo(campaignTitle_->Target());
  difficultyText_->SetTerm(GetDifficultyName(place_->Difficulty));
  if (const auto* style = difficultyStyles_->GetEntry(place_->Difficulty)) difficultyImage_->SetSprite(style->Icon);
  ShowCampaign(*place_, *asset);
  campaignInfo_->SetActive(true);

  const auto map = App::Current().GetAssets().Load<SceneObject>(asset->MapAsset);
  campaignMap_ = Instantiate(*map, mapContainer_.Get())->GetComponent<CampaignMap>();
  campaignMap_->SetData(MakeMapData(place_->Before));
  ShowSiege(place_->Before);
  const Ref<MenuTransitionController> transition = GetComponent<MenuTransitionController>();
  do co_await NextFrame();
  while (transition && transition->IsPreparing());
  if (place_->Now != place_->Before) {
    Routine update = campaignMap_->UpdateData(MakeMapData(place_->Now));
    co_await update;
    ShowSiege(place_->Now);
  }
  if (const auto land = campaignMap_->GetComponentInChildren<MapLand>()) land->Finish();
  MarkProgressShown();
  inputBlocker_->SetActive(false);
  isMapPopulated_ = true;
}

ZozizMapData BaseZozizSelectScreen::MakeMapData(int32_t current) const {
  ZozizMapData data{.Campaign = place_->Shown.Id(),
                    .Sieges = place_->Shown.Difficulties().at(place_->Difficulty).sieges_size(),
                    .Current = current,
                    .Difficulty = place_->Difficulty,
                    .FollowCampaignProgress = dataChannel_->Get(FOLLOW_CAMPAIGN_PROGRESS, true),
                    .Type = GetCampaignType(),
                    .SiegesWithGoodRewards = {}};
  for (int32_t i = 0; i < data.Sieges; ++i) {
    if (ZozizHasGoodReward(i)) data.SiegesWithGoodRewards.insert(i);
  }
  return data;
}

const core::RewardData& BaseZozizSelectScreen::GetRewards(int32_t siege) const {
  const core::CampaignZoziz* step = GetZoziz(place_->Shown, place_->Difficulty, siege);
  return IsZozizCompleted(*place_, siege) ? step->rewards() : step->firsttimerewards();
}

bool BaseZozizSelectScreen::ZozizHasGoodReward(int32_t siege) const {
  return std::ranges::any_of(GetKeyIds(GetRewards(siege)), [](const std::string& id) {
    const Shared<core::GachaKey> key = PlayerKeys::GetKey(id);
    return key && key->type() != core::Alpha && key->type() != core::Training;
  });
}

void BaseZozizSelectScreen::ShowSiege(int32_t siege) {
  const ZozizNodeDisplay* node = campaignMap_->GetNode(siege);
  siegePanel_->Owner().SetActive(node);
  if (node) siegePanel_->Show(*node, GetRewards(siege));
}

void BaseZozizSelectScreen::OnSelected(SelectObjectEvent<int>& eventData) {
  if (const std::optional<Refusal> refusal = WhyNoBattles()) return refusal->SendTo(*eventChannel_);
  if (const std::optional<Refusal> refusal = WhyNoStory()) return refusal->SendTo(*eventChannel_);
  // The server may have confirmed the last win after the map had opened. That siege would bring nothing more.
  const std::optional<Place> place = FetchPlace();
  if (!place || place->Now != place_->Now) {
    inputBlocker_->SetActive(true);
    if (place) campaignMap_->Owner().Destroy();
    return OnStart();
  }
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  selectedZozizIndex_ = eventData.Selection;
  if (player.HasFreeForge(dtos::inventory::PvE) || !ZozizHasGoodReward(selectedZozizIndex_)) return StartSelected();
  SendEvent(LOSE_KEY_EVENTNAME, {{Popup::TITLE_DATA_KEY, "popup_losekey_title"},
                                 {Popup::MESSAGE_DATA_KEY, "popup_losekey_message"},
                                 {Popup::BUTTON_DATA_KEY, "popup_losekey_continue"}});
}

void BaseZozizSelectScreen::ReceiveInput(const std::string& inputEvent, const EventData&) {
  if (inputEvent == CONTINUE_TO_ZOZIZ_INPUT) StartSelected();
}

void BaseZozizSelectScreen::StartSelected() {
  dataChannel_->Set(ZOZIZ_DATA_ID, GetZoziz(place_->Shown, place_->Difficulty, selectedZozizIndex_)->gamedata().uid());
  SendEvent(PLAY_EVENTNAME);
}

// ---- Story campaigns

void ZozizSelectScreen::Describe(Fields& fields) {
  BaseZozizSelectScreen::Describe(fields);
  fields.Add("campaignNumber", campaignNumber_);
}

std::optional<BaseZozizSelectScreen::Place> ZozizSelectScreen::FindPlace() {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  const auto& onGoing = player.OnGoingCampaign();
  if (!onGoing || !player.CampaignProgress()) return std::nullopt;
  const std::optional<Campaign> campaign = GetCampaign(*GetDocument<core::CampaignLibrary>(), onGoing->id());
  if (!campaign) return std::nullopt;
  const auto getNext = [&](const auto& progress) {
    return GetNextZoziz(*progress, onGoing->id(), onGoing->difficulty());
  };
  const int32_t now = getNext(player.CampaignProgress());
  const int32_t before = player.LastShownCampaignProgress ? getNext(player.LastShownCampaignProgress) : now;
  return Place(*campaign, onGoing->difficulty(), before, now);
}

bool ZozizSelectScreen::IsZozizCompleted(const Place& place, int32_t siege) const {
  return game::IsZozizCompleted(Services::Get<PlayerDataService>().Data().CampaignProgress(), place.Shown.Id(),
                                place.Difficulty, siege);
}

void ZozizSelectScreen::MarkProgressShown() { Services::Get<PlayerDataService>().Data().MarkCampaignProgressShown(); }

void ZozizSelectScreen::ShowCampaign(const Place& place, const CampaignAsset&) {
  campaignNumber_->SetVariable("NUM", place.Shown.Id());
}

void StoryMapPreloader::Describe(Fields& fields) { fields.Add("delay", delay_); }

Routine StoryMapPreloader::Prepare() {
  co_await Seconds(delay_);
  const auto place = ZozizSelectScreen::FindPlace();
  const Ref<CampaignAsset> asset = place ? CampaignAsset::Load(place->Shown) : nullptr;
  if (!asset || asset->MapAsset.empty()) co_return;
  Routine picture = MapLand::TakePictureAhead(asset->MapAsset, place->Before, FindCanvas(*this)->ScaleFactor());
  co_await picture;
}

}  // namespace game

#include "client/menus/campaign/campaign_steps.h"

#include "client/battle/steps/battle_data_keys.h"
#include "client/content/documents.h"
#include "client/player/data/player_data_service.h"
#include "master_data/campaigns.h"

namespace game {
namespace {

void ReplaceNumber(std::string& text, std::string_view name, int32_t number) {
  if (const size_t place = text.find(name); place != std::string::npos) {
    text.replace(place, name.size(), std::to_string(number));
  }
}

/// The output for a player who is in the middle of a campaign, in the first campaign, or in none.
const char* ChooseByStory(const char* inCampaign, const char* inFirstCampaign, const char* inNone) {
  const auto& campaign = Services::Get<PlayerDataService>().Data().OnGoingCampaign();
  if (!campaign) return inNone;
  return campaign->id() == 0 ? inFirstCampaign : inCampaign;
}

/// The output for a player who is in the middle of an event, or in none.
const char* ChooseByEvent(const char* inEvent, const char* inNone) {
  return Services::Get<PlayerDataService>().Data().OnGoingEvent() ? inEvent : inNone;
}

}  // namespace

void CampaignRoutingFlowBehaviour::Initialize() {
  SendEvent(ChooseByStory(HAS_CURRENT_PROGRESS_OUTPUT, IN_TUTORIAL_BACK_TO_MAIN, NO_CURRENT_PROGRESS_OUTPUT));
}

void BattleKindRoutingFlowBehaviour::ReceiveInput(const std::string&, const EventData& eventData) {
  const auto library = GetDocument<core::CampaignLibrary>();
  const std::string siege = dataChannel_->Get(ZOZIZ_DATA_ID);
  const char* output = IsPveEvent(*library, siege) ? EVENT_OUTPUT : STORY_OUTPUT;
  // The connection to the relay takes the id of a ranked match with it.
  SendEvent(siege.empty() || IsPvp(*library, siege) ? VERSUS_OUTPUT : output, eventData);
}

void StoryModeGameEndRoutingFlowBehaviour::Initialize() {
  SendEvent(ChooseByStory(ZOZIZ_SELECT, HIDDEN_CAMPAIGN, CAMPAIGN_SELECT));
}

void EventCampaignRoutingFlowBehaviour::Initialize() {
  SendEvent(ChooseByEvent(HAS_CURRENT_PROGRESS_OUTPUT, NO_CURRENT_PROGRESS_OUTPUT));
}

void EventModeGameEndRoutingFlowBehaviour::Initialize() {
  SendEvent(ChooseByEvent(EVENT_ZOZIZ_SELECT, EVENT_CAMPAIGN_SELECT));
}

void StoryFlowBehaviour::Initialize() {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  story_ = settings_.story();
  if (const auto& campaign = player.Data().OnGoingCampaign()) ReplaceNumber(story_, "{CAMPAIGN}", campaign->id());
  if (const auto& event = player.Data().OnGoingEvent()) ReplaceNumber(story_, "{EVENT}", event->campaignid());
  if (player.IsStoryRead(story_) && !settings_.alwaysshowineditor()) SendEvent(ALREADY_SHOWN_EVENT);
}

void StoryFlowBehaviour::Deactivate() { Services::Get<PlayerDataService>().MarkStoryRead(story_); }

}  // namespace game

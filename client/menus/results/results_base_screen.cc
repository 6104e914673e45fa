#include "client/menus/results/results_base_screen.h"

#include "base/log.h"
#include "client/content/documents.h"
#include "client/flow/ui_screen.h"
#include "client/platform/audio/music_manager.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/effects/animated_visibility.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "engine/audio/audio_mixer.h"
#include "engine/core/timer.h"
#include "engine/text/unicode.h"
#include "master_data/campaigns.h"
#include "schemas/match_result.pb.h"
#include "schemas/match_validation.pb.h"
#include "schemas/sieges.pb.h"

namespace game {
namespace {

/// Of the intro, after a tap.
constexpr float HURRIED_SPEED = 5;

template <class Objective>
bool IsCompleted(const google::protobuf::Any& packed) {
  Objective objective;
  return packed.UnpackTo(&objective) && objective.iscompleted();
}

/// Not after a surrender, or if time or units have run out.
bool HasGateFallen(const core::MatchResult& result) {
  return std::ranges::any_of(result.objectiveresults(), [](const auto& faction) {
    return std::ranges::any_of(faction.second.sobjectives(), &IsCompleted<core::ObjectiveDestroyGates>);
  });
}

/// As names are written everywhere.
std::string GetOpponentName(const dtos::validation::MatchRecord& record) {
  const std::string own = Services::Get<PlayerDataService>().PlayerID();
  for (const core::ZozizPlayer& player : record.players()) {
    if (player.playerid() == own) continue;
    return ToUpperCase(player.playername(), App::Current().GetTranslations().CurrentLanguage().Code);
  }
  return {};
}

}  // namespace

void ResultsBaseScreen::Describe(Fields& fields) {
  fields.Add("tapToContinueIndicator", tapToContinueIndicator_);
  fields.Add("headerLabel", headerLabel_);
  fields.Add("reasonLabel", reasonLabel_);
  fields.Add("loadingIndicator", loadingIndicator_);
  fields.Add("rewardsRoot", rewardsRoot_);
  fields.Add("rewardsContainer", rewardsContainer_);
  fields.Add("reasonPveTerm", reasonPveTerm_);
  fields.Add("reasonPvpTerm", reasonPvpTerm_);
  fields.Add("noRewardTemplate", noRewardTemplate_);
  fields.Add("ratingTemplate", ratingTemplate_);
  fields.Add("audioMixer", audioMixer_);
  fields.Add("resultAudio", resultAudio_);
  fields.Add("TapToContinue", &ResultsBaseScreen::TapToContinue);
  fields.Add("OnIntroAnimationDone", &ResultsBaseScreen::OnIntroAnimationDone);
  fields.Add("PlayAudio", &ResultsBaseScreen::PlayAudio);
  fields.Add("Exit", &ResultsBaseScreen::Exit);
}

void ResultsBaseScreen::OnCreated() { animator_ = GetComponent<Animator>(); }

void ResultsBaseScreen::ReceiveInput(const std::string&, const EventData& eventData) {
  clientRecord_ = eventData->Get(GameFlowBehaviour::RECORD_EVENT_DATA);
  result_ = eventData->Get(GameFlowBehaviour::RESULT_EVENT_DATA);
  // The number of players doesn't tell, since some story sieges are played against a bot.
  isPvp_ = IsPvp(*GetDocument<core::CampaignLibrary>(), clientRecord_->zozizdataid()).has_value();
  Start(Run(eventData->Get(GameFlowBehaviour::RESULT_TYPE_EVENT_DATA)));
}

Routine ResultsBaseScreen::Run(GameFlowBehaviour::GameResultType resultType) {
  const RoutineHandle reward = Start(AwaitReward());
  const RoutineHandle rating = Start(AwaitRating());
  animator_->SetBool("IsPvp", isPvp_);
  if (isPvp_) reasonLabel_->SetVariable(LocalizedString::Variable("OPPONENT", GetOpponentName(*clientRecord_)), false);
  reasonLabel_->SetTerm(GetReason(resultType).Key);

  co_await Seconds(HasGateFallen(*result_) ? INTRO_DELAY_DURATION : 0);
  animator_->SetTrigger(INTRO_TRIGGER_NAME);
  // Whoever has seen it often enough can tap to get on with it.
  for (wasTapped_ = false; !isIntroDone_; co_await NextFrame()) animator_->SetSpeed(wasTapped_ ? HURRIED_SPEED : 1);
  animator_->SetSpeed(1);

  loadingIndicator_->SetActive(true);
  while (reward.IsRunning() || rating.IsRunning()) co_await NextFrame();
  loadingIndicator_->SetActive(false);

  AddRewards();
  Ref<SceneObject> noReward;
  if (rewardsContainer_->Children().empty()) noReward = Instantiate(*noRewardTemplate_, rewardsContainer_.Get());
  rewardsRoot_->Show(true, FADE_DURATION);
  PlayRewardIntros(*rewardsContainer_, REWARD_INTERVAL_DURATION);
  animator_->SetTrigger(SHOW_REWARDS_TRIGGER_NAME);
  tapToContinueIndicator_->Show(true, FADE_DURATION);
  co_await Seconds(FADE_DURATION);

  wasTapped_ = false;
  bool hasMore = true;
  while (hasMore) {
    co_await NextFrame();
    if (isPvp_ && !rating_ && IsRated()) {
      // The screen had given up waiting, but the player is still here.
      if (noReward) noReward->SetActive(false);
      AddRating();
      PlayRewardIntros(*rewardsContainer_, 0);
    }
    // The back key is heard under popups too, such as the one that waits for the connection.
    const bool isTapped = std::exchange(wasTapped_, false) && GetComponentInParents<UIScreen>()->IsActive();
    if (!isTapped || !TapElements()) continue;
    hasMore = ShowNextPage();
    // The second half of a double tap would take that page away unread.
    if (hasMore) co_await Seconds(FADE_DURATION);
    wasTapped_ = false;
  }
  animator_->SetTrigger(OUTRO_TRIGGER_NAME);
}

/// The server sends the rating, and then the new table of the player's league.
Routine ResultsBaseScreen::AwaitRating() {
  if (!isPvp_) co_return;
  const LeagueService& leagues = Services::Get<LeagueService>();
  const Timer timeout(TIMEOUT_DURATION, /*useRealTime=*/true);
  // A server that is close by answers before this screen has loaded.
  const Shared<League> oldTable = IsRated() ? nullptr : leagues.CurrentLeague();
  while (!IsRated() && !timeout.Expired()) co_await NextFrame();
  if (!IsRated()) Log::Warning("[RESULTSSCREEN] Waiting for Player Rating update timed out.");
  if (!leagues.IsAssignedToLeague() || leagues.HasCurrentLeagueEnded()) co_return;
  while (leagues.CurrentLeague() == oldTable && !timeout.Expired()) co_await NextFrame();
  if (leagues.CurrentLeague() == oldTable) Log::Warning("[RESULTSSCREEN] Waiting for League update timed out.");
}

bool ResultsBaseScreen::IsRated() const { return Services::Get<LeagueService>().WasRated(clientRecord_->matchid()); }

void ResultsBaseScreen::AddRating() {
  // Until then, the service has the change of the match before.
  if (!isPvp_ || !IsRated()) return;
  const LeagueService& leagues = Services::Get<LeagueService>();
  rating_ = AddReward<ResultsPvpReward>(*ratingTemplate_, *rewardsContainer_);
  rating_->SetData(leagues.LastPlayerRatingDelta(), leagues.IsAssignedToLeague() ? leagues.CurrentLeague() : nullptr);
}

/// Returns whether none of them had more to show. An early tap only brings on those that are still to come.
bool ResultsBaseScreen::TapElements() {
  const auto elements = rewardsContainer_->GetComponentsInChildren<ResultsRewardBase>();
  bool wasEarly = false;
  for (const auto& element : elements) wasEarly |= element->HurryIntro();
  if (wasEarly) return false;
  bool areAllDone = true;
  for (const auto& element : elements) areAllDone &= element->OnTap();
  return areAllDone;
}

void ResultsBaseScreen::PlayAudio() {
  holdsMixer_ = true;
  audioMixer_->TransitionToSnapshot(RESULT_SCREEN_AUDIO, 1);
  fanfare_ = AudioManager::Play(resultAudio_);
}

// Also when the flow takes the screen away, or the music would stay silent.
void ResultsBaseScreen::RestoreAudio() {
  if (std::exchange(holdsMixer_, false) && audioMixer_) audioMixer_->TransitionToSnapshot(DEFAULT_AUDIO, 1);
}

void ResultsBaseScreen::Exit() {
  // The battle's march is only held down. It would swell up again until the next screen's music has taken over.
  MusicManager::StopMusic();
  if (fanfare_ && fanfare_->Player()) fanfare_->Player()->StopLoop(FADE_DURATION);
  RestoreAudio();
  CloseScreen();
}

Term ResultsDefeatScreen::GetReason(GameFlowBehaviour::GameResultType resultType) const {
  if (resultType != GameFlowBehaviour::GameResultType::Defeat) return ResultsBaseScreen::GetReason(resultType);
  for (const auto& [faction, result] : result_->objectiveresults()) {
    const bool isOwn = faction == clientRecord_->localfaction();
    for (const google::protobuf::Any& objective : result.sobjectives()) {
      if (!isOwn && IsCompleted<core::ObjectiveDestroyGates>(objective)) return {"results_defeat_gates"};
      if (isOwn && IsCompleted<core::ObjectiveTime>(objective)) return {"results_defeat_time"};
      if (isOwn && IsCompleted<core::ObjectiveOutOfUnits>(objective)) return {"results_defeat_out_of_units"};
      if (isOwn && IsCompleted<core::ObjectiveInactivity>(objective)) return {"results_defeat_empty_field"};
    }
  }
  return ResultsBaseScreen::GetReason(resultType);
}

}  // namespace game

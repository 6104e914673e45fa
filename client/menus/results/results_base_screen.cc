#include "client/menus/results/results_base_screen.h"

#include "base/log.h"
#include "client/content/resource_manager_service.h"
#include "client/toolkit/effects/animated_visibility.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "engine/audio/audio_mixer.h"
#include "engine/core/timer.h"
#include "master_data/campaigns.h"
#include "schemas/match_result.pb.h"
#include "schemas/match_validation.pb.h"
#include "schemas/sieges.pb.h"

namespace game {
namespace {

template <class Objective>
bool IsCompleted(const google::protobuf::Any& packed) {
  Objective objective;
  return packed.UnpackTo(&objective) && objective.iscompleted();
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

void ResultsBaseScreen::OnCreated() {
  animator_ = GetComponent<Animator>();
  LeagueService& leagues = Services::Get<LeagueService>();
  leagues.CurrentLeagueUpdated.Subscribe(this, [this] { leagueUpdated_ = true; });
  leagues.CurrentLeagueChanged.Subscribe(this, [this] { leagueUpdated_ = true; });
  leagues.MatchRated.Subscribe<&ResultsBaseScreen::OnMatchRated>(this);
}

void ResultsBaseScreen::OnMatchRated() {
  if (std::exchange(playerRatingUpdated_, true) || !isPvp_ || currentState_ != ResultScreenState::DisplayingRewards)
    return;
  // The screen has given up waiting, but the player is still here.
  if (noReward_) noReward_->SetActive(false);
  AddRating();
  PlayRewardIntros(*rewardsContainer_, 0);
}

void ResultsBaseScreen::ReceiveInput(const std::string&, const EventData& eventData) {
  clientRecord_ = eventData->Get(GameFlowBehaviour::RECORD_EVENT_DATA);
  result_ = eventData->Get(GameFlowBehaviour::RESULT_EVENT_DATA);
  const auto resultType = eventData->Get(GameFlowBehaviour::RESULT_TYPE_EVENT_DATA);
  Services::Get<ResourceManagerService>().LoadConfiguration<core::CampaignLibrary>()->Finished(
      this, [this, resultType](const auto& library) {
        // The number of players doesn't tell, since some story sieges are played against a bot.
        isPvp_ = IsPvp(*library, clientRecord_->zozizdataid()).has_value();
        InitResults(resultType);
      });
}

void ResultsBaseScreen::InitResults(GameFlowBehaviour::GameResultType resultType) {
  using Type = GameFlowBehaviour::GameResultType;
  animator_->SetBool("IsPvp", isPvp_);
  reasonLabel_->SetTerm(GetReason(resultType).Key);
  loadingIndicator_->SetActive(false);
  FetchReward();
  // A server that is close by answers before this screen has loaded.
  if (Services::Get<LeagueService>().WasRated(clientRecord_->matchid())) playerRatingUpdated_ = leagueUpdated_ = true;
  if (isPvp_) Start(AwaitPvpData());
  const bool hasOwnGates = clientRecord_->players_size() > 1;
  const bool isDelayed = resultType == Type::Victory || (resultType == Type::Defeat && hasOwnGates);
  Start(PlayIntro(isDelayed ? INTRO_DELAY_DURATION : 0));
}

Routine ResultsBaseScreen::PlayIntro(float delay) {
  co_await Seconds(delay);
  currentState_ = ResultScreenState::IntroAnimation;
  animator_->SetTrigger(INTRO_TRIGGER_NAME);
}

void ResultsBaseScreen::OnIntroAnimationDone() { currentState_ = ResultScreenState::WaitingForRewards; }

Routine ResultsBaseScreen::AwaitPvpData() {
  const Timer timeout(TIMEOUT_DURATION, /*useRealTime=*/true);
  while (!playerRatingUpdated_ && !timeout.Expired()) co_await NextFrame();
  if (!playerRatingUpdated_) Log::Warning("[RESULTSSCREEN] Waiting for Player Rating update timed out.");
  if (Services::Get<LeagueService>().IsAssignedToLeague()) {
    while (!leagueUpdated_ && !timeout.Expired()) co_await NextFrame();
    if (!leagueUpdated_) Log::Warning("[RESULTSSCREEN] Waiting for League update timed out.");
  }
  isPvpDataReady_ = true;
}

void ResultsBaseScreen::OnFrame() {
  if (currentState_ != ResultScreenState::WaitingForRewards) return;
  const bool isReady = isPvp_ == isPvpDataReady_ && IsRewardsReady();
  loadingIndicator_->SetActive(!isReady);
  if (isReady) DisplayRewards();
}

void ResultsBaseScreen::AddRating() {
  // After a time-out, the service still has the change of the match before.
  if (!isPvp_ || !playerRatingUpdated_) return;
  const LeagueService& leagues = Services::Get<LeagueService>();
  AddReward<ResultsPvpReward>(*ratingTemplate_, *rewardsContainer_)
      ->SetData(leagues.LastPlayerRatingDelta(), leagues.IsAssignedToLeague() ? leagues.CurrentLeague() : nullptr);
}

void ResultsBaseScreen::DisplayRewards() {
  currentState_ = ResultScreenState::DisplayingRewards;
  AddRewards();
  rewardsRoot_->Show(true, FADE_DURATION);
  if (rewardsContainer_->Children().empty()) noReward_ = Instantiate(*noRewardTemplate_, rewardsContainer_.Get());
  PlayRewardIntros(*rewardsContainer_, REWARD_INTERVAL_DURATION);
  animator_->SetTrigger(SHOW_REWARDS_TRIGGER_NAME);
  tapToContinueIndicator_->Show(true, FADE_DURATION, 0, [this](bool isVisible) { canTapToContinue_ = isVisible; });
}

void ResultsBaseScreen::TapToContinue() {
  if (!canTapToContinue_) return;
  bool areAllDone = true;
  for (const auto& element : rewardsContainer_->GetComponentsInChildren<ResultsRewardBase>())
    areAllDone &= element->OnTap();
  if (!areAllDone || ShowNextPage()) return;
  canTapToContinue_ = false;
  currentState_ = ResultScreenState::OutroAnimation;
  animator_->SetTrigger(OUTRO_TRIGGER_NAME);
}

void ResultsBaseScreen::PlayAudio() {
  holdsMixer_ = true;
  audioMixer_->TransitionToSnapshot(RESULT_SCREEN_AUDIO, 1);
  AudioManager::Play(resultAudio_);
}

// Also when the flow takes the screen away, or the music would stay silent.
void ResultsBaseScreen::RestoreAudio() {
  if (std::exchange(holdsMixer_, false) && audioMixer_) audioMixer_->TransitionToSnapshot(DEFAULT_AUDIO, 1);
}

void ResultsBaseScreen::Exit() {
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

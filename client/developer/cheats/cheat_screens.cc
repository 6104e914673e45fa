#include "client/developer/cheats/cheat_screens.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

#include "base/log.h"
#include "base/text.h"
#include "client/connection/network_manager_service.h"
#include "client/content/documents.h"
#include "client/menus/boot/scenes.h"
#include "client/menus/campaign/story_screen.h"
#include "client/player/leagues/league_service.h"
#include "client/player/login_rewards/login_reward_service.h"
#include "client/player/store/store_service.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/toolkit/lists/animated_slideshow.h"
#include "engine/canvas/layout_element.h"
#include "engine/localization/number_format.h"
#include "schemas/protocol/debug.pb.h"

namespace game {
namespace {

std::string GetStepText(int32_t step) { return (step < 0 ? "-" : "+") + FormatNumber(std::abs(int64_t{step})); }

void LogTutorialStatus() {
  const TutorialService& tutorial = Services::Get<TutorialService>();
  const auto document = GetDocument<client::TutorialData>();
  std::vector<std::string> done;
  for (const client::TutorialData::TutorialChapter& chapter : document->tutorialchapters()) {
    if (tutorial.IsChapterDone(chapter.id())) done.push_back(chapter.id());
  }
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  Log::Info(
      "[TutorialService] version {} status:\n*Completed chapters (max {}): {}\n*Campaign progress: Campaign={} "
      "Zoziz={}\n",
      TutorialService::TUTORIAL_VERSION, document->tutorialchapters_size(),
      document->tutorialchapters().empty() ? "NONE" : fmt::to_string(fmt::join(done, ", ")),
      player.OnGoingCampaign() ? player.OnGoingCampaign()->id() : -1, player.NextZozizInOnGoingCampaign());
}

}  // namespace

void LockableButtons::Add(const Ref<Button>& button) {
  buttons_.push_back(button);
  button->SetInteractable(isAvailable_);
}

void LockableButtons::SetAvailable(bool isAvailable) {
  isAvailable_ = isAvailable;
  for (const Ref<Button>& button : buttons_) {
    if (button) button->SetInteractable(isAvailable);
  }
}

// ---- Rating

void DebugScreenCheatGivePvPRating::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  buttons_.SetAvailable(true);
  Services::Get<LeagueService>().PlayerRatingUpdated.Subscribe<&DebugScreenCheatGivePvPRating::OnRatingUpdated>(this);
  CreateSteps("Increase player rating", {10, 100, 1000});
  CreateSteps("Lower player rating", {-10, -100, -1000});
  CreateHeader("Set player rating to arena threshold");
  SceneObject& arenas = CreateHorizontalLayoutGroup()->Owner();
  for (const core::Arena& arena : GetDocument<core::CampaignLibrary>()->pvparenas()) {
    const int32_t minimum = arena.minimumplayerrating();
    const std::string text = fmt::format("Arena {} ({})", FormatNumber(arena.id()), FormatNumber(minimum));
    const auto jump = [this, minimum] { AddPlayerRating(minimum - Services::Get<LeagueService>().PlayerRating()); };
    buttons_.Add(CreateButton(text, jump, &arenas));
  }
}

void DebugScreenCheatGivePvPRating::CreateSteps(const char* header, const std::vector<int32_t>& steps) {
  CreateHeader(header);
  SceneObject& row = CreateHorizontalLayoutGroup()->Owner();
  for (const int32_t step : steps) {
    buttons_.Add(CreateButton(
        GetStepText(step), [this, step] { AddPlayerRating(step); }, &row));
  }
}

void DebugScreenCheatGivePvPRating::AddPlayerRating(int32_t delta) {
  delta = std::max(delta, -Services::Get<LeagueService>().PlayerRating());
  if (delta == 0 || !buttons_.AreAvailable()) return;
  buttons_.SetAvailable(false);
  dtos::league::DebugEloGive request;
  request.set_elodelta(delta);
  ServerConnection().SendMsg(msgtypes::DebugEloGive, request);
}

void DebugScreenCheatGivePvPRating::DeActivate() {
  if (const Ref<LeagueService> leagues = Services::Find<LeagueService>())
    leagues->PlayerRatingUpdated.UnsubscribeAll(this);
  buttons_.Clear();
  DebugSubscreen::DeActivate();
}

// ---- Daily rewards

DebugScreenCheatLoginReward::DebugScreenCheatLoginReward() {
  request_.Answered.Subscribe(this, [] { LoadBootScene(); });
}

void DebugScreenCheatLoginReward::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  SceneObject& list = CreateVerticalLayoutGroup()->Owner();
  CreateHeader("Set next Login Reward", &list);
  const Ref<HorizontalLayoutGroup> row = CreateHorizontalLayoutGroup(&list);
  row->SetExpands(HORIZONTAL, false);
  for (const int32_t step : {-100, -10, -1}) CreateStep(step, row->Owner());
  counterInput_ = CreateInput(
      "", [this](const std::string& text) { OnCounterTyped(text); }, &row->Owner());
  counterInput_->GetLabel()->SetAlignment(TextAlignment::Center);
  counterInput_->GetComponent<LayoutElement>()->SetFlexible({1, -1});
  for (const int32_t step : {1, 10, 100}) CreateStep(step, row->Owner());
  buttons_.Add(CreateButton(
      "Reset", [this] { SetCounter(0); }, &list));
  CreateHeader("*Changing the login reward will automatically restart the application.", &list)->SetFontSize(44);
  buttons_.Add(CreateButton(
      "SEND", [this] { Send(); }, &list));
  SetCounter(Services::Get<LoginRewardService>().LoginCounter());
}

void DebugScreenCheatLoginReward::CreateStep(int32_t step, SceneObject& row) {
  const auto addStep = [this, step] {
    constexpr int64_t MAXIMUM = std::numeric_limits<int32_t>::max();
    SetCounter(static_cast<int32_t>(std::min(int64_t{parsedCounter_} + step, MAXIMUM)));
  };
  const Ref<Button> button = CreateButton(GetStepText(step), addStep, &row);
  const Ref<LayoutElement> layout = button->GetComponent<LayoutElement>();
  layout->SetPreferred({200, layout->Preferred().y});
  buttons_.Add(button);
}

void DebugScreenCheatLoginReward::SetCounter(int32_t value) {
  parsedCounter_ = std::max(1, value);
  counterInput_->SetText(std::to_string(parsedCounter_));
}

void DebugScreenCheatLoginReward::OnCounterTyped(const std::string& text) {
  const std::optional<int32_t> typed = ParseNumber<int32_t>(text);
  if (typed) SetCounter(*typed);
}

void DebugScreenCheatLoginReward::Send() {
  if (!buttons_.AreAvailable()) return;
  buttons_.SetAvailable(false);
  Log::Info("Setting Login Reward Counter to '{}'...", parsedCounter_ - 1);
  dtos::inventory::DebugForceLoginReward request;
  request.set_counter(parsedCounter_ - 1);
  request_.Ask(msgtypes::DebugForceLoginRewardOnNextLogin, request);
}

void DebugScreenCheatLoginReward::DeActivate() {
  buttons_.Clear();
  DebugSubscreen::DeActivate();
}

// ---- Store

void DebugScreenCheatStore::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  SceneObject& list = CreateVerticalLayoutGroup()->Owner();
  CreateButton(
      "TEST UNIT OFFER ENDING", [] { Services::Get<StoreService>().DebugEndUnitOfferSoon(); }, &list);
  const auto createRefresh = [&](const char* text, int32_t delay) {
    const auto refresh = [delay] {
      dtos::inventory::DebugRenewUnitOffer request;
      request.set_delayinseconds(delay);
      ServerConnection().SendMsg(msgtypes::DebugRenewUnitOffer, request);
    };
    CreateButton(text, refresh, &list);
  };
  createRefresh("REFRESH UNIT OFFER IMMEDIATELY", 0);
  createRefresh("REFRESH UNIT OFFER AFTER 5 MINS", 300);
}

// ---- Tutorials

void DebugScreenCheatTutorials::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  const auto toggle = [] {
    bool& isOn = Services::Get<TutorialService>().TutorialsActive;
    isOn = !isOn;
    Log::Info("[Debug] UI Tutorials are now {}", isOn ? "ON." : "OFF.");
  };
  CreateButton(Services::Get<TutorialService>().TutorialsActive ? "Turn OFF UI tutorials" : "Turn ON UI tutorials",
               toggle);

  const auto skipAll = [] {
    TutorialService& tutorial = Services::Get<TutorialService>();
    tutorial.CloseActiveTutorials(nullptr);
    tutorial.MarkAllChaptersDone();
    dtos::inventory::DebugAdvanceToCampaign request;
    request.set_campaingid(1);
    ServerConnection().SendMsg(msgtypes::DebugAdvanceToCampaign, request);
    Services::Get<PlayerDataService>().SetOnGoingCampaign(1, 0);
    Log::Info("[Debug] Marked all UI tutorials done, as well as the tutorial campaign");
  };
  CreateButton("Skip all tutorials (Campaign & UI) and Save", skipAll);
  CreateButton("Log tutorial status", LogTutorialStatus);
  CreateButton("Log active steps (requires TUTORIAL_LOG)", [] {});

  const auto skipStory = [this] {
    Services::Get<PlayerDataService>().MarkStoryRead("InitialStory");
    if (!CurrentScene().FindComponents<StoryScreen>().empty()) SendEvent(StoryScreen::DONE_EVENT);
    // The introduction comes before that story.
    for (const auto& introduction : CurrentScene().FindComponents<AnimatedSlideshow>()) introduction->Close();
  };
  CreateButton("Skip Initial Story", skipStory);
}

}  // namespace game

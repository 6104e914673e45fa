#include "client/player/tutorial/tutorial_service.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "base/text.h"
#include "client/content/documents.h"
#include "client/platform/analytics_service.h"
#include "master_data/campaigns.h"
#include "protocol/campaign_progress.h"
#include "schemas/protocol/account.pb.h"

namespace game {
namespace {

using TutorialData = client::TutorialData;

std::string GetEntry(const dtos::account::ClientData& clientData, const std::string& key) {
  const auto entry = clientData.data().find(key);
  return entry == clientData.data().end() ? "" : entry->second;
}

bool IsWon(const dtos::inventory::CampaignProgress* progress, std::string_view siegeId) {
  const auto siege = IsPve(*GetDocument<core::CampaignLibrary>(), siegeId);
  return siege && IsZozizCompleted(progress, siege->Campaign, siege->Difficulty, siege->Zoziz);
}

/// The others end only when a siege is won.
bool EndsWithStep(const TutorialService::Chapter& chapter) {
  return std::ranges::any_of(chapter.tutorialsteps(), [](const TutorialService::Step& step) {
    return step.completetype() == TutorialData::MarkChapterDone;
  });
}

}  // namespace

TutorialService::TutorialService(PlayerDataService& player) : player_(&player) {
  player.Initialized.Subscribe<&TutorialService::Update>(this);
  player.ClientDataChanged.Subscribe(this, [this](const auto&) { Update(); });
  player.CampaignProgressChanged.Subscribe(this, [this](const auto&) { Update(); });
  Update();
}

// ---- The record

void TutorialService::Update() {
  if (!player_->IsInitialized()) return;
  const bool isFirstTime = !tutorial_;
  if (isFirstTime) IndexDocument();
  ReadRecord();
  for (ChapterState& chapter : chapters_) {
    if (chapter.IsDone || !IsProven(*chapter.Data)) continue;
    if (isFirstTime || EndsWithStep(*chapter.Data)) {
      // The player has skipped it, so there is nothing to go back to the main menu for.
      MarkChapterDone(chapter);
      isReturningToMainMenu_ = false;
    } else {
      CompleteChapter(chapter, false);
    }
  }
  SaveRecord();
}

void TutorialService::IndexDocument() {
  Log::Info("[TutorialService] initializing tutorial data!");
  tutorial_ = GetDocument<TutorialData>();
  for (const Chapter& chapter : tutorial_->tutorialchapters()) {
    ChapterState& state = chapters_.emplace_back(ChapterState{&chapter});
    for (const Step& step : chapter.tutorialsteps()) {
      state.Steps.insert(step.id());
      steps_.emplace(step.id(), StepState{&step, chapters_.size() - 1});
    }
  }
}

void TutorialService::ReadRecord() {
  const Shared<dtos::account::ClientData>& clientData = player_->Data().ClientData();
  if (std::exchange(readClientData_, clientData) == clientData) return;
  for (auto& [key, value] : savedEntries_) value = GetEntry(*clientData, key);

  const std::string record = savedEntries_[STORAGE_KEY];
  bool isEmpty = true;
  for (const std::string_view id : Split(record, ',')) {
    if (id.empty()) continue;
    isEmpty = false;
    if (ChapterState* chapter = FindChapter(id)) {
      MarkChapterDone(*chapter);
    } else {
      Log::Warning(
          "[TutorialService] chaptersDictionary didn't have chapter '{}' which was marked as done in saved data. Has "
          "the chapter been removed?",
          id);
    }
  }
  if (!isEmpty) Migrate(savedEntries_[TUTORIAL_VERSION_KEY]);
}

void TutorialService::Migrate(const std::string& version) {
  const std::optional<int> parsed = ParseNumber<int>(version);
  if (!parsed && !version.empty()) {
    Log::Warning("[TutorialService] Couldn't parse saved tutorial version (string) '{}' into an int!", version);
  }
  const int fromVersion = parsed.value_or(0);
  if (fromVersion == TUTORIAL_VERSION) return;
  // Whoever has won the first campaign keeps the record: see `IsProven`.
  if (fromVersion >= 0 && fromVersion < TUTORIAL_VERSION && !player_->IsPveUnlocked()) {
    Log::Info("[TutorialService] Migration: initial tutorial not done. Resetting tutorial.");
    for (ChapterState& chapter : chapters_) {
      chapter.IsDone = false;
      MarkChapterSteps(chapter, false);
    }
    player_->AddPendingNotification(MIGRATION_NOTIFICATION);
  }
  Log::Info("[TutorialService] tutorials migrated from version {} to {} ", fromVersion, TUTORIAL_VERSION);
}

bool TutorialService::IsProven(const Chapter& chapter) const {
  if (chapter.id() == tutorial_->scombattrainingchapter() && player_->IsPveUnlocked()) return true;
  const std::string& siege = chapter.donewithsiege();
  return !siege.empty() && IsWon(player_->Data().CampaignProgress().get(), siege);
}

void TutorialService::SaveRecord() {
  std::string record;
  for (const ChapterState& chapter : chapters_) {
    if (!chapter.IsDone) continue;
    if (!record.empty()) record += ',';
    record += chapter.Data->id();
  }
  const auto save = [this](const char* key, const std::string& value) {
    if (std::exchange(savedEntries_[key], value) != value) player_->SetClientData(key, value);
  };
  save(STORAGE_KEY, record);
  save(TUTORIAL_VERSION_KEY, std::to_string(TUTORIAL_VERSION));
}

// ---- Chapters and steps

TutorialService::ChapterState* TutorialService::FindChapter(std::string_view id) {
  const auto chapter = std::ranges::find(chapters_, id, [](const ChapterState& each) { return each.Data->id(); });
  return chapter == chapters_.end() ? nullptr : &*chapter;
}

const TutorialService::StepState* TutorialService::FindStep(std::string_view id) const {
  const auto step = steps_.find(id);
  return step == steps_.end() ? nullptr : &step->second;
}

bool TutorialService::IsChapterDone(std::string_view id) const {
  return std::ranges::any_of(chapters_,
                             [&](const ChapterState& chapter) { return chapter.Data->id() == id && chapter.IsDone; });
}

bool TutorialService::IsStepDone(std::string_view id) const {
  const StepState* step = FindStep(id);
  return step && step->IsDone;
}

bool TutorialService::IsStepPersistent(std::string_view id) const {
  const StepState* step = FindStep(id);
  return step && step->Data->ispersistent();
}

bool TutorialService::IsStepOpen(std::string_view id) const {
  const StepState* step = FindStep(id);
  return step && !step->IsDone && !chapters_[step->ChapterIndex].IsDone;
}

bool TutorialService::IsStepReadyToStart(std::string_view id) const {
  if (!IsStepOpen(id)) return false;
  const Chapter& chapter = *chapters_[FindStep(id)->ChapterIndex].Data;
  return !isReturningToMainMenu_ || chapter.id() == tutorial_->sreturntomainmenuchapter();
}

void TutorialService::ResetIsDoneIfRepeatable(const std::vector<std::string>& stepIds) {
  for (const std::string& id : stepIds) {
    const auto step = steps_.find(id);
    if (step != steps_.end() && step->second.Data->isrepeatable()) step->second.IsDone = false;
  }
}

void TutorialService::OnStepDone(const std::string& id) {
  const auto found = steps_.find(id);
  if (found == steps_.end()) return;
  StepState& step = found->second;
  step.IsDone = true;
  if (step.Data->completetype() != TutorialData::Nothing) {
    CompleteChapter(chapters_[step.ChapterIndex], step.Data->completetype() == TutorialData::RestartChapter);
  } else if (!step.Data->analytics_id().empty()) {
    const Chapter& chapter = *chapters_[step.ChapterIndex].Data;
    const auto index = std::ranges::find(chapter.tutorialsteps(), id, &Step::id) - chapter.tutorialsteps().begin();
    SendEvent(AnalyticsEvents::TUTORIAL_STEP_COMPLETED, chapter,
              {{"step_id", step.Data->analytics_id()}, {"step_index", std::to_string(index)}});
  }
  StepDone.Raise(id);
}

void TutorialService::CompleteChapter(ChapterState& chapter, bool restart) {
  if (restart) {
    chapter.IsDone = false;
    MarkChapterSteps(chapter, false);
  } else {
    MarkChapterDone(chapter);
    SaveRecord();
  }
  const ChapterState* returnChapter = FindChapter(tutorial_->sreturntomainmenuchapter());
  if (&chapter == returnChapter) {
    isReturningToMainMenu_ = false;
  } else if (chapter.Data->returntomainmenu() != TutorialData::None && returnChapter && !returnChapter->IsDone) {
    returnType_ = chapter.Data->returntomainmenu();
    isReturningToMainMenu_ = true;
  }
  SendEvent(AnalyticsEvents::TUTORIAL_CHAPTER_COMPLETED, *chapter.Data);
}

void TutorialService::MarkChapterDone(ChapterState& chapter) {
  if (std::exchange(chapter.IsDone, true)) return;
  MarkChapterSteps(chapter, true);
  for (const std::string& id : chapter.Data->chapterstomarkdone()) {
    if (ChapterState* other = FindChapter(id)) MarkChapterDone(*other);
  }
}

void TutorialService::MarkChapterSteps(const ChapterState& chapter, bool isDone) {
  for (const std::string& id : chapter.Steps) steps_.at(id).IsDone = isDone;
  if (!chapter.Steps.empty()) ActiveTutorialsClosed.Raise(&chapter.Steps);
}

void TutorialService::MarkAllChaptersDone() {
  for (ChapterState& chapter : chapters_) MarkChapterDone(chapter);
  SaveRecord();
}

void TutorialService::SendEvent(std::string_view name, const Chapter& chapter, ReportProperties properties) const {
  const auto& campaign = player_->Data().OnGoingCampaign();
  properties["chapter_id"] = chapter.id();
  properties["campaign_id"] = std::to_string(campaign ? campaign->id() : -1);
  properties["campaign_level"] = std::to_string(player_->Data().NextZozizInOnGoingCampaign());
  Services::Get<AnalyticsService>().SendEvent(name, properties);
}

// ---- The rest

const TutorialService::Tip* TutorialService::GetTipById(std::string_view id) const {
  if (!tutorial_) return nullptr;
  for (const auto* tips : {&tutorial_->ingametips(), &tutorial_->inspectionphasetips()}) {
    const auto tip = std::ranges::find(*tips, id, &Tip::id);
    if (tip != tips->end()) return &*tip;
  }
  return nullptr;
}

}  // namespace game

#include "client/player/tutorial/tutorial_service.h"

#include <algorithm>
#include <utility>

#include "base/text.h"
#include "client/content/documents.h"
#include "schemas/protocol/account.pb.h"

namespace game {

TutorialService::TutorialService(PlayerDataService& player) : player_(&player) {
  player.Initialized.Subscribe<&TutorialService::Update>(this);
  player.ClientDataChanged.Subscribe(this, [this](const auto&) { Update(); });
  player.CampaignProgressChanged.Subscribe(this, [this](const auto&) { Update(); });
  Update();
}

void TutorialService::Update() {
  if (!player_->IsInitialized()) return;
  tutorial_ = GetDocument<client::TutorialData>();
  ReadRecord();
  if (player_->IsPveUnlocked()) MarkChapterDone(tutorial_->scombattrainingchapter());
  if (doneChapters_ != savedChapters_) SaveRecord();
}

void TutorialService::ReadRecord() {
  const Shared<dtos::account::ClientData>& clientData = player_->Data().ClientData();
  if (std::exchange(readClientData_, clientData) == clientData) return;
  savedChapters_.clear();
  const auto record = clientData->data().find(STORAGE_KEY);
  if (record == clientData->data().end()) return;
  for (const std::string_view id : Split(record->second, ',')) {
    if (id.empty()) continue;
    savedChapters_.emplace(id);
    MarkChapterDone(id);
  }
}

void TutorialService::MarkChapterDone(std::string_view id) {
  const auto& chapters = tutorial_->tutorialchapters();
  const auto chapter = std::ranges::find(chapters, id, &client::TutorialData::TutorialChapter::id);
  if (chapter == chapters.end() || !doneChapters_.emplace(id).second) return;
  for (const std::string& other : chapter->chapterstomarkdone()) MarkChapterDone(other);
}

void TutorialService::SaveRecord() {
  std::string record;
  for (const client::TutorialData::TutorialChapter& chapter : tutorial_->tutorialchapters()) {
    if (!IsChapterDone(chapter.id())) continue;
    if (!record.empty()) record += ',';
    record += chapter.id();
  }
  player_->SetClientData(STORAGE_KEY, std::move(record));
  savedChapters_ = doneChapters_;
}

}  // namespace game

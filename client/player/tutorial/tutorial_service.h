#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "client/player/data/player_data_service.h"
#include "schemas/client/tutorial.pb.h"

namespace game {

/// Which chapters of the tutorial the player has done. The server keeps their ids in the client data.
class TutorialService final : public Object, public IInitializationService {
 public:
  static constexpr char STORAGE_KEY[] = "completedTutorials";

  explicit TutorialService(PlayerDataService& player);

  bool IsInitialized() const override { return tutorial_ != nullptr; }

  /// False for an unknown id.
  bool IsChapterDone(std::string_view id) const { return doneChapters_.contains(id); }
  /// Whether the guided first battles are over. For whoever has won the first campaign, they are.
  bool IsCombatTrainingDone() const { return tutorial_ && IsChapterDone(tutorial_->scombattrainingchapter()); }

 private:
  using ChapterIds = std::set<std::string, std::less<>>;

  void Update();
  void ReadRecord();
  /// The chapters that this one names are done as well. An unknown id does nothing.
  void MarkChapterDone(std::string_view id);
  void SaveRecord();

  Ref<PlayerDataService> player_;
  std::shared_ptr<const client::TutorialData> tutorial_;  // null until the player's state is there
  ChapterIds doneChapters_;
  Shared<dtos::account::ClientData> readClientData_;
  ChapterIds savedChapters_;  // as the server has them
};

}  // namespace game

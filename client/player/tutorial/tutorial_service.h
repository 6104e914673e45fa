#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "client/player/data/player_data_service.h"
#include "engine/device/reporting_services.h"
#include "schemas/client/tutorial.pb.h"

namespace game {

/// The player's progress through the document "tutorial". The server keeps the ids of the chapters that are done in the
/// client data. Which steps of an open chapter are done is forgotten when the client ends.
///
/// Screens show the steps, and report what the player has done: see client/menus/tutorial/tutorial_launcher.h.
class TutorialService final : public Object, public IInitializationService {
 public:
  using Chapter = client::TutorialData::TutorialChapter;
  using Step = client::TutorialData::TutorialStep;
  using Tip = client::TutorialData::TutorialTipData;
  using StepIds = std::set<std::string, std::less<>>;

  static constexpr int TUTORIAL_VERSION = 3;
  static constexpr char STORAGE_KEY[] = "completedTutorials";
  static constexpr char TUTORIAL_VERSION_KEY[] = "tutorialVersion";
  static constexpr char MIGRATION_NOTIFICATION[] = "tutorialMigration";

  explicit TutorialService(PlayerDataService& player);

  bool IsInitialized() const override { return tutorial_ != nullptr; }

  /// Screens that open while it is false show no steps.
  bool TutorialsActive = true;
  Signal<const std::string&> StepDone;           // with its id
  Signal<const StepIds*> ActiveTutorialsClosed;  // these steps have to leave the screen, or all if it is null

  // Ids that the document lacks are never done, open, ready, repeatable or persistent.

  bool IsChapterDone(std::string_view id) const;
  bool IsStepDone(std::string_view id) const;
  bool IsStepPersistent(std::string_view id) const;
  /// Neither it nor its chapter is done.
  bool IsStepOpen(std::string_view id) const;
  bool IsStepReadyToStart(std::string_view id) const;
  /// Whether the guided first battles are over. For whoever has won the first campaign, they are.
  bool IsCombatTrainingDone() const { return tutorial_ && IsChapterDone(tutorial_->scombattrainingchapter()); }

  /// Lets the repeatable ones among the steps run again.
  void ResetIsDoneIfRepeatable(const std::vector<std::string>& stepIds);
  void OnStepDone(const std::string& id);
  void CloseActiveTutorials(const StepIds* specificStepIds) { ActiveTutorialsClosed.Raise(specificStepIds); }
  void MarkAllChaptersDone();

  /// While the player is led back to the main menu, only the steps that do so are shown.
  bool IsReturningToMainMenu() const { return isReturningToMainMenu_; }
  void ReturnToMainMenu() { isReturningToMainMenu_ = true; }
  /// How firmly the player is led back.
  client::TutorialData::ReturnToMainType ReturnType() const { return returnType_; }

  /// Null if there is none.
  const Tip* GetTipById(std::string_view id) const;

 private:
  struct ChapterState {
    const Chapter* Data;
    StepIds Steps = {};
    bool IsDone = false;
  };
  struct StepState {
    const Step* Data;
    size_t ChapterIndex;
    bool IsDone = false;
  };

  void Update();
  void IndexDocument();
  void ReadRecord();
  void Migrate(const std::string& version);
  /// Whether the player's progress shows that the chapter is done. So neither a crash after a siege nor an older
  /// account makes anyone repeat it.
  bool IsProven(const Chapter& chapter) const;
  /// Sends only what has changed. The server may answer a change with all entries, which comes back here.
  void SaveRecord();

  ChapterState* FindChapter(std::string_view id);
  const StepState* FindStep(std::string_view id) const;
  void CompleteChapter(ChapterState& chapter, bool restart);
  /// Together with the chapters that this one names.
  void MarkChapterDone(ChapterState& chapter);
  void MarkChapterSteps(const ChapterState& chapter, bool isDone);
  void SendEvent(std::string_view name, const Chapter& chapter, ReportProperties properties = {}) const;

  Ref<PlayerDataService> player_;
  std::shared_ptr<const client::TutorialData> tutorial_;  // null until the player's state is there
  std::vector<ChapterState> chapters_;                    // in the document's order
  std::map<std::string, StepState, std::less<>> steps_;
  client::TutorialData::ReturnToMainType returnType_{};
  bool isReturningToMainMenu_ = false;
  Shared<dtos::account::ClientData> readClientData_;
  std::map<std::string, std::string, std::less<>> savedEntries_ = {{STORAGE_KEY, ""}, {TUTORIAL_VERSION_KEY, ""}};
};

}  // namespace game

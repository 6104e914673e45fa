#include "client/menus/tutorial/menu_object_finders.h"
#include "client/menus/tutorial/tutorial_launcher.h"
#include "client/platform/analytics_service.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"
#include "schemas/protocol/analytics.pb.h"
#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using Ids = std::vector<std::string>;

constexpr char COURSE[] = R"(
sCombatTrainingChapter: training
sReturnToMainMenuChapter: way_back
tutorialChapters:
- id: hello
  returnToMainMenu: Forced
  chaptersToMarkDone: [training]
  tutorialSteps:
  - {id: beside, isPersistent: true}
  - {id: tap, analytics_id: tapped}
  - {id: last, completeType: MarkChapterDone}
- {id: training, chaptersToMarkDone: [hello]}
- id: more
  doneWithSiege: second
  returnToMainMenu: Guided
  tutorialSteps: [{id: again, isRepeatable: true}, {id: over, completeType: MarkChapterDone}]
- {id: way_back, tutorialSteps: [{id: home, completeType: RestartChapter}]}
)";

constexpr char STEPS_SCREEN[] = R"(
RectTransform: {}
Canvas: {}
/Back: {RectTransform: {}}
/Tutorial:
  TutorialLauncher: {}
  /A: {TutorialStep: {stepID: beside}}
  /B: {TutorialStep: {stepID: tap}}
  /C: {TutorialStep: {stepID: last}}
  /D: {TutorialStep: {stepID: again}}
  /E:
    TutorialStep: {stepID: home}
    TutorialRequirementReturnToMain: {}
    TutorialBehaviourReturnToMainTooltip: {target: Back, tooltipTemplate: words.yaml}
  /F: {TutorialStep: {stepID: unknown}}
)";

constexpr char PROGRESS[] = R"(
TutorialProgress: {progressChapters: [hello, more], progressText: Count, progressFill: Fill}
/Count: {RectTransform: {}, Label: {}}
/Fill: {RectTransform: {}, Image: {type: Filled}}
)";

class TutorialStepsTest : public testing::Test {
 protected:
  /// The player logs in, and has these entries in the client data.
  void LogIn(const std::string& clientData = "", int campaign = 0) {
    takenRequests_ = 0;
    GameData data = server::SmallGame();
    for (const Document& document : data.AllDocuments()) {
      if (document.Content->ByteSizeLong() > 0)
        app_.Host.Files[document.FileName()] = document.Content->SerializeAsString();
    }
    app_.Host.Files["tutorial.config"] = server::FromYaml<client::TutorialData>(COURSE).SerializeAsString();
    ASSERT_TRUE(app_.LoadContent());
    Push<dtos::inventory::EventProgress>(msgtypes::EventProgress);
    PushProgress(campaign, -1);
    Push<dtos::inventory::WalletBalance>(msgtypes::WalletBalance);
    Push<dtos::inventory::Units>(msgtypes::Units);
    Push<dtos::inventory::Armies>(msgtypes::Armies);
    PushForges();
    Push<dtos::inventory::ProgressKeys>(msgtypes::ProgressKeys);
    PushClientData(clientData);
    app_.Frames(1);
  }
  static void PushProgress(int campaign, int highestSiege) {
    Push<dtos::inventory::CampaignProgress>(
        msgtypes::CampaignProgress,
        fmt::format("unlockedCampaigns: [{{id: {}, Difficulties: {{0: {{highestPlayedZoziz: {}}}}}}}]", campaign,
                    highestSiege));
  }
  static void PushForges() { Push<dtos::inventory::Forges>(msgtypes::Forges); }
  static void PushClientData(const std::string& entries) {
    Push<dtos::account::ClientData>(msgtypes::ClientData, "data: {" + entries + "}");
  }

  void OpenScreen() {
    screen_ = app_.Spawn("screen.yaml");
    app_.Frames(1);
  }
  Ids Shown() {
    Ids ids;
    for (const auto& step : screen_->GetComponentsInChildren<TutorialStep>()) {
      if (step->IsActiveOnscreen()) ids.push_back(step->StepID());
    }
    return ids;
  }
  void Complete(const std::string& id) {
    for (const auto& step : screen_->GetComponentsInChildren<TutorialStep>()) {
      if (step->StepID() == id) return step->Complete();
    }
  }
  static TutorialService& Tutorial() { return Services::Get<TutorialService>(); }

  /// What the client has stored since the last call.
  Ids TakeSaved() {
    const std::vector<const NetworkMessage*> requests = OfflineConnection::Get().UnacknowledgedRequests();
    Ids saved;
    for (; takenRequests_ < requests.size(); ++takenRequests_) {
      if (requests[takenRequests_]->msgType != msgtypes::ClientDataSet) continue;
      const auto& entry = requests[takenRequests_]->As<dtos::account::ClientDataSet>();
      if (entry.key().find("utorial") != std::string::npos) saved.push_back(entry.key() + "=" + entry.value());
    }
    return saved;
  }

  void Register(const Registries& registries) {
    OfflineConnection::Register(registries);
    registries.Factories.Add<AnalyticsService>([this] {
      return MakeOwned<AnalyticsService>([this](const dtos::analytics::Events& batch) {
        reports_.push_back(batch.events(0).ShortDebugString());
        return true;
      });
    });
  }

  Ids reports_;
  ContentApp app_{{{"screen.yaml", STEPS_SCREEN},
                   {"progress.yaml", PROGRESS},
                   {"words.yaml", "{RectTransform: {}, Tooltip: {tooltipTemplate: body.yaml}}"},
                   {"body.yaml", "{RectTransform: {}, TooltipContent: {}}"}},
                  [this](AppOptions& options) {
                    options.Classes = {};  // the client brings those of the content itself
                    SetUpClient(options, [this](const Registries& all) { Register(all); });
                  }};
  Ref<SceneObject> screen_;

 private:
  size_t takenRequests_ = 0;
};

TEST_F(TutorialStepsTest, LeadThroughTheCourseAndBackToTheMenu) {
  LogIn();
  OpenScreen();
  EXPECT_THAT(TakeSaved(), ElementsAre("tutorialVersion=3"));
  EXPECT_THAT(Shown(), ElementsAre("beside", "tap"));
  Complete("tap");
  EXPECT_THAT(Shown(), ElementsAre("beside", "last"));
  EXPECT_THAT(reports_, ElementsAre(AllOf(HasSubstr("tutorial_step_completed"), HasSubstr("tapped"))));

  Complete("last");
  EXPECT_THAT(TakeSaved(), ElementsAre("completedTutorials=hello,training"));
  EXPECT_TRUE(Tutorial().IsCombatTrainingDone());
  EXPECT_EQ(Tutorial().ReturnType(), client::TutorialData::Forced);
  EXPECT_THAT(Shown(), ElementsAre("home"));
  const Ref<SceneObject> dark = screen_->FindChild("TooltipInputBlock/DarkenGraphics");
  EXPECT_TRUE(dark) << "the player has to go back";
  Complete("home");
  EXPECT_FALSE(dark);
  EXPECT_FALSE(Tutorial().IsReturningToMainMenu());
  EXPECT_THAT(Shown(), ElementsAre("again"));

  Complete("again");
  EXPECT_THAT(Shown(), IsEmpty());
  PushForges();
  app_.Frames(1);
  EXPECT_THAT(Shown(), ElementsAre("again"));

  PushClientData("completedTutorials: 'hello,training', tutorialVersion: '3'");
  app_.Frames(1);
  EXPECT_THAT(TakeSaved(), IsEmpty());
  EXPECT_THAT(Shown(), ElementsAre("again"));

  PushProgress(0, 1);
  app_.Frames(1);
  EXPECT_THAT(TakeSaved(), ElementsAre("completedTutorials=hello,training,more"));
  EXPECT_THAT(Shown(), IsEmpty()) << "nobody has to go back for what they know";
}

TEST_F(TutorialStepsTest, AScreenThatClosesStartsNoFurtherStep) {
  LogIn();
  OpenScreen();
  const Ref<TutorialLauncher> launcher = screen_->GetComponentInChildren<TutorialLauncher>();
  launcher->OnPlayingUITransition(0.5f, OpenState::Closing);
  EXPECT_FALSE(launcher);
  Tutorial().OnStepDone("tap");
  EXPECT_THAT(app_.TakeErrors(), IsEmpty());

  Tutorial().TutorialsActive = false;
  OpenScreen();
  EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(TutorialStepsTest, TheProgressAddsWhatWasDoneSinceThePlayerLastSawIt) {
  LogIn();
  Ref<SceneObject> progress = app_.Spawn("progress.yaml");
  const auto countAfter = [&](double seconds) {
    app_.Frames(2, seconds / 2);
    return progress->GetComponentInChildren<Label>()->Text();
  };
  EXPECT_EQ(countAfter(0.1), "0/2");
  Tutorial().OnStepDone("last");
  EXPECT_EQ(countAfter(0.1), "0/2");
  EXPECT_EQ(countAfter(2), "1/2");

  progress->DestroyImmediate();
  PushProgress(0, 1);
  progress = app_.Spawn("progress.yaml");
  app_.Frames(2);
  const Image& fill = *progress->GetComponentInChildren<Image>();
  EXPECT_LT(fill.FillAmount(), 0.6f);
  app_.Frames(2, 1);
  EXPECT_EQ(fill.FillAmount(), 1);
}

TEST_F(TutorialStepsTest, TheRecordOfEachAccountIsUnderstood) {
  struct Case {
    const char* ClientData;
    int Campaign;
    const char* Done;
    Ids Saved;
  };
  const Case cases[] = {
      {"", 0, "", {"tutorialVersion=3"}},
      {"", 2, "hello,training", {"completedTutorials=hello,training", "tutorialVersion=3"}},
      {"completedTutorials: 'hello,,training', tutorialVersion: '3'",
       0,
       "hello,training",
       {"completedTutorials=hello,training"}},
      {"completedTutorials: 'more,removed', tutorialVersion: '3'", 0, "more", {"completedTutorials=more"}},
      {"completedTutorials: 'more'", 0, "", {"completedTutorials=", "tutorialVersion=3"}},
      {"completedTutorials: 'more'",
       1,
       "hello,training,more",
       {"completedTutorials=hello,training,more", "tutorialVersion=3"}},
      {"completedTutorials: 'more', tutorialVersion: '4'", 0, "more", {"tutorialVersion=3"}},
      {"completedTutorials: 'more', tutorialVersion: 'x'", 0, "", {"completedTutorials=", "tutorialVersion=3"}},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.ClientData);
    Services::ResetAll();
    LogIn(each.ClientData, each.Campaign);
    Ids done;
    for (const char* id : {"hello", "training", "more"}) {
      if (Tutorial().IsChapterDone(id)) done.push_back(id);
    }
    EXPECT_EQ(fmt::format("{}", fmt::join(done, ",")), each.Done);
    EXPECT_EQ(TakeSaved(), each.Saved);
  }
}

}  // namespace
}  // namespace game

#include "client/toolkit/effects/animated_visibility.h"
#include "client/toolkit/effects/menu_transition_controller.h"
#include "engine/scene/instantiate.h"
#include "tests/client/toolkit/page_app.h"

namespace game {
namespace {

class TransitionRecorder final : public SceneComponent, public IUITransitionListener {
 public:
  void OnPlayingUITransition(float, OpenState state) override {
    if (Played.empty() || Played.back() != state) Played.push_back(state);
  }
  void OnTransitionStateChanged(OpenState state) override { Changed.push_back(state); }

  std::vector<OpenState> Played, Changed;
};

class SlowPart final : public SceneComponent, public IPreparedPart {
 public:
  bool IsPrepared() const override { return IsLoaded; }

  bool IsLoaded = false;
};

/// The panel opens in half a second, and closes in one.
class MenuTransitionTest : public testing::Test {
 protected:
  void Spawn(const std::string& name = "Prompt") {
    panel_ = Instantiate(app_.Find(name), name == "Screen" ? nullptr : app_.Root.Get());
    recorder_ = panel_->AddComponent<TransitionRecorder>();
    panel_->SetActive(true);
    controller_ = panel_->GetComponent<MenuTransitionController>();
    group_ = panel_->GetComponent<CanvasGroup>();
  }

  PageApp app_{R"(
/Prompt: &panel
  active: false
  RectTransform: {scale: 2}
  GraphicRaycaster: {}
  CanvasGroup: {}
  MenuTransitionController: {transitionPreset: other.yaml}
  /Part: {RectTransform: {position: [5, 0]}, GenericSubTransition: {transitionPreset: other.yaml}}
/Screen: {<<: *panel, Canvas: {}}
/Delayed: {<<: *panel, MenuTransitionController: {transitionPreset: other.yaml, startDelay: 0.3}}
)",
               "TransitionPreset: {begin: {speed: 2, positionY: 10}, end: {opacity: {linear: [1, 0]}}}"};
  Ref<SceneObject> panel_;
  Ref<MenuTransitionController> controller_;
  Ref<CanvasGroup> group_;
  Ref<TransitionRecorder> recorder_;
};

TEST_F(MenuTransitionTest, OpensInUnscaledTimeAndTakesInputOnlyThen) {
  Time().SetTimeScale(0);
  Spawn();
  EXPECT_EQ(group_->Alpha(), 0);
  app_.Frames(2, 5);
  EXPECT_FLOAT_EQ(group_->Alpha(), 0.4f);
  EXPECT_THAT(panel_->GetTransform().LocalScale(), IsNear(Vector3(0.8f)));
  EXPECT_THAT(panel_->FindChild("Part")->GetTransform().LocalPosition(), IsNear(Vector3(5, 20, 0)));
  EXPECT_FALSE(group_->BlocksRaycasts());
  app_.Frames(20);
  EXPECT_TRUE(controller_->IsOpened() && group_->BlocksRaycasts());
}

TEST_F(MenuTransitionTest, DestroysItsCompanionsAtOnceAndItselfAfterTheFade) {
  Spawn();
  const Ref<SceneObject> companion = SceneObject::Create("Companion");
  controller_->AddObjectToDestroyWhenClosing(companion);
  app_.Frames(30);
  controller_->DestroyAfterTransition();
  app_.Frames(25);
  EXPECT_FALSE(companion);
  EXPECT_NEAR(group_->Alpha(), 0.5, 0.001);
  app_.Frames(27);
  EXPECT_FALSE(panel_);
}

TEST_F(MenuTransitionTest, TheOldScreenStaysUntilTheNewOneIsPrepared) {
  Spawn("Screen");
  app_.Frames(30);
  const Ref<SceneObject> old = panel_;
  ASSERT_TRUE(controller_->IsOpened());
  controller_->DestroyAfterTransition();
  Spawn("Screen");
  const Ref<SlowPart> part = panel_->AddComponent<SlowPart>();
  app_.Frames(60, 0.2);  // on a slow device
  EXPECT_EQ(old->GetComponent<CanvasGroup>()->Alpha(), 1);
  EXPECT_EQ(group_->Alpha(), 0);
  part->IsLoaded = true;
  app_.Frames(60);
  EXPECT_TRUE(controller_->IsOpened());
  EXPECT_FALSE(old);
}

TEST_F(MenuTransitionTest, APartThatNeverGetsReadyKeepsTheScreenAwayOnlyForAWhile) {
  Spawn("Screen");
  panel_->AddComponent<SlowPart>();
  app_.Frames(180);
  EXPECT_TRUE(controller_->IsOpened());
}

TEST_F(MenuTransitionTest, APanelThatIsKeptTakesInputWhenItOpensAgain) {
  using enum OpenState;
  Spawn();
  app_.Frames(30);
  controller_->Close(false);
  EXPECT_FALSE(panel_->GetComponent<GraphicRaycaster>()->IsEnabled());
  app_.Frames(60);
  controller_->Open();
  EXPECT_TRUE(panel_->GetComponent<GraphicRaycaster>()->IsEnabled());
  EXPECT_THAT(recorder_->Played, testing::ElementsAre(Idle, Opening, Opened, Closing, Closed, Opening));
  EXPECT_THAT(recorder_->Changed, testing::ElementsAre(Opening, Closing, Opening));
}

TEST_F(MenuTransitionTest, ClosingDuringTheStartDelayKeepsItClosed) {
  Spawn("Delayed");
  app_.Frames(5);
  controller_->Close(false);
  app_.Frames(50);
  EXPECT_EQ(group_->Alpha(), 0);
}

TEST_F(MenuTransitionTest, APanelThatCantFadeIsDestroyedAnyway) {
  for (const bool hasStarted : {false, true}) {
    Spawn();
    if (hasStarted) {
      app_.Frames(30);
      panel_->SetActive(false);
    }
    controller_->DestroyAfterTransition();
    app_.Frames(1);
    EXPECT_FALSE(panel_) << hasStarted;
  }
}

TEST(AnimatedVisibilityTest, TakesItsTimeAndCallsOnlyTheLastCallback) {
  PageApp app("/Hint: {CanvasGroup: {}, Animator: {controller: kit/transitions/fade.yaml}, AnimatedVisibility: {}}");
  AnimatedVisibility& hint = app.Get<AnimatedVisibility>("Hint");
  const CanvasGroup& group = app.Get<CanvasGroup>("Hint");
  std::vector<bool> done;
  const auto record = [&](bool isVisible) { done.push_back(isVisible); };

  hint.Show(true, 0.5f, 1, record);
  app.Frames(49);
  EXPECT_EQ(group.Alpha(), 0);
  app.Frames(13);
  EXPECT_NEAR(group.Alpha(), 0.5, 0.05);
  EXPECT_TRUE(hint.IsChanging());
  app.Frames(13);
  EXPECT_TRUE(hint.IsVisible() && !hint.IsChanging());

  hint.Show(true, 0.1f, 0, record);
  hint.Show(false, 0, 0, record);  // stands for one second
  app.Frames(49);
  EXPECT_THAT(done, testing::ElementsAre(true));
  app.Frames(1);
  EXPECT_THAT(done, testing::ElementsAre(true, false));
}

}  // namespace
}  // namespace game

#include "client/menus/unused/buttons.h"
#include "client/menus/widgets/menu_buttons.h"
#include "client/menus/widgets/platform_widgets.h"
#include "client/menus/widgets/teaser_box.h"
#include "client/menus/widgets/tip_display.h"
#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/autoplay/scripted_player.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr char MENU_WIDGETS[] = R"(
use: kit/screen.yaml
/Teaser:
  RectTransform: {position: [0, 200], size: [600, 200]}
  Image: {}
  Animator: {controller: slide.yaml}
  TeaserBox: {banners: [banner.yaml, banner.yaml, banner.yaml], currentBannerTransform: Now, nextBannerTransform: Next}
  /Now: {RectTransform: {}}
  /Next: {RectTransform: {}}
/Lockable:
  RectTransform: {position: [-300, -200], size: 100}
  Image: {}
  Animator: {controller: lock.yaml}
  LockableButton: {}
/Mode:
  RectTransform: {position: [300, -200], size: 100}
  Image: {}
  Button: {}
  Animator: {}
  ClosedMode: {lockedTooltip: Why}
  /Why: {RectTransform: {size: 0}, Tooltip: {}}
/Help:
  use: kit/button_blue.yaml
  ButtonOpenPopup: {eventName: Explain, popupTitleTerm: quit_title, popupMessageTerm: quit_message}
  LinkIsActive: {target: Shadow}
  ButtonNotificationDisplay: {number: Count, graphics: Badge}
  /Badge: {use: kit/badge.yaml}
/Shadow: {RectTransform: {}}
/Links:
  RectTransform: {position: [0, -200], size: 100}
  Image: {}
  Button: {onClick: [Manual.DoOpenUrl]}
  TeaserBoxBanner: {prioritizedLinks: ["", news]}
  /Manual: {OpenUrl: {Url: manual}}
  /Welcome: {OpenUrl: {Url: welcome, Type: OnStart}}
  /Farewell: {OpenUrl: {Url: farewell, Type: OnDestroy}}
/Tip: {use: kit/labels/text.yaml, active: false, TipDisplay: {}}
)";

class ClosedMode final : public GameModeButton {
  std::string EnterOutputEvent() const override { return "Enter"; }
  std::optional<std::string> IsLocked() const override { return "common_notice"; }
};

class MenuWidgetsTest : public testing::Test {
 protected:
  MenuWidgetsTest() { player_.WaitUntilUsable("Lockable"); }

  template <class T>
  T& Find() {
    return *CurrentScene().FindComponents<TeaserBox>().at(0)->Owner().Parent()->GetComponentInChildren<T>(
        Inactive::Include);
  }

  ClientApp app_{
      {{"widgets.yaml", MENU_WIDGETS},
       {"banner.yaml", "RectTransform: {}"},
       {"slide.yaml", R"(
AnimatorController:
  states: {Rest: , Slide: {length: 0.3, events: [[0.3, OnTransitionComplete]]}}
  transitions: [{to: Slide, trigger: fromLeft}, {to: Slide, trigger: fromRight}])"},
       {"lock.yaml", R"(
AnimatorController:
  states: {Open: {behaviours: [ButtonUnlockState]}, Shut: {behaviours: [ButtonLockedState]}}
  transitions: [{to: Shut, when: Locked}, {to: Open}])"}},
      {.Drawing = Draws::Never, .Register = [](const Registries& all) { all.Classes.Register<ClosedMode>(); }}};
  FlowLayer& layer_ = app_.StartFlow(
      "test: {Start: {do: [screen: widgets.yaml], on: {Enter: close, Explain: Popup}}, Popup: {push: message}}");
  ScriptedPlayer player_{*app_};
};

TEST_F(MenuWidgetsTest, ATeaserTurnsOnceForEachSwipeAndByItself) {
  TeaserBox& teaser = Find<TeaserBox>();
  const int first = teaser.CurrentIndex();
  const Vector2 middle = player_.Locate("Teaser");
  const auto swipe = [&](float distance) {
    player_.Drag(middle, middle + Vector2(distance, 0), 1);
    player_.Wait(0.5);
    return (teaser.CurrentIndex() - first + 3) % 3;
  };
  EXPECT_EQ(swipe(39), 0);
  EXPECT_EQ(swipe(280), 2);
  EXPECT_EQ(swipe(-280), 0);
  player_.Wait(10);
  EXPECT_EQ(teaser.CurrentIndex(), (first + 1) % 3);
  EXPECT_EQ(teaser.Owner().FindChild("Now")->Children().size(), 1);
  EXPECT_EQ(teaser.Owner().FindChild("Next")->Children().size(), 0);
}

TEST_F(MenuWidgetsTest, AnAnimatedButtonFollowsTheFingerUnlessItIsLocked) {
  LockableButton& button = Find<LockableButton>();
  const Ref<Animator> animator = button.GetComponent<Animator>();
  const Vector2 middle = player_.Locate("Lockable");
  std::vector<bool> pressed;
  player_.Press(middle);
  for (const Vector2 place : {middle, Vector2(5), middle}) {
    player_.MoveTo(place);
    pressed.push_back(animator->GetBool("Pressed"));
  }
  player_.Release();
  pressed.push_back(animator->GetBool("Pressed"));
  EXPECT_THAT(pressed, ElementsAre(true, false, true, false));

  button.SetLocked(true);
  player_.Press(middle);
  EXPECT_FALSE(animator->GetBool("Pressed"));
  animator->SetBool("Locked", false);
  player_.Wait(0.1);
  EXPECT_TRUE(button.IsInteractable());
}

TEST_F(MenuWidgetsTest, ALockedModeCantBeEnteredEvenIfItsAnimatorLags) {
  player_.Tap("Mode");
  EXPECT_TRUE(app_->IsRunning());
}

TEST_F(MenuWidgetsTest, AButtonShowsItsCountOpensItsPopupAndTakesItsLinkedObjectAlong) {
  ButtonNotificationDisplay& badge = Find<ButtonNotificationDisplay>();
  badge.SetData(1234);
  player_.WaitFor(OnScreen::Text("1,234"));
  badge.SetData(0);
  EXPECT_FALSE(player_.Sees("Badge"));

  player_.Tap("Help");
  player_.WaitFor(OnScreen::Text("Your progress is saved."));
  badge.Owner().SetActive(false);
  EXPECT_FALSE(badge.Owner().Parent()->FindChild("Shadow")->IsActive());
}

TEST_F(MenuWidgetsTest, EachLinkOpensAtItsOwnMoment) {
  SystemStandIn& system = app_->GetDevice().StandIns().System;
  EXPECT_THAT(system.Calls(), ElementsAre("OpenLink(welcome)"));
  system.ClearCalls();
  player_.Tap("Links");
  EXPECT_THAT(system.Calls(), testing::UnorderedElementsAre("OpenLink(manual)", "OpenLink(news)"));
  system.ClearCalls();
  player_.Find("Links")->Destroy();
  player_.Wait(0.1);
  EXPECT_THAT(system.Calls(), ElementsAre("OpenLink(farewell)"));
}

TEST_F(MenuWidgetsTest, TipsFollowEachOtherAndStartOver) {
  TipDisplay& tip = Find<TipDisplay>();
  std::vector<std::string> terms;
  do {
    tip.Owner().SetActive(true);
    terms.push_back(tip.GetComponent<DynamicLocalize>()->GetTerm());
    tip.Owner().SetActive(false);
  } while (terms.size() < 100 && (terms.size() == 1 || terms.back() != terms.front()));
  ASSERT_THAT(terms.size(), testing::AllOf(testing::Gt(2), testing::Lt(100)));
  EXPECT_EQ(terms[1], "Tips/tip_generic_1");
}

}  // namespace
}  // namespace game

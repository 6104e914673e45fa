/*
 * Checks two small parts of the HUD in a test match without graphics, each built from a tiny
 * inline asset. The blockers get the match through a data channel and keep the view's selection
 * from changing while their objects are active. The bar is given a view item and fills between the
 * begin and end times of that unit's activation.
 */
#include "client/battle/hud/activating_display.h"
#include "client/flow/screen_parts.h"
#include "engine/canvas/image.h"
#include "simulation/navigation/activation_delay_component.h"
#include "tests/client/battle/test_match.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

// The match is an optional so that it can be built after ShowNoGraphics. It uses the app, which is
// declared first and therefore destroyed last.
class SmallHudPartsTest : public testing::Test {
 protected:
  SmallHudPartsTest() {
    ShowNoGraphics();
    match_.emplace(app_);
  }

  ClientApp app_{{{"blockers.yaml", "{/Select: {SelectBlocker: {}}, /Deselect: {DeselectBlocker: {}}}"},
                  {"bar.yaml", "{RectTransform: {}, Image: {}, ActivatingDisplay: {activatingBar: .}}"}},
                 {.Drawing = Draws::Never}};
  std::optional<TestMatch> match_;
};

TEST_F(SmallHudPartsTest, BlockersLockTheSelectionWhileTheyAreShown) {
  const std::string id = match_->Spawn("warden", 0, {0, 0, -10});
  match_->Play(1);
  GameView& view = match_->View();
  const Ref<SceneObject> screen = app_.Spawn("blockers.yaml");
  const auto data = std::make_shared<DataChannel>(DataChannel{{GAME, &match_->Game()}});
  for (const auto& part : screen->GetComponentsInChildren<IDataInteractor>()) part->RegisterDataChannel(data);

  view.SelectItem(&match_->Item(id));
  EXPECT_FALSE(view.SelectedItem());
  // With Select off and Deselect still on, an item can be chosen but not let go.
  screen->FindChild("Select")->SetActive(false);
  view.SelectItem(&match_->Item(id));
  view.DeselectItem();
  EXPECT_TRUE(view.SelectedItem());
  screen->SetActive(false);
  view.DeselectItem();
  EXPECT_FALSE(view.SelectedItem());
}

TEST_F(SmallHudPartsTest, TheBarFillsWhileAUnitActivates) {
  match_->Play(1);
  const std::string id = match_->Spawn("wisp", 0, {0, 0, -30});
  match_->Play(0.6);
  GameViewItem* item = &match_->Item(id);
  const auto* delay = item->GetComponent<ActivationDelayComponent>();
  ASSERT_TRUE(delay);
  EXPECT_GT(delay->BeginActivatingTime(), 0);
  // The fill should be half at the middle of the two times: 2 for an activation from 1 to 3. The
  // time already played is subtracted below, because Play takes a duration.
  const Fixed halfway = (delay->BeginActivatingTime() + delay->EndActivatingTime()) / 2;

  const Ref<SceneObject> bar = app_.Spawn("bar.yaml");
  bar->GetComponent<ActivatingDisplay>()->SetViewItem(item);
  match_->Play(static_cast<float>(halfway - match_->View().Time()));
  EXPECT_NEAR(bar->GetComponent<Image>()->FillAmount(), 0.5, 0.05);
}

}  // namespace
}  // namespace game

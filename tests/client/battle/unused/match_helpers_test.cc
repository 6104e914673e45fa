#include "client/battle/steps/game_flow_behaviour.h"
#include "client/toolkit/buttons/button_facade.h"
#include "tests/client/battle/test_match.h"

namespace game {
namespace {

TEST(MatchHelpers, ThePauseButtonWorksOnlyWhileTheMatchRuns) {
  ClientApp app({{"button.yaml", "{RectTransform: {}, Button: {}, ButtonFacade: {}, PauseGameButton: {}}"}},
                {.Drawing = Draws::Never});
  ShowNoGraphics();
  const FlowLayer& layer = app.StartFlow("test: {Start: {}}");
  const Ref<SceneObject> button = SpawnAsScreen(app, "button.yaml", layer.GetDataChannel());
  button->GetComponent<IEventSender>()->RegisterEventChannel(layer.GetEventChannel());
  int pauses = 0;
  layer.GetEventChannel()->EventFired.Subscribe(
      &app, [&](const std::string& name, const EventData&) { pauses += name == "Pause"; });
  const auto click = [&] { button->GetComponent<ButtonFacade>()->OnClick.Raise(); };

  click();
  const TestMatch match(app, {.Battle = "start_1"});
  layer.GetDataChannel()->Set(GAME, &match.Game());
  click();
  match.Give(core::ForfeitCommand());
  match.Play(1);
  click();
  EXPECT_EQ(pauses, 1);
}

TEST(MatchHelpers, PausersHoldTheMatchUntilTheLastIsGone) {
  ClientApp app({{"panel.yaml", "GamePauser: {}"}}, {.Drawing = Draws::Never});
  ShowNoGraphics();
  const FlowLayer& layer = app.StartFlow("test: {Start: {on: {Play: Playing}}, Playing: {do: [GameFlowBehaviour]}}");
  const std::shared_ptr<DataChannel> channel = layer.GetDataChannel();
  const Ref<SceneObject> panels[] = {SpawnAsScreen(app, "panel.yaml", channel),
                                     SpawnAsScreen(app, "panel.yaml", channel)};
  layer.GetEventChannel()->SendEvent("Play");
  app.Frames(1);
  panels[0]->SetActive(false);
  EXPECT_TRUE(channel->Get(GAME_FLOW)->Pause());
  panels[1]->SetActive(false);
  EXPECT_FALSE(channel->Get(GAME_FLOW)->Pause());
}

}  // namespace
}  // namespace game

#include "client/player/flow_steps/server_step.h"

#include "client/flow/flow_behaviours.h"
#include "client/player/data/player_data_service.h"
#include "engine/autoplay/scripted_player.h"
#include "schemas/client/flow/basic_behaviours.pb.h"
#include "schemas/protocol/account.pb.h"
#include "tests/client/online_client.h"

namespace game {
namespace {

using dtos::account::ChangeNameFailed;

/// Asks for the name that it gets as its input. It borrows a message without settings.
class RenameStep final : public FlowBehaviourOf<::SkipHistoryFlowBehaviour, ServerStep> {
 public:
  void ReceiveInput(const std::string& input, const EventData& data) override {
    if (input == CONFIRMED_EVENT) return ServerStep::ReceiveInput(input, data);
    dtos::account::Name wish;
    wish.set_name(input);
    Start(
        {.QuestionTitle = "rename_title",
         .QuestionMessage = "rename_hint",
         .Variables = {},
         .Ask =
             [wish](ServerRequest& request) { request.Ask(msgtypes::ChangeName, wish, {msgtypes::ChangeNameFailed}); },
         .GetFailure =
             [](const ServerRequest& request) {
               return request.Answer<ChangeNameFailed>() ? "rename_error_profanity" : "";
             },
         .FailureTitle = "rename_error_title",
         .DoneEvent = "Renamed"});
  }
};

constexpr char FLOW[] = R"(
test:
  Start: {on: {Main-Start: Screen, Polite: Rename/Ashkeeper, Rude: Rename/Shithead}}
  Screen: {}
  Rename:
    additive: true
    do: [SkipHistoryFlowBehaviour]
    on: {Confirm: Question, Spinner: Busy, SpinnerClose: Busy/Close, Failed: Error, Renamed: Done}
  Question: {push: confirmation, on: {P_Confirmed: Rename/Confirmed}}
  Busy: {push: spinner}
  Error: {push: message}
  Done: {}
)";

TEST(ServerStepTest, AsksThePlayerAndThenTheServerAndTellsHowItWent) {
  OnlineGame game;
  OnlineClient& client =
      game.AddClient({.Drawing = Draws::Never, .Register = [](const Registries& all) { all.Flow.Add<RenameStep>(); }});
  ASSERT_TRUE(client.LogIn());
  FlowLayer& layer = client.Use().StartFlow(FLOW);
  ScriptedPlayer player(*client.Use(), [&](double seconds) { game.Step(seconds); });
  const auto nameOnServer = [&] { return game.Server.GetAccount(client.Get<PlayerDataService>().PlayerID()).name(); };
  const std::string name = nameOnServer();

  layer.GetEventChannel()->SendEvent("Rude");
  player.WaitUntilUsable("Cancel");
  player.Tap("Cancel");
  player.Wait(1);
  EXPECT_EQ(client.Network->Wires.size(), 1u);

  layer.GetEventChannel()->SendEvent("Rude");
  player.WaitUntilUsable("Confirm");
  player.Tap("Confirm");
  player.WaitFor(OnScreen::Text("This name contains a word that isn't allowed."));
  EXPECT_EQ(nameOnServer(), name);
  player.WaitUntilUsable("Confirm");
  player.Tap("Confirm");

  layer.GetEventChannel()->SendEvent("Polite");
  player.WaitUntilUsable("Confirm");
  client.Network->IsOffline = true;
  client.CutLinks();
  player.Tap("Confirm");
  player.WaitFor("Spinner");
  client.Network->IsOffline = false;
  player.WaitUntil("it is done", [&] { return layer.History().back() == "Done"; });
  player.WaitUntilGone("Spinner");
  EXPECT_EQ(nameOnServer(), "Ashkeeper");
}

}  // namespace
}  // namespace game

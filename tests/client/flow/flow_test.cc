#include "client/flow/behavioured_flow_node.h"
#include "client/flow/behaviours/deeplink_behaviours.h"
#include "client/flow/behaviours/layer_behaviours.h"
#include "client/platform/notifications/notification_service.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/device/phone_stand_ins.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

constexpr DataKey<int> GOLD{"gold"};

struct Diary {
  std::vector<std::string> Lines;
};

/// Writes down its calls. It borrows a message: the first text is its name, and it sends the second at each input.
class Witness final : public FlowBehaviourOf<::AdditionalOutputsFlowBehaviour> {
 public:
  void Initialize() override { Note(dataChannel_->Get(DataKey<bool>{"flag"}) ? "starts flagged" : "starts"); }
  void ReceiveInput(const std::string& input, const EventData& data) override {
    Note(data->Has(GOLD.ID) ? fmt::format("gets {} with {}", input, data->Get(GOLD)) : "gets " + input);
    if (settings_.outputevents_size() > 1) SendEvent(settings_.outputevents(1));
  }
  void Deactivate() override { Note("is replaced"); }
  void Dispose() override { Note("ends"); }

 private:
  void Note(const std::string& what) {
    App::Current().Global<Diary>().Lines.push_back(settings_.outputevents(0) + " " + what);
  }
};

class FlowTest : public testing::Test {
 protected:
  /// "witness(a, b)" in the source stands for that behaviour.
  void Start(std::string yaml) {
    for (size_t at = yaml.find("witness("); at != yaml.npos; at = yaml.find("witness(")) {
      yaml.replace(yaml.find(')', at), 1, "]}}");
      yaml.replace(at, 8, "{AdditionalOutputsFlowBehaviour: {outputEvents: [");
    }
    layer_ = &app_.StartFlow(yaml);
  }
  /// On the top layer.
  void Send(const std::string& event, std::initializer_list<DataChannelEntry> data = {}) {
    const std::shared_ptr<EventChannel> channel = app_.Flow().Layers().front()->GetEventChannel();
    channel->SendEvent(event, data);
  }
  std::vector<std::string> TakeDiary() { return std::exchange(app_->Global<Diary>().Lines, {}); }
  size_t LayerCount() const { return app_.Flow().Layers().size(); }

  ClientApp app_{{}, {.Drawing = Draws::Never, .Register = [](const Registries& all) { all.Flow.Add<Witness>(); }}};
  Ref<FlowLayer> layer_;
};

constexpr char THREE_SCREENS[] = R"(
test:
  Start: {on: {Main-Start: A, Return: back}}
  A: {do: [witness(A)], on: {Next: B, Detour: Switch}}
  B: {do: [witness(B), backKey: Return], on: {Next: C}}
  C: {do: [backKey: Return, beside: Music]}
  Music: {additive: true, do: [backKey: Return]}
  Switch: {do: [RerouteFlowBehaviour], on: {Reroute: B/Rerouted}}
)";

TEST_F(FlowTest, GoesBackAlongItsHistory) {
  Start(THREE_SCREENS);
  Send("Next");
  Send("Next");
  EXPECT_THAT(layer_->History(), ElementsAre("Start", "A", "B", "C"));
  TakeDiary();
  Send("Return", {{GOLD, 5}});
  EXPECT_THAT(TakeDiary(), ElementsAre("B starts", "B gets Back with 5"));
  EXPECT_THAT(layer_->History(), ElementsAre("Start", "A", "B"));

  const EventData data = std::make_shared<DataChannel>(DataChannel{{POP_CURRENT, true}});
  layer_->GetEventChannel()->SendEvent("Next", data);
  EXPECT_THAT(layer_->History(), ElementsAre("Start", "A", "C"));
  EXPECT_THAT(data->Entries(), IsEmpty());
}

TEST_F(FlowTest, PassesThroughARoutingNodeWithoutATrace) {
  Start(THREE_SCREENS);
  TakeDiary();
  Send("Detour", {{GOLD, 7}});
  EXPECT_THAT(TakeDiary(), ElementsAre("A is replaced", "A ends", "B starts", "B gets Rerouted with 7"));
  EXPECT_THAT(layer_->History(), ElementsAre("Start", "A", "B"));
}

TEST_F(FlowTest, OnePressOfTheBackKeyGoesBackOnce) {
  Start(THREE_SCREENS);
  Send("Next");
  Send("Next");
  ScriptedPlayer(*app_).PressBack();
  EXPECT_THAT(layer_->History(), ElementsAre("Start", "A", "B"));
}

constexpr char POPUP[] = R"(
test:
  Start: {on: {Main-Start: Shop}}
  Shop: {do: [witness(Shop), backKey: Leave], on: {Ask: Question, Dismiss: Question/Close, Leave: Home}}
  Question: {push: question, on: {P_Yes: Home/Bought, P_Again: Question}}
  Home: {do: [witness(Home)], on: {Quit: close}}
question:
  Start: {on: {Input: Popup}}
  Popup: {do: [witness(Popup), backKey: No], on: {Yes: close, No: close, Again: close}}
)";

TEST_F(FlowTest, APopupReportsHowItClosed) {
  Start(POPUP);
  TakeDiary();
  Send("Ask", {{GOLD, 3}});
  app_.Frames(1);
  EXPECT_FALSE(layer_->IsActive());
  Send("Yes", {{GOLD, 4}});
  EXPECT_THAT(TakeDiary(), ElementsAre("Popup starts", "Popup gets Input with 3", "Popup is replaced", "Popup ends",
                                       "Shop is replaced", "Shop ends", "Home starts", "Home gets Bought with 4"));
  EXPECT_EQ(LayerCount(), 1);
  EXPECT_THAT(layer_->History(), ElementsAre("Start", "Shop", "Home"));
}

TEST_F(FlowTest, TheBackKeyClosesOnlyThePopup) {
  Start(POPUP);
  Send("Ask");
  app_.Frames(1);
  ScriptedPlayer(*app_).PressBack();
  EXPECT_EQ(LayerCount(), 1);
  EXPECT_EQ(layer_->History().back(), "Shop");
  EXPECT_EQ(layer_->FindNode("Question"), nullptr);
}

TEST_F(FlowTest, APopupEndsSilentlyWithItsPusher) {
  Start(POPUP);
  for (const char* event : {"Dismiss", "Leave"}) {
    Send("Ask");
    const Ref<FlowLayer> popup = app_.Flow().Layers().front().get();
    std::vector<std::string> heard;
    popup->Closed.Subscribe(&app_, [&](const std::string& name, const EventData&) { heard.push_back(name); });
    layer_->GetEventChannel()->Subscribe("P_pusherClosed", &app_, [](const EventData&) { ADD_FAILURE(); });
    layer_->GetEventChannel()->SendEvent(event);
    EXPECT_THAT(heard, ElementsAre("pusherClosed"));
    EXPECT_EQ(LayerCount(), 1);
  }
}

TEST_F(FlowTest, AnOpenPopupRestartsAndAClosedOneCanOpenAgainAtOnce) {
  Start(POPUP);
  Send("Ask", {{GOLD, 1}});
  layer_->GetEventChannel()->SendEvent("Ask", {{GOLD, 2}});
  EXPECT_THAT(TakeDiary(), testing::Contains("Popup gets Input with 2"));
  ASSERT_EQ(LayerCount(), 2);
  EXPECT_EQ(app_.Flow().Layers().front()->GetDataChannel()->Get(GOLD), 2);
  Send("Again");
  EXPECT_EQ(LayerCount(), 2);
  Send("Yes");
  EXPECT_EQ(layer_->History().back(), "Home");
}

TEST_F(FlowTest, QuitsWhenTheLastLayerCloses) {
  Start(POPUP);
  Send("Leave");
  FlowLayer& layer = *layer_;
  Send("Quit");
  EXPECT_THAT(
      [&] { layer.Update(true); },
      ThrowsMessage<std::logic_error>("[FlowLayer] Update Layer has been closed, layerName: test active: True"));
  app_.Frames(1);
  EXPECT_FALSE(app_->IsRunning());
}

TEST_F(FlowTest, ABehaviourThatRoutesAwayStopsThoseAfterIt) {
  Start(R"(
test:
  Start: {on: {Main-Start: Gate}}
  Gate:
    do:
      - witness(First, Skip)
      - witness(Second)
      - DeeplinkBlockFlowBehaviour
      - SetDataChannelBoolBehaviour: {id: flag, value: true, unsetOnDispose: true}
    on: {Skip: End}
  End: {do: [witness(End), DeeplinkBlockFlowBehaviour]}
)");
  EXPECT_THAT(TakeDiary(),
              ElementsAre("First starts flagged", "First gets Main-Start", "First is replaced", "Second is replaced",
                          "First ends", "Second ends", "End starts", "End gets Skip"));
  EXPECT_TRUE(DeeplinkBlockFlowBehaviour::IsDeeplinkingBlocked()) << "a blocker that never began took one away";
}

TEST_F(FlowTest, AnAdditiveNodeStaysWhileItIsNamedAndIsAskedLast) {
  Start(R"(
test:
  Start: {on: {Main-Start: A}}
  A: {do: [beside: Music], on: {Next: B}}
  B: {do: [beside: Music]}
  C: {}
  Music: {additive: true, do: [witness(Music)], on: {Next: C}}
)");
  Send("Next");
  EXPECT_THAT(TakeDiary(), ElementsAre("Music starts", "Music gets Main-Start", "Music gets Next"));
  Send("Next");
  EXPECT_THAT(TakeDiary(), ElementsAre("Music is replaced", "Music ends"));
  EXPECT_THAT(layer_->History(), ElementsAre("Start", "A", "B", "C"));
}

TEST_F(FlowTest, AnInnerLayerReportsToItsHostAndIsAlwaysDisposed) {
  Start(R"(
test:
  Start: {on: {Main-Start: Host}}
  Host: {do: [inner: inside], on: {I_Done: Host, Leave: End}}
  End: {}
inside:
  Start: {do: [witness(Inside)], on: {Finish: close/Done}}
)");
  const auto& host = static_cast<const BehaviouredFlowNode&>(*layer_->FindNode("Host"));
  const auto& inner = static_cast<const InnerLayerBehaviour&>(*host.Behaviours().front());
  TakeDiary();
  inner.InnerLayer()->GetEventChannel()->SendEvent("Finish");
  EXPECT_THAT(TakeDiary(), ElementsAre("Inside ends", "Inside starts", "Inside gets I_Done"));

  bool wasTold = false;
  layer_->GetEventChannel()->Subscribe("I_containerClosed", &app_, [&](const EventData&) { wasTold = true; });
  Send("Leave");
  EXPECT_TRUE(wasTold);
  EXPECT_THAT(TakeDiary(), ElementsAre("Inside ends"));
}

TEST_F(FlowTest, HearsOfTheBackgroundUnderAPopupAndKeepsTheScreenAwakeUntilItsLayerEnds) {
  Start(R"(
test:
  Start: {on: {Main-Start: Battle}}
  Battle: {do: [AppPausedFlowBehaviour], on: {Ask: Menu, AppPaused: Paused}}
  Menu: {push: awake}
  Paused: {}
awake:
  Start: {do: [KeepScreenAwakeFlowBehaviour]}
)");
  const auto& system = static_cast<const SystemStandIn&>(app_->GetDevice().System());
  Send("Ask");
  EXPECT_TRUE(system.WantsToStayAwake());
  app_->SetPaused(true);
  EXPECT_EQ(layer_->History().back(), "Paused");
  EXPECT_FALSE(system.WantsToStayAwake());
  app_->SetPaused(false);
}

TEST_F(FlowTest, FollowsADeepLinkUnlessItIsBlocked) {
  Start(R"(
test:
  Start: {do: [DeeplinkFlowBehaviour], on: {Main-Start: Battle, Deeplink-Reroute: Router, Leave: Router}}
  Battle: {do: [DeeplinkBlockFlowBehaviour]}
  Router: {do: [DeeplinkRoutingFlowBehaviour], on: {Default: Menu, Deeplink-Arena: Arena}}
  Menu: {}
  Arena: {}
)");
  const auto open = [&](const std::string& deeplink) {
    Services::Get<NotificationService>().DeeplinkNotificationReceived.Raise(deeplink);
    return layer_->History().back();
  };
  EXPECT_EQ(open("Deeplink-Arena"), "Battle");
  Send("Leave");
  EXPECT_EQ(layer_->History().back(), "Menu");
  EXPECT_EQ(open("Deeplink-Arena"), "Arena");
  EXPECT_EQ(open("deeplink-arena"), "Menu");
}

TEST(DataChannelTest, ReadsOnlyTheTypeThatWasStored) {
  enum class Metal { Iron, Gold };
  DataChannel data = {{GOLD, 1}};
  EXPECT_EQ(data.Get(DataKey<Metal>{"gold"}), Metal::Gold);
  EXPECT_EQ(data.Get(DataKey<int>{"Gold"}, 7), 7);
  EXPECT_THAT([&] { data.Get(DataKey<float>{"gold"}); },
              ThrowsMessage<std::invalid_argument>(HasSubstr("'gold' holds int, not float")));
  EXPECT_THROW(DataChannel({{GOLD, 1}, {GOLD, 2}}), std::invalid_argument);
}

TEST(EventChannelTest, DeliversByNameFirstAndNestedEventsDepthFirst) {
  Object listener;
  EventChannel channel;
  std::vector<std::string> heard;
  channel.EventFired.Subscribe(&listener, [&](const std::string& name, const EventData&) { heard.push_back(name); });
  channel.Subscribe("Outer", &listener, [&](const EventData&) { channel.SendEvent("Nested"); });
  channel.SendEvent("Outer");
  EXPECT_THAT(heard, ElementsAre("Nested", "Outer"));
}

}  // namespace
}  // namespace game

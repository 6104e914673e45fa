#include "client/flow/ui_screen.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/hit_test.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct PartLog {
  std::vector<std::string> Lines;
  std::vector<Ref<SceneObject>> Screens;
};

class ScreenPart final : public SceneComponent,
                         public IEventSender,
                         public IInputReceiver,
                         public IInteractivityObserver {
 public:
  void ReceiveInput(const std::string& input, const EventData&) override {
    Note(input);
    App::Current().Global<PartLog>().Screens.push_back(Owner().Parent());
    if (input == "Bounce") SendEvent("Leave");
  }
  void BecameInteractive() override { Note("interactive"); }
  void BecameNonInteractive() override { Note("covered"); }

 private:
  void Note(const std::string& line) { App::Current().Global<PartLog>().Lines.push_back(line); }
};

class ScreenTest : public testing::Test {
 protected:
  std::vector<std::string> TakeLog() { return std::exchange(app_->Global<PartLog>().Lines, {}); }
  std::vector<Ref<SceneObject>>& Screens() { return app_->Global<PartLog>().Screens; }

  ClientApp app_{
      {{"low.yaml",
        "{RectTransform: {}, Canvas: {}, GraphicRaycaster: {}, UIScreen: {}, "
        "/Part: {active: false, ScreenPart: {}}}"},
       {"middle.yaml", "{use: low.yaml, UIScreen: {depthPriority: 5}}"},
       {"high.yaml", "{use: low.yaml, UIScreen: {depthPriority: 10}}"}},
      {.Drawing = Draws::Never, .Register = [](const Registries& all) { all.Classes.Register<ScreenPart>(); }}};
  FlowLayer& layer_ = app_.StartFlow(R"(
test:
  Start: {on: {Show: Screen, Bounce: Screen, Leave: Empty, Cover: Cover, Uncover: Cover/Close, Stack: Four}}
  Screen: {do: [screen: low.yaml]}
  Four: {do: [screen: low.yaml, screen: high.yaml, screen: low.yaml, screen: middle.yaml]}
  Empty: {}
  Cover: {push: cover}
cover:
  Start: {do: [SkipHistoryFlowBehaviour]}
)");
  EventChannel& events_ = *layer_.GetEventChannel();
};

TEST_F(ScreenTest, GetsTheInputsThatCameWhileItLoadedUntilOneRemovesIt) {
  for (const char* event : {"Show", "Bounce", "Show"}) events_.SendEvent(event);
  EXPECT_THAT(TakeLog(), IsEmpty());
  app_.Frames(4);
  EXPECT_THAT(TakeLog(), ElementsAre("Show", "Bounce"));
  EXPECT_FALSE(Screens().front());
}

TEST_F(ScreenTest, NeverAppearsIfItsNodeEndsFirst) {
  events_.SendEvent("Show");
  events_.SendEvent("Leave");
  app_.Frames(4);
  EXPECT_THAT(app_->GetScene().FindComponents<UIScreen>(), IsEmpty());
}

TEST_F(ScreenTest, TakesNoPointersUnderAnotherLayer) {
  events_.SendEvent("Show");
  app_.Frames(4);
  const Ref<GraphicRaycaster> raycaster = Screens().at(0)->GetComponent<GraphicRaycaster>();
  events_.SendEvent("Cover");
  app_.Frames(2);
  EXPECT_FALSE(raycaster->IsEnabled());
  events_.SendEvent("Uncover");
  app_.Frames(2);
  EXPECT_TRUE(raycaster->IsEnabled());
  EXPECT_THAT(TakeLog(), ElementsAre("Show", "interactive", "covered", "interactive"));
}

TEST_F(ScreenTest, IsSortedByPriorityAndThenByAge) {
  events_.SendEvent("Stack");
  app_.Frames(8);
  std::vector<int> depths;
  for (const Ref<SceneObject>& screen : Screens()) depths.push_back(screen->GetComponent<Canvas>()->SortingOrder());
  EXPECT_THAT(depths, ElementsAre(0, 3, 1, 2));
}

}  // namespace
}  // namespace game

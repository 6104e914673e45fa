#include "client/toolkit/object_display.h"

#include "tests/engine/test_app.h"

namespace game {
namespace {

template <class T>
class CountingDisplay final : public BaseObjectDisplay<T> {
 public:
  int Redraws = 0;

 private:
  void OnDataChanged() override { ++Redraws; }
};

class HalfwayUpdater final : public SceneComponent, public IObjectDisplayUpdater {
  Routine Update(std::function<void()> swapCallback) override {
    co_await Seconds(1);
    swapCallback();
    co_await Seconds(1);
  }
};

TEST(ObjectDisplay, RedrawsForEveryValueButOnlyForAnotherSharedObject) {
  TestApp app;
  const Ref<SceneObject> object = SceneObject::Create("Display");
  const auto number = object->AddComponent<CountingDisplay<int>>();
  for (const int value : {5, 5}) number->SetData(value);
  EXPECT_EQ(number->Redraws, 2);

  const auto shared = object->AddComponent<CountingDisplay<Shared<int>>>();
  std::vector<int> redrawsAtEvent;
  shared->DataChanged().Subscribe(&app, [&] { redrawsAtEvent.push_back(shared->Redraws); });
  const Shared<int> five = std::make_shared<int>(5), twin = std::make_shared<int>(5), none;
  for (const Shared<int>& datum : {none, five, five, twin, none, none}) shared->SetData(datum);
  EXPECT_THAT(redrawsAtEvent, testing::ElementsAre(1, 2, 3));
}

TEST(ObjectDisplay, LetsAnUpdaterChooseTheMomentOfAChange) {
  TestApp app;
  const auto display = SceneObject::Create("Display")->AddComponent<CountingDisplay<int>>();
  EXPECT_FALSE(display->Start(display->UpdateData(1)).IsRunning());
  display->Owner().AddComponent<HalfwayUpdater>();
  const RoutineHandle update = display->Start(display->UpdateData(2));
  EXPECT_EQ(display->Data(), 1);
  app.Frames(1, 1);
  EXPECT_EQ(display->Data(), 2);
  EXPECT_TRUE(update.IsRunning());
}

}  // namespace
}  // namespace game

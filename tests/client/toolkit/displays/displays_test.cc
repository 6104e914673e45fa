#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/flow/event_channel.h"
#include "client/toolkit/displays/animated_updaters.h"
#include "client/toolkit/displays/compound_display.h"
#include "client/toolkit/displays/multi_state_display.h"
#include "client/toolkit/displays/select_object_event.h"
#include "client/toolkit/displays/selection_popup.h"
#include "engine/scene/transform.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

using testing::ElementsAre;

class IntDisplay final : public BaseObjectDisplay<int> {
  void OnDataChanged() override {}
};

class NoNegatives final : public SceneComponent, public IFilter<int> {
  bool IsValid(const int& number) const override { return number >= 0; }
};

class SortByDigit final : public BaseCollectionSorter<int> {
 public:
  void Describe(Fields& fields) override {
    BaseCollectionSorter::Describe(fields);
    fields.Add("place", place_);
  }

 private:
  int CompareElements(const int& a, const int& b) const override { return a / place_ % 10 - b / place_ % 10; }

  int place_ = 1;
};

class AtLeastState final : public StateDisplay<int> {
 public:
  void Describe(Fields& fields) override { fields.Add("min", Min); }
  bool IsValid() const override { return data_ >= Min; }

  int Min = 0;
};

class PickHandler final : public SceneComponent, public SelectObjectEvent<int>::IHandler {
 public:
  void OnSelected(SelectObjectEvent<int>& event) override { Picks.push_back(event.Selection); }

  std::vector<int> Picks;
};

using IntList = BaseObjectCollectionDisplay<int>;
using IntPopup = SelectionPopup<int>;

class KeepingIntList final : public IntList {
  bool CanKeepElement(const int& shown, const int& next) const override { return shown / 10 == next / 10; }
};

class DisplaysApp : public TestApp {
 public:
  explicit DisplaysApp(const std::string& yaml)
      : TestApp({{"subject.yaml", yaml},
                 {"element.yaml", "IntDisplay: {}\nAnimatedScaleUpdater: {duration: 1}\n/Tick: {Toggle: {}}"},
                 {"wrong.yaml", "Toggle: {}"}},
                [](AppOptions& options) { Register(options.Classes); }),
        Subject(Spawn("subject.yaml")) {}

  template <class T>
  T& Get(std::string_view name = "") const {
    return *(name.empty() ? Subject : Subject->FindDescendant(name))->GetComponent<T>();
  }

  /// The data of the active displays on and below the subject.
  std::vector<int> Shown() const {
    std::vector<int> numbers;
    for (const auto& display : Subject->GetComponentsInChildren<IntDisplay>()) numbers.push_back(display->Data());
    return numbers;
  }

  void Click(int index) const {
    Toggle& toggle = *Subject->GetComponentsInChildren<Toggle>().at(static_cast<size_t>(index));
    toggle.SetOn(!toggle.IsOn());
  }

  Ref<SceneObject> Subject;

 private:
  static void Register(ClassRegistry& classes) {
    classes.Register<AnimatedScaleUpdater>();
    classes.Register<AtLeastState>();
    classes.Register<CompoundObjectDisplay<int>>("IntCompound");
    classes.Register<IntDisplay>();
    classes.Register<IntList>("IntList");
    classes.Register<IntPopup>("IntPopup");
    classes.Register<KeepingIntList>();
    classes.Register<MultiStateObjectDisplay<int>>("IntStates");
    classes.Register<NoNegatives>();
    classes.Register<ObjectSelector<int>>("IntSelector");
    classes.Register<PickHandler>();
    classes.Register<SortByDigit>();
  }
};

TEST(CollectionDisplay, FiltersThenCapsThenSortsStably) {
  const std::pair<const char*, std::vector<int>> cases[] = {
      {"}", {21, -1, 112, 22, 12, 11}},
      {", maxElements: 0}", {}},
      {", maxElements: 3}\nNoNegatives: {enabled: false}\nSortByDigit: {place: 10}", {112, 21, 22}},
      {"}\nNoNegatives: {}\nSortByDigit: {invert: true}\nSortByDigit#2: {place: 10}", {112, 12, 22, 11, 21}},
  };
  for (const auto& [rest, expected] : cases) {
    DisplaysApp app(std::string("IntList: {elementTemplate: element.yaml") + rest);
    app.Get<IntList>().SetData(MakeList<int>({7, 8}));
    app.Get<IntList>().SetData(MakeList<int>({21, -1, 112, 22, 12, 11}));
    EXPECT_EQ(app.Shown(), expected) << rest;
    app.Frames(1);
    EXPECT_EQ(app.Subject->Children().size(), expected.size());
  }
}

TEST(CollectionDisplay, SurvivesAWrongTemplateAndNewDataFromASubscriber) {
  DisplaysApp app("IntList: {elementTemplate: wrong.yaml}");
  IntList& list = app.Get<IntList>();
  list.SetData(MakeList<int>({1, 2, 3}));
  EXPECT_THAT(app.TakeErrors(), ElementsAre(testing::HasSubstr("does not contain a component of type")));
  EXPECT_THAT(app.Subject->Children(), testing::IsEmpty());

  list.ElementDisplayCreated.Subscribe(&app, [&](IObjectDisplay<int>& element, int index) {
    if (element.Data() == 2 && index == 1) list.SetData(MakeList<int>({7, 8, 9, 10}));
  });
  list.SetElementTemplate(app->GetAssets().Load<SceneObject>("element.yaml"));
  EXPECT_THAT(app.Shown(), ElementsAre(7, 8, 9, 10));
  EXPECT_THROW(list.GetElementDisplayAt(-1), std::out_of_range);
}

TEST(CollectionDisplay, KeepsTheElementsThatItCan) {
  DisplaysApp app("KeepingIntList: {elementTemplate: element.yaml}");
  IntList& list = app.Get<KeepingIntList>();
  list.SetData(MakeList<int>({10, 20, 30, 40}));
  const auto shown = list.ElementDisplays();
  int created = 0;
  list.ElementDisplayCreated.Subscribe(&app, [&](const auto&, int) { ++created; });
  list.SetData(MakeList<int>({50, 41, 21, 11, 12}));
  EXPECT_EQ(created, 2);
  EXPECT_EQ(list.GetElementDisplayAt(1), shown[3]);
  EXPECT_FALSE(shown[2] && shown[2]->Root().IsActive());
  EXPECT_THAT(app.Shown(), ElementsAre(50, 41, 21, 11, 12));
}

TEST(CollectionDisplay, UpdatesOneElementAfterTheOtherUntilItIsRebuiltOrHidden) {
  DisplaysApp app("IntList: {elementTemplate: element.yaml}");
  IntList& list = app.Get<IntList>();
  list.Start(list.UpdateData(MakeList<int>({1, 2, 3})));
  list.Start(list.UpdateData(MakeList<int>({4})));
  EXPECT_THAT(app.TakeErrors(), ElementsAre(testing::HasSubstr("different number of entries")));
  EXPECT_THAT(*list.Data(), ElementsAre(1, 2, 3));

  Time().SetTimeScale(0);  // updaters ignore it
  const RoutineHandle update = list.Start(list.UpdateData(MakeList<int>({4, 5, 6})));
  const Transform& first = list.GetElementDisplayAt(0)->Root().GetTransform();
  app.Frames(1, 0.5);
  EXPECT_EQ(first.LocalScale(), Vector3(0, 1, 1));
  EXPECT_THAT(app.Shown(), ElementsAre(1, 2, 3));
  app.Frames(2, 5);  // a frame that is longer than the animation still swaps
  EXPECT_EQ(first.LocalScale(), Vector3(1));
  EXPECT_THAT(app.Shown(), ElementsAre(4, testing::_, 3));

  list.SetData(MakeList<int>({7, 8, 9}));
  app.Frames(5, 5);
  EXPECT_THAT(app.Shown(), ElementsAre(7, 8, 9));
  EXPECT_FALSE(update.IsRunning());

  list.Start(list.UpdateData(MakeList<int>({1, 2, 3})));
  app.Frames(1, 0.4);
  app.Subject->SetActive(false);
  app.Subject->SetActive(true);
  EXPECT_THAT(app.Shown(), ElementsAre(1, 2, 3));
  EXPECT_EQ(list.GetElementDisplayAt(0)->Root().GetTransform().LocalScale(), Vector3(1));
}

TEST(ObjectSelector, ReportsEachChangeOnceAndNeverKeepsAnOldElement) {
  DisplaysApp app("IntSelector: {elementTemplate: element.yaml}\nNoNegatives: {}\nSortByDigit: {}\n/Header: {}");
  auto& selector = app.Get<ObjectSelector<int>>();
  std::vector<int> indices;
  selector.SelectionChanged.Subscribe(&app, [&] { indices.push_back(selector.SelectedIndex()); });

  selector.SetData(MakeList<int>({-1, 2}));
  selector.SetData(MakeList<int>({3, 1, 2}));
  EXPECT_EQ(selector.Selection(), 3);
  app.Click(0);
  app.Click(0);
  selector.Select(9);
  selector.Select(2);
  EXPECT_THROW(selector.SetSelectedIndex(3), std::out_of_range);
  EXPECT_THAT(indices, ElementsAre(2, 0, 1));

  selector.ForceRebuild();
  app.Click(1);
  selector.SetData(MakeList<int>({-1, 2}));
  EXPECT_THAT(indices, ElementsAre(2, 0, 1, 2, 1, -1));
  EXPECT_FALSE(selector.SelectedSceneObject());
}

TEST(SelectionPopup, ReportsThePlayersChoicesButNotThePreselection) {
  DisplaysApp app("IntPopup: {elementTemplate: element.yaml, allowSelectingSame: true}\nSortByDigit: {}");
  IntPopup& popup = app.Get<IntPopup>();
  const auto channel = std::make_shared<EventChannel>();
  popup.RegisterEventChannel(channel);
  std::vector<std::pair<int, int>> reports;
  channel->Subscribe("Selected", &app, [&](const EventData& data) {
    reports.emplace_back(data->Get(IntPopup::SELECTION_INDEX_PARAMETER), data->Get(IntPopup::SELECTION_PARAMETER));
  });
  const auto receive = [&](DataChannel data) { popup.ReceiveInput("", std::make_shared<DataChannel>(data)); };

  receive({{IntPopup::OPTIONS_PARAMETER, MakeList<int>({9, 8, 7})}, {IntPopup::SELECTION_INDEX_PARAMETER, 2}});
  EXPECT_EQ(popup.Selection(), 7);
  app.Click(0);
  popup.Select(8);
  receive({});
  EXPECT_EQ(popup.Selection(), 8);
  popup.SetEnabled(false);
  app.Click(2);
  EXPECT_THAT(reports, ElementsAre(std::pair(0, 7), std::pair(1, 8)));

  // The index that it remembers is past the end now.
  receive({{IntPopup::OPTIONS_PARAMETER, MakeList<int>({4, 5})}, {IntPopup::SELECTION_PARAMETER, 5}});
  EXPECT_EQ(popup.Selection(), 5);
}

TEST(SelectObjectEvent, ReachesOnlyTheNearestHandler) {
  DisplaysApp app("PickHandler: {}\n/Screen: {PickHandler: {}, /Card: {}}");
  SelectObjectEvent<int>{4}.Send(*app.Subject->FindDescendant("Card"));
  EXPECT_THAT(app.Get<PickHandler>("Screen").Picks, ElementsAre(4));
  EXPECT_THAT(app.Get<PickHandler>().Picks, testing::IsEmpty());
}

TEST(CompoundDisplay, PassesItsDatumAsFarAsItsModeSays) {
  const std::pair<const char*, std::vector<int>> cases[] = {{"OwnSceneObjectOnly", {5, 0, 0, 0}},
                                                            {"IncludeActiveChildren", {5, 0, 5, 0}},
                                                            {"IncludeAllChildren", {5, 5, 5, 0}}};
  for (const auto& [mode, expected] : cases) {
    DisplaysApp app(fmt::format("IntCompound: {{mode: {}}}", mode) + R"(
IntDisplay: {}
/Hidden: {active: false, IntDisplay: {}}
/Nested: {IntCompound: {mode: OwnSceneObjectOnly}, IntDisplay: {}, /Shielded: {IntDisplay: {}}})");
    app.Get<CompoundObjectDisplay<int>>().SetData(5);
    app.Subject->FindChild("Hidden")->SetActive(true);
    EXPECT_EQ(app.Shown(), expected) << mode;
  }
}

TEST(MultiStateDisplay, ShowsTheFirstValidStateEvenForDataBeforeItsActivation) {
  DisplaysApp app(R"(
active: false
IntStates: {}
/High: {AtLeastState: {min: 9}}
/Middle: {active: false, AtLeastState: {min: 5}}
/Low: {AtLeastState: {min: 1}})");
  const auto shown = [&] {
    std::string names;
    for (const auto& state : app.Subject->GetComponentsInChildren<AtLeastState>()) names += state->Owner().Name();
    return names;
  };

  app.Get<MultiStateObjectDisplay<int>>().SetData(0);
  app.Subject->SetActive(true);
  EXPECT_EQ(shown(), "");
  app.Get<MultiStateObjectDisplay<int>>().SetData(6);
  EXPECT_EQ(shown(), "Middle");
  app.Get<AtLeastState>("Middle").Min = 7;
  app.Frames(1);
  EXPECT_EQ(shown(), "Low");
}

}  // namespace
}  // namespace game

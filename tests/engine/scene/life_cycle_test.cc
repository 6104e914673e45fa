#include <gmock/gmock.h>

#include <map>
#include <stdexcept>
#include <utility>

#include "base/scope_exit.h"
#include "tests/engine/probe.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

using testing::ElementsAre;

TEST(LifeCycle, KeepsItsOrder) {
  TestApp app({{"A.yaml", R"(
Probe: {hasRoutine: true}
/B: {Probe: }
/Off: {Probe: {enabled: false}}
/Asleep: {active: false, Probe: }
)"}},
              RegisterProbe);
  app->ReadingInput.Subscribe(&app, [] { ProbeLog::Current().Add("INPUT"); });
  app->Animating.Subscribe(&app, [] { ProbeLog::Current().Add("ANIMATE"); });
  app->Drawing.Subscribe(&app, [] { ProbeLog::Current().Add("DRAW"); });

  const Ref<SceneObject> a = app.Spawn("A");
  EXPECT_EQ(ProbeLog::Take(), "A.created A.enabled B.created B.enabled Off.created");
  app.Frames(1);
  EXPECT_EQ(ProbeLog::Take(),
            "A.start A.first-step B.start A.fixed B.fixed A.after-fixed INPUT A.frame B.frame ANIMATE A.late B.late "
            "DRAW");

  const Ref<SceneObject> b = a->FindChild("B");
  b->Destroy();
  app.Frames(1);
  EXPECT_EQ(ProbeLog::Take(),
            "A.fixed B.fixed INPUT A.frame B.frame A.next-frame ANIMATE A.late B.late DRAW A.end-of-frame B.disabled "
            "B.destroyed A.children");
  EXPECT_FALSE(b);

  const Ref<SceneObject> asleep = a->FindChild("Asleep");
  asleep->SetActive(true);
  a->FindChild("Off")->SetParent(asleep.Get());
  EXPECT_EQ(ProbeLog::Take(), "Asleep.created Asleep.enabled Off.parent A.children Asleep.children");
  a->SetActive(false);
  app.Frames(1);
  a->SetActive(true);
  EXPECT_EQ(ProbeLog::Take(), "A.disabled Asleep.disabled INPUT ANIMATE DRAW A.enabled Asleep.enabled");
  app.Frames(1, 0);
  EXPECT_EQ(ProbeLog::Take(), "Asleep.start INPUT A.frame Asleep.frame ANIMATE A.late Asleep.late DRAW");

  a->DestroyImmediate();
  EXPECT_EQ(ProbeLog::Take(), "A.disabled Asleep.disabled A.destroyed Asleep.destroyed Off.destroyed");
}

TEST(LifeCycle, LogsErrorsWithThePathAndGoesOn) {
  TestApp app({{"A.yaml", "/B: {Probe: {hasRoutine: true}}\n/C: {Probe: }"}}, RegisterProbe);
  ProbeLog::Current().Hook = [](SceneComponent& probe, std::string_view moment) {
    if (probe.Owner().Name() != "B") return;
    if (moment == "created" || moment == "after-fixed") throw std::runtime_error("Broken");
    if (moment == "frame") probe.GetComponent<IDisposable>()->Dispose();
  };
  app.Spawn("A");
  app.Frames(1);
  EXPECT_THAT(app.TakeErrors(),
              ElementsAre("Broken (in OnCreated of Probe on 'A/B')", "Broken (in a routine of Probe on 'A/B')",
                          "[Ref] The IDisposable is missing or was destroyed. (in OnFrame of Probe on 'A/B')"));
  EXPECT_THAT(ProbeLog::Take(), testing::EndsWith("B.frame C.frame B.late C.late"));
  ProbeLog::Current().Hook = nullptr;
}

TEST(LifeCycle, LeavesAComponentAloneIfADeactivationIsUndoneBeforeItsTurn) {
  TestApp app({{"A.yaml", "{Probe: , /B: {Probe: }}"}}, RegisterProbe);
  const Ref<SceneObject> a = app.Spawn("A");
  const RoutineHandle routine = a->FindChild("B")->GetComponent<Probe>()->CallLater(1, [] {});
  ProbeLog::Current().Hook = [](SceneComponent& probe, std::string_view) { probe.Owner().SetActive(true); };
  ProbeLog::Take();
  a->SetActive(false);
  EXPECT_EQ(ProbeLog::Take(), "A.disabled A.enabled");
  EXPECT_TRUE(routine.IsRunning());
}

TEST(LifeCycle, DestroysAfterADelayInGameTime) {
  TestApp app;
  const Ref<SceneObject> object = SceneObject::Create("A");
  object->Destroy(1);
  Time().SetTimeScale(0.5);
  app.Frames(19, 0.1);
  EXPECT_TRUE(object);
  app.Frames(1, 0.1);
  EXPECT_FALSE(object);
}

TEST(LifeCycle, ReplacesTheSceneExceptForWhatIsKept) {
  TestApp app({{"boot.yaml", "/Old: {Probe: }\n/Kept: {Probe: {enabled: false}}"},
               {"main.yaml", "/New: {tag: hero, Probe: }"},
               {"broken.yaml", "/New: {Nothing: }"}},
              [](AppOptions& options) {
                RegisterProbe(options);
                options.Scenes = {"boot", "main"};
              });
  app.Frames(1, 5);
  CurrentScene().Roots()[1]->KeepAcrossScenes();
  CurrentScene().LoadScene("broken");
  app.Frames(1);
  EXPECT_THAT(app.TakeErrors(), ElementsAre("broken.yaml:1: there is no class 'Nothing' (in LoadScene)"));

  ProbeLog::Take();
  CurrentScene().LoadScene(1);
  app.Frames(1, 0);
  EXPECT_EQ(ProbeLog::Take(), "Old.disabled Old.destroyed New.created New.enabled New.start New.frame New.late");
  EXPECT_EQ(CurrentScene().FindComponents<Probe>().size(), 2);
  EXPECT_EQ(CurrentScene().FindWithTag("hero")->Path(), "New");
  EXPECT_EQ(Time().TimeSinceSceneLoad(), 0);
}

TEST(LifeCycle, LeavesNothingBehindThatTheOldSceneMakesWhileItGoes) {
  TestApp app({{"empty.yaml", ""}, {"Fuse.yaml", "Probe:"}}, RegisterProbe);
  int fuses = 2;
  ProbeLog::Current().Hook = [&](SceneComponent&, std::string_view moment) {
    if (moment == "destroyed" && fuses-- > 0) app.Spawn("Fuse");
  };
  const auto replaceScene = [&] {
    app.Spawn("Fuse");
    CurrentScene().LoadScene("empty");
    app.Frames(1);
  };
  replaceScene();
  EXPECT_THAT(CurrentScene().Roots(), testing::IsEmpty());

  fuses = 1000;
  replaceScene();
  EXPECT_THAT(app.TakeErrors(), ElementsAre(testing::HasSubstr("keep making new ones")));
  ProbeLog::Current().Hook = nullptr;
}

/// Fails if a component's calls are out of order or unbalanced.
class CallChecker {
 public:
  void Note(const SceneComponent& probe, std::string_view moment) {
    // The address of a freed component may be used again.
    std::string& state = states_[&probe];
    const std::map<std::string_view, std::string_view> before = {
        {"created", ""}, {"enabled", "idle"}, {"start", "on"},    {"fixed", "on"},
        {"frame", "on"}, {"late", "on"},      {"disabled", "on"}, {"destroyed", "idle"}};
    if (!before.contains(moment)) return;
    EXPECT_EQ(state, before.at(moment)) << probe.DebugName() << ' ' << moment;
    state = moment == "destroyed" ? "" : moment == "created" || moment == "disabled" ? "idle" : "on";
  }
  void ExpectAllDestroyed() const { EXPECT_THAT(states_, testing::Each(testing::Pair(testing::_, ""))); }

 private:
  std::map<const SceneComponent*, std::string> states_;
};

// Best under the address sanitizer: at each callback of a run each action, and in the next callback each other.
TEST(LifeCycle, SurvivesAnythingAtAnyMoment) {
  using Action = void (*)(SceneComponent&);
  static constexpr auto ROOT = [](SceneComponent& probe) -> SceneObject& {
    SceneObject* root = &probe.Owner();
    while (root->Parent()) root = root->Parent();
    return *root;
  };
  const Action actions[] = {
      [](SceneComponent& probe) { probe.DestroyImmediate(); },
      [](SceneComponent& probe) { probe.Owner().DestroyImmediate(); },
      [](SceneComponent& probe) { ROOT(probe).DestroyImmediate(); },
      [](SceneComponent& probe) { ROOT(probe).Destroy(); },
      [](SceneComponent& probe) { ROOT(probe).SetActive(!ROOT(probe).IsActiveSelf()); },
      [](SceneComponent& probe) { probe.SetEnabled(!probe.IsEnabled()); },
      [](SceneComponent& probe) { probe.StopAllRoutines(); },
      [](SceneComponent& probe) { probe.Owner().SetParent(nullptr); },
      [](SceneComponent& probe) {
        if (probe.Owner().IsAlive()) CurrentScene().Roots().back()->AddComponent<Probe>();
      },
      [](SceneComponent& probe) {
        if (!probe.Owner().IsAlive()) return;
        Instantiate(probe.Owner())->SetParent(probe.Owner().IsAlive() ? &probe.Owner() : nullptr);
      },
      [](SceneComponent&) { CurrentScene().LoadScene(0); },
      [](SceneComponent&) { App::Current().Quit(); },
      [](SceneComponent&) { throw std::runtime_error("Broken"); },
  };
  const TemporaryFolder folder;
  folder.Write("assets/scene.yaml", "/A: {Probe: {hasRoutine: true}, /B: {Probe: , Probe#2: }}\n/C: {Probe: }");
  AppOptions options;
  options.Device = DeviceOptions::InFolder(folder.Path(), folder.Path());
  options.Scenes = {"scene"};
  RegisterProbe(options);

  const auto run = [&](int moment, Action first, Action second) {
    CallChecker checker;
    int count = 0;
    {
      App app(options);
      app.SetPrintsLog(false);
      app.Global<ProbeLog>().Hook = [&](SceneComponent& probe, std::string_view name) {
        checker.Note(probe, name);
        const int now = count++;
        if (now == moment) first(probe);
        if (now == moment + 1) second(probe);
      };
      for (int frame = 0; frame < 2; ++frame) app.Frame(Clock::FIXED_STEP);
    }
    checker.ExpectAllDestroyed();
    return count;
  };
  const int moments = run(-2, nullptr, nullptr);
  ASSERT_GT(moments, 40);
  for (int moment = 0; moment < moments; ++moment) {
    for (const Action& first : actions) {
      for (const Action& second : actions) {
        run(moment, first, second);
        ASSERT_FALSE(HasFailure()) << "moment " << moment << ", actions " << &first - actions << ' '
                                   << &second - actions;
      }
    }
  }
}

/// Counts frames in a routine that activates the object again the first time that it is stopped.
class Rebounder final : public SceneComponent {
 public:
  int Frames = 0;

 private:
  void OnEnabled() override { Start(Count()); }
  Routine Count() {
    const ScopeExit rebound([this] {
      if (!std::exchange(hasRebounded_, true)) Owner().SetActive(true);
    });
    for (;; ++Frames) co_await NextFrame();
  }

  bool hasRebounded_ = false;
};

TEST(LifeCycle, AComponentThatItsStoppedRoutineActivatesAgainIsEnabledAnew) {
  TestApp app;
  const Ref<Rebounder> rebounder = SceneObject::Create("A")->AddComponent<Rebounder>();
  rebounder->Owner().SetActive(false);
  app.Frames(3);
  EXPECT_TRUE(rebounder->IsActiveAndEnabled());
  EXPECT_EQ(rebounder->Frames, 3);
}

}  // namespace
}  // namespace game

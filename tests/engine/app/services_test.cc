/*
 * Tests the life of services: made on first request by their factories, disposed in the order they
 * were made, and freed so that a service can still use what it depends on. It also covers the two
 * services that link app events and routines to the rest of the program. Lettered services and
 * probes write to a shared log, whose exact text proves the order.
 */
#include "engine/app/services.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "engine/app/engine_callback_service.h"
#include "engine/app/routine_runner.h"
#include "tests/engine/probe.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

using testing::ElementsAre;

// The letter makes each instantiation a type of its own, and thus a separate service, and marks
// its entries in the log.
template <char Name>
struct Lettered final : Object, IDisposable, IInitializationService {
  Lettered() { ProbeLog::Current().Add({'+', Name}); }
  bool IsInitialized() const override { return true; }
  void Dispose() override {
    ProbeLog::Current().Add({'-', Name});
    // Called after logging, so whatever the callback makes or throws comes after this service's
    // own entry.
    if (OnDispose) OnDispose();
  }

  std::function<void()> OnDispose;
};
using ServiceA = Lettered<'a'>;
using ServiceB = Lettered<'b'>;
using ServiceC = Lettered<'c'>;

/// A needs B.
void AddLettered(AppOptions& options) {
  // B is requested before A is constructed, so B finishes first. This gives "+b +a", and disposal
  // follows the same order.
  options.Factories.Add<ServiceA>([] {
    Services::Get<ServiceB>();
    return MakeOwned<ServiceA>();
  });
  options.Factories.Add<ServiceB>([] { return MakeOwned<ServiceB>(); });
  options.Factories.Add<ServiceC>([] { return MakeOwned<ServiceC>(); });
}

TEST(Services, AreMadeOnceAndDisposedInThatOrderEvenIfOneFails) {
  TestApp app({}, AddLettered);
  const Ref<ServiceA> first = &Services::Get<ServiceA>();
  EXPECT_EQ(&Services::Get<ServiceA>(), first.Get());
  EXPECT_FALSE(Services::Find<ServiceC>());
  // Disposing B makes C and then throws. The reset still disposes A, and C as well although it
  // joined late, and passes the exception on only afterwards.
  Services::Get<ServiceB>().OnDispose = [] {
    Services::Get<ServiceC>();
    throw std::runtime_error("Broken");
  };
  EXPECT_THROW(Services::ResetAll(), std::runtime_error);
  EXPECT_EQ(ProbeLog::Take(), "+b +a -b +c -a -c");
  EXPECT_FALSE(first);

  // Asking for the initialization services makes those that don't exist yet, hence the three new
  // entries.
  EXPECT_EQ(Services::GetInitializationServices().size(), 3);
  EXPECT_EQ(ProbeLog::Take(), "+b +a +c");
}

TEST(Services, AreFreedBeforeWhatTheyUse) {
  struct User final : Object {
    // B's callback, set to a non-empty one below, and the app's global serve as signs of life:
    // both must still be there while this service is being freed.
    ~User() override { *Seen = Used.OnDispose && App::Current().Global<bool>(); }

    bool* Seen = nullptr;
    ServiceB& Used = Services::Get<ServiceB>();
  };
  bool isAllThere = false;
  {
    const TemporaryFolder folder;
    AppOptions options;
    options.Device = DeviceOptions::InFolder(folder.Path(), folder.Path());
    AddLettered(options);
    options.Factories.Add<User>([] { return MakeOwned<User>(); });
    App app(options);
    // Ends before the app does, since locals are destroyed in reverse order, so the app has to be
    // current by its own doing when it frees its services.
    const App::Scope scope(app);
    app.Global<bool>() = true;
    Services::Get<User>().Seen = &isAllThere;
    Services::Get<ServiceB>().OnDispose = [] {};
  }
  EXPECT_TRUE(isAllThere);
}

TEST(Services, ReportAMissingFactoryOnceAndTryAFailedOneAgain) {
  bool isCircular = true;
  TestApp app({}, [&](AppOptions& options) {
    options.Factories.Add<ServiceA>([&] {
      // Asking for a service from within its own factory throws. The failure isn't remembered, so
      // the next request runs the factory again.
      if (isCircular) Services::Get<ServiceA>();
      return MakeOwned<ServiceA>();
    });
  });
  EXPECT_EQ(Services::Get(typeid(Probe)), nullptr);
  EXPECT_THROW(Services::Get<Probe>(), std::logic_error);
  // Both requests above failed, but only one error is logged.
  EXPECT_THAT(app.TakeErrors(), ElementsAre("[Services] Could not find factory for Probe, please create one."));

  EXPECT_THROW(Services::Get<ServiceA>(), std::logic_error);
  isCircular = false;
  EXPECT_NO_THROW(Services::Get<ServiceA>());
}

TEST(Services, OutliveTheSceneAtClosingAndNoneIsMadeThen) {
  TestApp app({}, AddLettered);
  SceneObject::Create("Screen")->AddComponent<Probe>();
  Services::Get<ServiceB>().OnDispose = [] { EXPECT_EQ(Services::Get(typeid(ServiceC)), nullptr); };
  Services::Get<EngineCallbackService>().ApplicationQuitEvent.Subscribe(&app, [] { ProbeLog::Current().Add("quit"); });
  app->Quit();
  // Quitting takes effect at the end of this frame: the late updates still run, then the quit
  // event is sent, the scene is destroyed, and the services are disposed last.
  app.Frames(1);
  EXPECT_THAT(ProbeLog::Take(), testing::EndsWith("Screen.late quit Screen.disabled Screen.destroyed -b"));
  EXPECT_FALSE(app->IsRunning());
}

TEST(EngineCallbackService, PassesEventsOnUntilItIsDisposed) {
  TestApp app({{"empty.yaml", ""}});
  const auto listen = [&](EngineCallbackService& service) {
    const auto note = [](const std::string& entry) { ProbeLog::Current().Add(entry); };
    service.UpdateEvent.Subscribe(&app, [=] { note("update"); });
    service.FixedUpdateEvent.Subscribe(&app, [=] { note("fixed"); });
    service.ApplicationPauseEvent.Subscribe(&app, [=](bool isPaused) { note(isPaused ? "paused" : "resumed"); });
    service.ApplicationFocusEvent.Subscribe(&app, [=, &service](bool) { note(service.Focus ? "focus" : "blur"); });
  };
  EngineCallbackService& service = Services::Get<EngineCallbackService>();
  listen(service);
  CurrentScene().LoadScene("empty");
  app.Frames(1, 2 * Clock::FIXED_STEP);
  app->SetMinimized(true);
  app->SetPaused(true);
  // A frame while paused adds neither "fixed" nor "update" to the log.
  app.Frames(1);
  app->SetPaused(false);
  EXPECT_EQ(ProbeLog::Take(), "fixed fixed update blur paused resumed");

  Services::ResetAll();
  // Once disposed, the service passes nothing on, not even to new subscribers.
  listen(service);
  app->SetMinimized(false);
  app.Frames(1);
  EXPECT_EQ(ProbeLog::Take(), "");
  EXPECT_THAT(CurrentScene().Roots(), testing::IsEmpty());
}

// The count is shared and taken by value, as the routine may outlive its caller. It goes up only
// after a wait, so it equals the number of frames passed.
Routine CountFrames(std::shared_ptr<int> count) {
  for (;; ++*count) co_await NextFrame();
}

TEST(RoutineRunner, OutlivesScenesAndIsMadeAgainIfDestroyed) {
  TestApp app({{"empty.yaml", ""}});
  const auto count = std::make_shared<int>();
  RoutineRunner::Stop(RoutineRunner::Run(CountFrames(count)));
  RoutineRunner::Run(CountFrames(count));
  CurrentScene().LoadScene("empty");
  Services::ResetAll();
  app.Frames(3);
  ASSERT_EQ(CurrentScene().Roots().size(), 1);
  CurrentScene().Roots()[0]->DestroyImmediate();
  RoutineRunner::Run(CountFrames(count));
  app.Frames(2);
  // The stopped routine adds nothing, the second one counts three frames across the scene change
  // and the reset, and the third counts two. Had the second survived the destruction of its
  // object, the count would be 7.
  EXPECT_EQ(*count, 5);
}

}  // namespace
}  // namespace game

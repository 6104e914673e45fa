#include "engine/app/app.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "base/scope_exit.h"
#include "engine/core/guard.h"

namespace game {
namespace {

thread_local App* currentApp = nullptr;

AssetIndex IndexAssets(const Device& device, const std::vector<std::filesystem::path>& moreFolders) {
  AssetIndex files = IndexFolder(device.Folders().Packaged / "assets");
  for (const std::filesystem::path& folder : moreFolders) files.merge(IndexFolder(folder));
  return files;
}

}  // namespace

App::Scope::Scope(App& app) : previous_(std::exchange(currentApp, &app)) {
  if (previous_ != &app) log_.emplace([&app](LogType type, const std::string& text) { app.OnLog(type, text); });
}

App::Scope::~Scope() { currentApp = previous_; }

App::App(AppOptions options)
    : clock_(options.StartTime),
      chance_(options.Seed),
      device_(std::move(options.Device)),
      screen_(options.Screen),
      audio_(options.Audio),
      assets_(std::in_place, std::move(options.Classes), IndexAssets(device_, options.MoreAssets)),
      scene_(clock_, options.Scenes),
      services_(std::move(options.Factories)) {
  translations_.Changed.Add<&App::OnTranslationsChanged>(this);
  if (!options.Scenes.empty()) scene_.LoadScene(0);
}

App::~App() {
  const Scope scope(*this);
  Close();
  FreeDead();  // the destructors of services may still use assets and globals
  // What was made while closing never became active, so destroying it calls nothing.
  scene_.DestroyRoots(SceneGraph::Kept::Go);
  // Everything that owns objects goes while this App is current, so that they are freed here.
  globals_.clear();
  assets_.reset();
  FreeDead();
}

App& App::Current() {
  if (!currentApp) throw std::logic_error("[App] This thread has no current App.");
  return *currentApp;
}

App* App::FindCurrent() { return currentApp; }

void App::Frame(double seconds) {
  if (std::exchange(isInFrame_, true)) throw std::logic_error("[App] A frame can't run inside another.");
  const ScopeExit leave([this] { isInFrame_ = false; });
  const Scope scope(*this);
  seconds = std::max(0.0, seconds);
  clock_.PassRealTime(seconds);
  audio_.Advance(seconds);
  if (isRunning_ && !isPaused_) RunFrame(seconds);
  if (isQuitRequested_) Close();
  FreeDead();
}

void App::RunFrame(double seconds) {
  RoutineScheduler& routines = scene_.Routines();
  const int fixedSteps = clock_.BeginFrame(seconds);
  device_.Update();
  assets_->Update();
  scene_.LoadRequestedScene();

  // Components start between the steps, so whatever is made before drawing has started when it is drawn.
  scene_.StartComponents();
  for (int i = 0; i < fixedSteps; ++i) {
    scene_.Tick(SceneComponent::FIXED_STEP);
    routines.Resume(RoutineScheduler::Stage::FixedStep);
    scene_.StartComponents();
  }
  ReadingInput.RaiseGuarded("ReadingInput");
  scene_.StartComponents();
  scene_.Tick(SceneComponent::FRAME);
  routines.Resume(RoutineScheduler::Stage::Frame);
  scene_.StartComponents();
  Animating.RaiseGuarded("Animating");
  scene_.Tick(SceneComponent::LATE_FRAME);
  scene_.StartComponents();
  LayingOut.RaiseGuarded("LayingOut");
  Drawing.RaiseGuarded("Drawing");
  routines.Resume(RoutineScheduler::Stage::EndOfFrame);
  scene_.DestroyDoomed();
  audio_.UpdateVoices();
}

void App::SetPaused(bool isPaused) {
  if (!isRunning_ || std::exchange(isPaused_, isPaused) == isPaused) return;
  const Scope scope(*this);
  audio_.SetPaused(isPaused);
  PauseChanged.RaiseGuarded("PauseChanged", isPaused);
  // A phone may end a paused application without another word.
  if (isPaused) device_.Save();
}

void App::SetFocus(bool hasFocus) {
  if (!isRunning_ || std::exchange(hasFocus_, hasFocus) == hasFocus) return;
  const Scope scope(*this);
  FocusChanged.RaiseGuarded("FocusChanged", hasFocus);
}

void App::ReportLowMemory() {
  const Scope scope(*this);
  LowMemory.RaiseGuarded("LowMemory");
}

void App::Close() {
  if (!std::exchange(isRunning_, false)) return;
  Quitting.RaiseGuarded("Quitting");
  scene_.isOpen_ = false;
  services_.isClosed_ = true;
  // Screens may still use services while they are destroyed, and services the objects that they keep across scenes.
  scene_.DestroyRoots(SceneGraph::Kept::Stay);
  Guard(nullptr, "closing the services", Services::ResetAll);
  scene_.DestroyRoots(SceneGraph::Kept::Go);
  device_.Save();
}

void App::FreeDead() {
  std::vector<std::unique_ptr<Object>> batch;
  // A destructor may retire more objects.
  while (!dead_.empty()) {
    batch.swap(dead_);
    scene_.Routines().StopOrphans();
    for (std::unique_ptr<Object>& object : batch) object.reset();
    batch.clear();
  }
  dead_.swap(batch);  // keeps its memory for the next frame
}

void App::OnLog(LogType type, const std::string& text) {
  const auto print = [this](LogType lineType, const std::string& line) {
    if (printsLog_) Log::Print(lineType, line);
  };
  print(type, text);
  // What the handlers log would otherwise reach the App that was current before this one.
  const LogRedirect printOnly(print);
  LogReceived.RaiseGuarded("LogReceived", type, text);
}

}  // namespace game

#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "base/log.h"
#include "engine/app/services.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio_system.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"
#include "engine/core/signal.h"
#include "engine/device/device.h"
#include "engine/graphics/screen.h"
#include "engine/localization/translations.h"
#include "engine/scene/scene_graph.h"

namespace game {

struct AppOptions {
  DeviceOptions Device;
  ScreenOptions Screen;
  AudioTarget Audio = AudioTarget::None;
  ClassRegistry Classes;
  ServiceFactories Factories;
  /// The names of the scenes' assets, by number. The first is loaded in the first frame.
  std::vector<std::string> Scenes;
  /// The date and time at which the client starts.
  UtcTime StartTime;
  /// For `Chance`. Tests leave it as it is, so that they repeat.
  uint32_t Seed = 0;
  /// Built assets besides the device's packaged ones, which win where both have a name. For tests.
  std::vector<std::filesystem::path> MoreAssets;
};

/// One running client: its scene, services, assets, clocks and device. Several can take turns on one thread, and they
/// share nothing. Code of the game reaches its `App` as the thread's current one, so no context is passed around.
class App {
 public:
  /// Makes an `App` the current one while it exists. The functions that drive an `App` do that themselves; a test needs
  /// a scope to reach into the client between frames.
  class Scope {
   public:
    explicit Scope(App& app);
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;
    ~Scope();

   private:
    App* previous_;
    std::optional<LogRedirect> log_;
  };

  explicit App(AppOptions options);
  App(const App&) = delete;
  App& operator=(const App&) = delete;
  /// Closes it if it is still running. Not from inside one of its own callbacks: those call `Quit`.
  ~App();

  /// Throws if there is none, as on every other thread than the client's own.
  static App& Current();
  static App* FindCurrent();

  // Driving it: for the window's loop, and for tests.

  /// Lets that much real time pass, and runs one frame. While it is paused or closed, only the time passes.
  void Frame(double seconds);
  /// A phone's application goes to the background or comes back.
  void SetPaused(bool isPaused);
  void SetFocus(bool hasFocus);
  /// On a desktop, focus counts as lost only while the window is minimised. Otherwise two windows side by side could
  /// never play against each other.
  void SetMinimized(bool isMinimized) { SetFocus(!isMinimized); }
  void ReportLowMemory();

  /// Closes the client at the end of this frame, or of the next if none is running: raises `Quitting`, destroys the
  /// scene, resets the services and saves the settings.
  void Quit() { isQuitRequested_ = true; }

  bool IsRunning() const { return isRunning_; }
  bool IsPaused() const { return isPaused_; }
  bool HasFocus() const { return hasFocus_; }

  // What it holds.

  Clock& GetClock() { return clock_; }
  Chance& GetChance() { return chance_; }
  SceneGraph& GetScene() { return scene_; }
  Services& GetServices() { return services_; }
  Assets& GetAssets() { return *assets_; }
  Device& GetDevice() { return device_; }
  Screen& GetScreen() { return screen_; }
  AudioSystem& GetAudio() { return audio_; }
  Translations& GetTranslations() { return translations_; }

  /// This client's one value of a type, in place of a static variable. It survives scenes and resets of the services.
  template <class T>
  T& Global() {
    std::shared_ptr<void>& value = globals_[typeid(T)];
    if (!value) value = std::make_shared<T>();
    return *static_cast<T*>(value.get());
  }

  /// Whether logged lines are printed. `LogReceived` is raised either way.
  void SetPrintsLog(bool printsLog) { printsLog_ = printsLog; }
  void FreeAtEndOfFrame(std::unique_ptr<Object> dead) { dead_.push_back(std::move(dead)); }

  Signal<bool> FocusChanged;
  Signal<bool> PauseChanged;
  Signal<> Quitting;
  Signal<> LowMemory;
  /// For each line that is logged while this `App` is current, except for those that its handlers log.
  Signal<LogType, const std::string&> LogReceived;
  /// Every text on screen may be out of date.
  Signal<> TranslationsChanged;

  // The steps of a frame that belong to the engine's other systems.

  Signal<> ReadingInput;
  Signal<> Animating;
  Signal<> LayingOut;
  Signal<> Drawing;

 private:
  void RunFrame(double seconds);
  void Close();
  void FreeDead();
  void OnLog(LogType type, const std::string& text);
  void OnTranslationsChanged() { TranslationsChanged.RaiseGuarded("TranslationsChanged"); }

  Clock clock_;
  Chance chance_;
  Device device_;
  Screen screen_;
  AudioSystem audio_;
  Translations translations_;
  std::optional<Assets> assets_;
  SceneGraph scene_;
  Services services_;
  std::unordered_map<std::type_index, std::shared_ptr<void>> globals_;
  std::vector<std::unique_ptr<Object>> dead_;
  bool isRunning_ = true;
  bool isInFrame_ = false;
  bool isQuitRequested_ = false;
  bool isPaused_ = false;
  bool hasFocus_ = true;
  bool printsLog_ = true;
};

}  // namespace game

#pragma once

#include <string>
#include <string_view>

#include "client/developer/menu/debug_subscreen.h"

namespace game {

/// The base of the screens among the utilities.
class UtilityScreen : public DebugSubscreen {
 public:
  explicit UtilityScreen(std::string name) : name_(std::move(name)) {}

  std::string ElementName() const final { return name_; }
  int Priority() const final { return 0; }

 private:
  std::string name_;
};

/// Opens a link, or the game's page in the store.
class DebugScreenUtilOpenUrl final : public UtilityScreen {
 public:
  DebugScreenUtilOpenUrl() : UtilityScreen("Open Url") {}
  void Activate(SceneObject& parent) override;
};

/// The three volumes.
class DebugScreenUtilsAudio final : public UtilityScreen {
 public:
  DebugScreenUtilsAudio() : UtilityScreen("Audio") {}
  void Activate(SceneObject& parent) override;
};

/// Lists the scene's roots. A click destroys one.
class DebugScreenUtilsDestroyObject final : public UtilityScreen {
 public:
  DebugScreenUtilsDestroyObject() : UtilityScreen("Destroy Object") {}
  void Activate(SceneObject& parent) override;

 private:
  /// Without objects of that name, because the destroyed one is still there until the end of the frame.
  void GenerateObjectButtons(std::string_view ignoredName);
};

/// What is known about the player, the device and its graphics.
class DebugScreenUtilsDeviceInfo final : public UtilityScreen {
 public:
  DebugScreenUtilsDeviceInfo() : UtilityScreen("Device Info") {}
  void Activate(SceneObject& parent) override;

  static std::string GetDeviceInfo();
};

/// Switches the language.
class DebugScreenUtilsLanguage final : public UtilityScreen {
 public:
  DebugScreenUtilsLanguage() : UtilityScreen("Language") {}
  void Activate(SceneObject& parent) override;
};

/// Shows the fonts, fields for different keyboards, and which characters the texts of a language use.
class DebugScreenUtilsFonts final : public UtilityScreen {
 public:
  DebugScreenUtilsFonts() : UtilityScreen("Fonts") {}
  void Activate(SceneObject& parent) override;

 private:
  void ChangeCharSet(const std::string& language);

  std::vector<Ref<Label>> charSetLabels_;
};

}  // namespace game

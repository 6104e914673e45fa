#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "client/platform/settings/game_setting_base.h"

namespace game {

/// The one object of each setting, in the alphabetical order of their classes. They survive resets of the services.
///
///     if (GameSettings::Get<PostEffectsSetting>().PostEffectsEnabled()) ...
class GameSettings {
 public:
  /// For `App::Global`.
  GameSettings();

  template <class T>
  static T& Get() {
    return *GetAll<T>().at(0);
  }
  /// By the name of its class. Null if there is none.
  static GameSettingBase* Find(std::string_view typeName);
  /// Needs no `App`, so the check of the content can use it.
  static bool Exists(std::string_view typeName);

  template <class T = GameSettingBase>
  static std::vector<T*> GetAll() {
    std::vector<T*> all;
    for (const auto& setting : Current().settings_) {
      if (T* match = dynamic_cast<T*>(setting.get())) all.push_back(match);
    }
    return all;
  }

  /// Applies every setting.
  static void Apply();

 private:
  static GameSettings& Current();

  template <class... Settings>
  void Add() {
    (settings_.push_back(std::make_unique<Settings>()), ...);
  }

  std::vector<std::unique_ptr<GameSettingBase>> settings_;
};

}  // namespace game

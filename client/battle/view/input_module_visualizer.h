#pragma once

#include "client/battle/runner/game_facade.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Shows what a battle's input module of class T is doing. The world's input module binds it when it adds such a
/// module, and unbinds it before that goes.
template <class T>
class InputModuleVisualizer : public SceneComponent {
 public:
  bool IsReady() const { return inputModule_ != nullptr; }

  void InitVisualizer(T& module, GameFacade& game) {
    inputModule_ = &module;
    game_ = &game;
    OnInit();
  }
  void RemoveVisualizer() {
    inputModule_ = nullptr;
    game_ = nullptr;
    OnRemove();
  }

 protected:
  virtual void OnInit() = 0;
  virtual void OnRemove() = 0;

  T* inputModule_ = nullptr;
  Ref<GameFacade> game_;
};

}  // namespace game

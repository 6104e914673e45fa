/*
 * Wraps a name, a priority and a callback as a menu entry without a screen, so that a simple
 * command needs no class of its own. An empty callback would throw at the click, not here.
 */
#pragma once

#include <functional>
#include <string>
#include <utility>

#include "client/developer/menu/debug_element.h"

namespace game {

/// An element that does the same thing at every click.
class DebugButton final : public IDebugElement {
 public:
  DebugButton(std::string name, int priority, std::function<void()> action)
      : name_(std::move(name)), priority_(priority), action_(std::move(action)) {}

  std::string ElementName() const override { return name_; }
  int Priority() const override { return priority_; }
  void Activate(SceneObject&) override { action_(); }

 private:
  std::string name_;
  int priority_;
  std::function<void()> action_;
};

}  // namespace game

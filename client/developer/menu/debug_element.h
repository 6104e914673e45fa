#pragma once

#include <string>
#include <string_view>

#include "engine/core/object.h"

namespace game {

class SceneObject;

/// One entry of the testers' menu: a cheat, a switch, or a screen of diagnostics. The menu makes one of each, and they
/// end with it. An element that derives from `IDataInteractor` or `IEventSender` gets the channels of the flow's main
/// layer, whose data holds the running match as `GAME`.
///
/// One line in a list of debug_element_list.h adds it to the menu.
class IDebugElement : public Object {
 public:
  /// The text of its button. It is read again after each click, so that a switch can show its state.
  virtual std::string ElementName() const = 0;
  /// Its group in the menu: 0 for utilities and diagnostics, 1 for cheats and rendering, 2 for tools in a battle.
  virtual int Priority() const { return 0; }
  /// Whether its button looks switched on.
  virtual bool IsActivated() const { return true; }
  /// Whether a click opens a screen, instead of only calling `Activate`.
  virtual bool HasScreen() const { return false; }
  virtual bool HasButton() const { return true; }
  /// Whether its screen may be longer than the menu.
  virtual bool AutoScroll() const { return false; }

  /// Called once, after it has its channels, with the parent for what stays visible while the menu is closed.
  virtual void SetPermanentParent(SceneObject& /*parent*/) {}
  /// At each click on its button. `parent` is the place for its screen.
  virtual void Activate(SceneObject& /*parent*/) {}
  /// When its screen is left, and when the menu ends. It removes what it has built or changed.
  virtual void DeActivate() {}
};

/// For an element that works in every frame, whether the menu is open or not.
class IUpdatableDebugElement {
 public:
  virtual void Update() = 0;

 protected:
  ~IUpdatableDebugElement() = default;
};

/// The end of a switch's name.
constexpr std::string_view OnOrOff(bool isOn) { return isOn ? "On" : "Off"; }

}  // namespace game

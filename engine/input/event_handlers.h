// The events of `EventSystem`. A component gets one by implementing its interface, while it is active and enabled.
//
// A press goes to the topmost graphic under it. Each event then goes to the nearest object at or above that graphic
// that handles it, and there to all its handlers. The order for one finger is:
//
//     enter, initialise potential drag, down,   up, click,                          exit
//     enter, initialise potential drag, down,   begin drag, drag..., up, drop, end drag, exit
#pragma once

#include <algorithm>
#include <limits>
#include <string>
#include <vector>

#include "engine/input/input_event.h"
#include "engine/scene/scene_object.h"

namespace game {

/// The base of all events, also of the game's own.
struct BaseEventData {
  void Use() { IsUsed = true; }

  /// Set by a handler to tell those after it that the event is taken care of.
  bool IsUsed = false;
};

/// Positions are in the pixels of the `Screen`. A handler may keep a copy, and send it again later.
struct PointerEventData : BaseEventData {
  /// The id in an event that code has made. Such an end-drag ends the drag of any finger.
  static constexpr int NO_POINTER = std::numeric_limits<int>::min();

  bool IsPrimary() const { return Button == PointerButton::Primary; }
  bool IsOver(const SceneObject& object) const {
    return std::ranges::find(Hovered, &object, &Ref<SceneObject>::Get) != Hovered.end();
  }

  /// The finger's id in `Input::Touches`.
  int PointerId = NO_POINTER;
  PointerButton Button = PointerButton::Primary;
  Vector2 Position{0};
  /// Since the last event.
  Vector2 Delta{0};
  Vector2 PressPosition{0};
  /// In pixels a second, over the last moments.
  Vector2 Velocity{0};
  /// As in `WheelEvent`.
  Vector2 ScrollDelta{0};

  /// The object of the topmost graphic under the pointer, if there is one.
  Ref<SceneObject> Hit;
  /// That object and all above it.
  std::vector<Ref<SceneObject>> Hovered;
  /// What was hit by the press.
  Ref<SceneObject> PressHit;
  /// The object that gets the drag's events.
  Ref<SceneObject> Dragged;

  bool IsDragging = false;
  /// The finger didn't lift: the system took it away, or a drag took the press from the pressed object. A handler of
  /// "up" or "end drag" should then tidy up, but not act.
  bool IsCancelled = false;

  // For `OnInitializePotentialDrag` to switch off.

  /// Off, a drag begins with the first movement.
  bool UsesDragThreshold = true;
  /// Off, nothing gets "down", "up" or "click" from this finger.
  bool CanPress = true;
};

struct KeyEventData : BaseEventData {
  Key Code = Key::Escape;
  KeyModifiers Modifiers;
  bool IsRepeat = false;
};

/// See `TextEvent` and `CompositionEvent`.
struct TextEventData : BaseEventData {
  std::string Text;
  int Caret = 0;
};

/// Goes to every object that the pointer comes over, also to those above the one that is hit.
class IPointerEnterHandler {
 public:
  virtual void OnPointerEnter(PointerEventData& event) = 0;

 protected:
  ~IPointerEnterHandler() = default;
};

class IPointerExitHandler {
 public:
  virtual void OnPointerExit(PointerEventData& event) = 0;

 protected:
  ~IPointerExitHandler() = default;
};

/// It also keeps the click from the objects above it.
class IPointerDownHandler {
 public:
  virtual void OnPointerDown(PointerEventData& event) = 0;

 protected:
  ~IPointerDownHandler() = default;
};

/// Goes to the object that was pressed, wherever the finger is by then.
class IPointerUpHandler {
 public:
  virtual void OnPointerUp(PointerEventData& event) = 0;

 protected:
  ~IPointerUpHandler() = default;
};

/// The finger lifts over the object on which it landed, and hasn't dragged anything.
class IPointerClickHandler {
 public:
  virtual void OnPointerClick(PointerEventData& event) = 0;

 protected:
  ~IPointerClickHandler() = default;
};

/// A finger lands. This goes to all objects at and above the hit, since any of them may get the drag.
class IInitializePotentialDragHandler {
 public:
  virtual void OnInitializePotentialDrag(PointerEventData& event) = 0;

 protected:
  ~IInitializePotentialDragHandler() = default;
};

/// Its position is where the finger passed the drag threshold, and its delta the way there from the press.
class IBeginDragHandler {
 public:
  virtual void OnBeginDrag(PointerEventData& event) = 0;

 protected:
  ~IBeginDragHandler() = default;
};

/// The object that takes a drag gets all its events, wherever the finger goes.
class IDragHandler {
 public:
  virtual void OnDrag(PointerEventData& event) = 0;
  /// Asked before a drag begins. A drag that an object declines goes to the nearest above it that wants it. If none
  /// does, the object gets it after all.
  virtual bool WantsDrag(const PointerEventData&) const { return true; }

 protected:
  ~IDragHandler() = default;
};

class IEndDragHandler {
 public:
  virtual void OnEndDrag(PointerEventData& event) = 0;

 protected:
  ~IEndDragHandler() = default;
};

/// A drag ends over this object. `Dragged` is what is dropped.
class IDropHandler {
 public:
  virtual void OnDrop(PointerEventData& event) = 0;

 protected:
  ~IDropHandler() = default;
};

/// The wheel turns while the mouse is over this object.
class IScrollHandler {
 public:
  virtual void OnScroll(PointerEventData& event) = 0;

 protected:
  ~IScrollHandler() = default;
};

// These go to the selected object only.

class ISelectHandler {
 public:
  virtual void OnSelect(BaseEventData& event) = 0;

 protected:
  ~ISelectHandler() = default;
};

class IDeselectHandler {
 public:
  virtual void OnDeselect(BaseEventData& event) = 0;

 protected:
  ~IDeselectHandler() = default;
};

/// A key goes down or repeats. Unless it is used, Enter then submits and Escape cancels.
class IKeyHandler {
 public:
  virtual void OnKey(KeyEventData& event) = 0;

 protected:
  ~IKeyHandler() = default;
};

/// Not sent to an object that something else covers.
class ISubmitHandler {
 public:
  virtual void OnSubmit(BaseEventData& event) = 0;

 protected:
  ~ISubmitHandler() = default;
};

class ICancelHandler {
 public:
  virtual void OnCancel(BaseEventData& event) = 0;

 protected:
  ~ICancelHandler() = default;
};

/// Only between `Input::StartTextEntry` and `Input::StopTextEntry`.
class ITextHandler {
 public:
  virtual void OnText(TextEventData& event) = 0;
  virtual void OnComposition(TextEventData& event) = 0;

 protected:
  ~ITextHandler() = default;
};

}  // namespace game

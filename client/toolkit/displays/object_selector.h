// A collection display of which one element is selected, like a row of radio buttons.
//
//     ArmySelector:                       # class ArmySelector final : public ObjectSelector<Shared<Army>> {};
//       elementTemplate: army_tab.yaml    # has a Toggle on or below its root
//       allowSelectingSame: true          # a click on the selected element raises `SelectionChanged` too
#pragma once

#include <algorithm>

#include "client/toolkit/displays/collection_display.h"
#include "engine/scene/hierarchy.h"
#include "engine/widgets/toggle.h"
#include "engine/widgets/toggle_group.h"

namespace game {

class IObjectSelector {
 public:
  /// The place among the shown elements, or -1.
  virtual int SelectedIndex() const = 0;
  /// Empty if nothing is selected.
  virtual Ref<SceneObject> SelectedSceneObject() const = 0;

  Signal<> SelectionChanged;

 protected:
  ~IObjectSelector() = default;
};

/// Every rebuild selects the default. Shared data is found by its address, and other data by its value.
template <class T>
class ObjectSelector : public BaseObjectCollectionDisplay<T>, public IObjectSelector {
 public:
  using Display = Ref<IObjectDisplay<T>>;

  void Describe(Fields& fields) override {
    BaseObjectCollectionDisplay<T>::Describe(fields);
    fields.Add("allowSelectingSame", allowSelectingSame_);
  }

  /// The default value if nothing is selected.
  T Selection() const { return selectedDisplay_ ? selectedDisplay_->Data() : T{}; }
  const Display& SelectedDisplay() const { return selectedDisplay_; }
  Ref<SceneObject> SelectedSceneObject() const final { return selectedDisplay_ ? &selectedDisplay_->Root() : nullptr; }
  int SelectedIndex() const final { return IndexOf(selectedDisplay_); }

  /// Throws std::out_of_range.
  void SetSelectedIndex(int index) { SetSelectedDisplay(this->GetElementDisplayAt(index)); }
  /// Does nothing if no element shows it.
  void Select(const T& selection) {
    if (const Display display = GetDisplay(selection)) SetSelectedDisplay(display);
  }

 protected:
  /// The first datum, before filtering and sorting.
  virtual T GetDefaultSelection() const { return this->data_ && !this->data_->empty() ? this->data_->front() : T{}; }

  Display GetDisplay(const T& element) const {
    for (const Display& display : this->displays_) {
      if (display && display->Data() == element) return display;
    }
    return nullptr;
  }

  void OnRebuilt() override {
    const Ref<ToggleGroup> group = RequireComponent<ToggleGroup>(this->Owner());
    group->SetAllowsSwitchOff(false);
    for (const Display& display : this->displays_) {
      const Ref<Toggle> toggle = GetToggle(display);
      toggle->SetGroup(group.Get());
      toggle->ValueChanged.Subscribe(this, [this, display](bool isOn) {
        if (isOn) OnSwitchedOn(display);
      });
    }
    // Without the default among the new elements, nothing is selected.
    SetSelectedDisplay(GetDisplay(GetDefaultSelection()));
  }

 private:
  static Ref<Toggle> GetToggle(const Display& display) {
    const SceneObject& root = display->Root();
    const Ref<Toggle> active = root.GetComponentInChildren<Toggle>();
    return active ? active : root.GetComponentInChildren<Toggle>(Inactive::Include);
  }

  int IndexOf(const Display& display) const {
    const auto place = std::find(this->displays_.begin(), this->displays_.end(), display);
    return display && place != this->displays_.end() ? static_cast<int>(place - this->displays_.begin()) : -1;
  }

  void OnSwitchedOn(const Display& display) {
    if (IndexOf(display) < 0) return;
    if (display != selectedDisplay_) {
      SetSelectedDisplay(display);
    } else if (allowSelectingSame_ && !isSwitching_) {
      SelectionChanged.Raise();
    }
  }

  void SetSelectedDisplay(const Display& display) {
    if (std::exchange(selectedDisplay_, display) == display) return;
    if (display) {
      isSwitching_ = true;
      Guard(this, "switching a toggle", [&] { GetToggle(display)->SetOn(true); });
      isSwitching_ = false;
    }
    SelectionChanged.Raise();
  }

  bool allowSelectingSame_ = false;
  Display selectedDisplay_;
  bool isSwitching_ = false;  // the selector itself is switching a toggle on, not the player
};

}  // namespace game

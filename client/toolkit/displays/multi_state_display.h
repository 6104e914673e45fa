// Shows one of several panels: the first whose state is valid for the datum. It chooses again in every frame.
//
//     ForgeDisplay: {}                       # a MultiStateObjectDisplay<Shared<Forge>>
//     /Ready: {ForgeReadyState: {}}          # each a StateDisplay<Shared<Forge>>, on an object below it
//     /Charging: {ForgeChargingState: {}}
//
// With `reactivateStateEveryUpdate: true`, `SetActiveState` is called in every frame, even without a change.
#pragma once

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <vector>

#include "client/toolkit/object_display.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

/// It gets the datum even while its object is inactive.
template <class T>
class StateDisplay : public SceneComponent {
 public:
  const T& Data() const { return data_; }
  void SetData(T data) {
    if (IsSameDatum(data, data_)) return;
    data_ = std::move(data);
    OnDataChanged();
  }

  /// Whether this state applies to its datum, which may be empty. It is asked in every frame.
  virtual bool IsValid() const = 0;

 protected:
  virtual void OnDataChanged() {}

  T data_{};
};

template <class T, class TStateDisplay = StateDisplay<T>>
class MultiStateObjectDisplay : public BaseObjectDisplay<T> {
 public:
  void Describe(Fields& fields) override {
    BaseObjectDisplay<T>::Describe(fields);
    fields.Add("reactivateStateEveryUpdate", reactivateStateEveryUpdate_);
  }

 protected:
  /// Empty if no state is valid.
  const Ref<TStateDisplay>& ActiveState() const { return activeState_; }

  virtual void SetActiveState(const Ref<TStateDisplay>& state) {
    if (state == activeState_) return;
    if (state && std::find(States().begin(), States().end(), state) == States().end()) {
      throw std::invalid_argument("[MultiStateObjectDisplay] Specified state is not a substate of object display.");
    }
    HideStates();
    activeState_ = state;
    if (state) state->Owner().SetActive(true);
  }

  void OnCreated() override {
    if (states_) return;  // it has got a datum while it was inactive
    States();
    SetActiveState(nullptr);
  }

  void OnDataChanged() override {
    for (const Ref<TStateDisplay>& state : States()) {
      if (state) state->SetData(this->data_);
    }
    ChooseState(true);
  }

  void OnFrame() override { ChooseState(reactivateStateEveryUpdate_); }

 private:
  const std::vector<Ref<TStateDisplay>>& States() {
    if (!states_) {
      states_ = this->template GetComponentsInChildren<TStateDisplay>(Inactive::Include);
      HideStates();  // whichever of them the template has left active
    }
    return *states_;
  }

  void HideStates() {
    for (const Ref<TStateDisplay>& state : *states_) {
      if (state) state->Owner().SetActive(false);
    }
  }

  void ChooseState(bool isForced) {
    const auto valid =
        std::find_if(States().begin(), States().end(), [](const auto& state) { return state && state->IsValid(); });
    const Ref<TStateDisplay> candidate = valid != States().end() ? *valid : nullptr;
    if (isForced || candidate != activeState_) SetActiveState(candidate);
  }

  bool reactivateStateEveryUpdate_ = false;
  std::optional<std::vector<Ref<TStateDisplay>>> states_;
  Ref<TStateDisplay> activeState_;
};

}  // namespace game

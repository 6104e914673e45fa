// Finders of what the screens of keys and armies make. Each finds the first that fits at or below its `target`, and is
// used as `target: {finder: .}` beside it. The settings are shown with their defaults.
#pragma once

#include "client/menus/army/unit_library.h"
#include "client/menus/keys/forge_display.h"
#include "client/menus/tutorial/scene_object_finders.h"

namespace game {

/// A forge by its state. A state is valid when the forge shows it.
///
///     SceneObjectFinderForgeCraftState: {target: Forges, needsToBeValid: true}       # its key can be charged
///     SceneObjectFinderForgeCraftingState: {target: Forges, needsToBeValid: true}    # its key is charging
///     SceneObjectFinderForgeUseState: {target: Forges, needsToBeValid: true}         # its key can be opened
template <class State>
class SceneObjectFinderForgeState final : public SceneObjectFinderComponent<State> {
 public:
  void Describe(Fields& fields) override {
    SceneObjectFinderBase::Describe(fields);
    fields.Add("needsToBeValid", needsToBeValid_);
  }

 private:
  bool IsValidComponent(State& state) override { return state.IsValid() == needsToBeValid_; }

  bool needsToBeValid_ = true;
};

/// A unit of the army screen's library. The last three don't matter unless they are set.
///
///     SceneObjectFinderUnitLibraryEntryDisplay:
///       {target: Library, needsToBeInInventory: true, unitID: "", isEquipped: ~, hasUpgrades: ~}
class SceneObjectFinderUnitLibraryEntryDisplay final : public SceneObjectFinderComponent<UnitLibraryEntryDisplay> {
 public:
  void Describe(Fields& fields) override;

 private:
  bool IsValidComponent(UnitLibraryEntryDisplay& entry) override;

  bool needsToBeInInventory_ = true;
  std::string unitID_;
  OptionalValueBool isEquipped_;
  OptionalValueBool hasUpgrades_;
};

}  // namespace game

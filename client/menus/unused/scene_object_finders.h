// Further finders for the targets of the tutorial.
#pragma once

#include "client/menus/tutorial/scene_object_finders.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "engine/widgets/button.h"

namespace game {

///     SceneObjectFinderButton: {target: Frame, needsToBeInteractable: true}
class SceneObjectFinderButton final : public SceneObjectFinderComponent<Button> {
 public:
  void Describe(Fields& fields) override;

 private:
  bool IsValidComponent(Button& button) override { return button.IsInteractableSelf() == needsToBeInteractable_; }

  bool needsToBeInteractable_ = true;
};

///     SceneObjectFinderProfabHolder: {target: Frame, needsToHaveInstance: true}
class SceneObjectFinderProfabHolder final : public SceneObjectFinderComponent<ProfabHolder> {
 public:
  void Describe(Fields& fields) override;

 private:
  bool IsValidComponent(ProfabHolder& holder) override {
    return static_cast<bool>(holder.Instance()) == needsToHaveInstance_;
  }

  bool needsToHaveInstance_ = true;
};

}  // namespace game

#pragma once

#include <vector>

#include "engine/core/object.h"
#include "engine/scene/scene_component.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

class IDeployValidator;

/// What unit stacks and power cards have in common.
class ICardDecorator {
 public:
  void RegisterDeployValidator(Ref<IDeployValidator> validator) { deployValidators_.push_back(std::move(validator)); }
  void UnregisterDeployValidator(const Ref<IDeployValidator>& validator);
  virtual void SetAllowUsage(bool allowed) = 0;

  /// Asks the validators in order, until one refuses.
  bool ValidateDeploy(Fixed3* deployWorldPoint) const;

 protected:
  ~ICardDecorator() = default;

 private:
  std::vector<Ref<IDeployValidator>> deployValidators_;
};

}  // namespace game

#pragma once

#include <array>

#include "client/battle/view/base_interpolator.h"

namespace game {

/// Says which interpolator shows which class of component. The views of a client use the one in `App::Global`.
class InterpolatorTypes {
 public:
  using Factory = Owned<IGameItemInterpolator> (*)(GameView& view, GameViewItem& item);

  /// Starts with all interpolators of the game.
  InterpolatorTypes();

  /// Replaces an earlier one for the same class of component.
  template <class Interpolator>
  void Add() {
    factories_[component_type<typename Interpolator::ShownComponent>.id] =
        [](GameView& view, GameViewItem& item) -> Owned<IGameItemInterpolator> {
      return MakeOwned<Interpolator>(view, item);
    };
  }
  /// For tests, which can then run a match without graphics.
  void Clear() { factories_ = {}; }

  /// Null if the component has no interpolator.
  Factory Find(const ComponentType& type) const { return factories_[type.id]; }

 private:
  std::array<Factory, ComponentType::MAX_TYPES> factories_ = {};
};

}  // namespace game

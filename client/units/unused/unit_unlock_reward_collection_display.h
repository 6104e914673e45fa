#pragma once

#include "client/units/unit_text_displays.h"

namespace game {

/// New units as plain portraits, which appear one after another if their template has an `AnimatedVisibility`.
///
///     UnitUnlockRewardCollectionDisplay: {elementTemplate: card.yaml}   # CompoundEntityDisplay, with a UnitPortrait
class UnitUnlockRewardCollectionDisplay final
    : public BaseObjectCollectionDisplay<Shared<Entity>, CompoundEntityDisplay> {
  void OnRebuilt() override;
};

}  // namespace game

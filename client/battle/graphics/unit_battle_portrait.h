#pragma once

#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The portrait on one of the HUD's cards. The HUD sets its picture when it makes the card.
///
///     UnitBattlePortrait: {image: Picture}
class UnitBattlePortrait final : public SceneComponent {
 public:
  void Describe(Fields& fields) override { fields.Add("image", image_); }

  const Ref<game::Image>& Image() const { return image_; }

 private:
  Ref<game::Image> image_;
};

}  // namespace game

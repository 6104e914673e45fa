#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/sprite.h"

//     BorderGraphic:
//       settings: {outerVertexColor: "#000000A0", innerVertexColor: "#00000000", outerOffset: 60, innerOffset: -4}
//       outerLeft: 20          # further margins for each side: outerTop, innerBottom and so on
//       sprite: ui/shapes/glow.svg

namespace game {

struct BorderGraphicSettings {
  bool operator==(const BorderGraphicSettings&) const = default;
  void Describe(Fields& fields);

  Color OuterVertexColor = WHITE;
  Color InnerVertexColor = WHITE;
  /// How far the outer edge lies outside the rectangle, and the inner edge inside it.
  float OuterOffset = 10;
  float InnerOffset = 0;
};

/// A frame around its rectangle that fades from one colour to another. The centre is empty, and the graphic's own
/// colour isn't used.
class BorderGraphic final : public Graphic {
 public:
  void Describe(Fields& fields) override;

  const Ref<Sprite>& GetSprite() const { return sprite_; }
  void SetSprite(Ref<Sprite> sprite);

  const BorderGraphicSettings& Settings() const { return settings_; }
  void SetSettings(const BorderGraphicSettings& settings);
  /// Takes the place of a running animation.
  void AnimateSettings(const BorderGraphicSettings& source, const BorderGraphicSettings& target, float duration,
                       float delay = 0);

  Texture* MainTexture() const override { return sprite_.Get(); }

 private:
  void PopulateMesh(CanvasMesh& mesh) override;

  Ref<Sprite> sprite_;
  BorderGraphicSettings settings_;
  SpriteBorder outerMargins_;
  SpriteBorder innerMargins_;
  RoutineHandle settingsTween_;
};

}  // namespace game

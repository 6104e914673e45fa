// The pictures on the HUD's cards. They are drawn once while a battle loads, in colour and in grey. Like all sprites
// they end up in the canvases' one atlas, so that the HUD needs no draw call for them.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/toolkit/object_display.h"
#include "engine/canvas/sprite.h"

namespace game {

class Entity;
class EntityLibrary;

/// Keeps the pictures from the loading screen until the HUD goes. There is at most one.
class UnitPortraitManager final : public SceneComponent {
 public:
  /// Empty if there is none.
  static Ref<UnitPortraitManager> Find();
  /// Replaces the one that there is.
  static Ref<UnitPortraitManager> Create();

  bool Has(const Entity& unit) const;
  /// Makes the grey picture too.
  void Add(const Entity& unit, Picture picture);
  /// Also for a power. Empty if it has no picture of it.
  Ref<Sprite> GetSpriteForUnit(const Entity& unit, bool grayScale) const;
  /// Frees the pictures of all other units and powers.
  void PruneAllExcept(const std::vector<std::string>& entityIds);

 private:
  struct Sprites {
    Owned<Sprite> Portrait;
    Owned<Sprite> Grayscale;
  };

  std::map<std::string, Sprites> sprites_;
};

/// Draws the units of all the player's armies and the powers of their heroes, one in each frame.
///
///     PortraitAtlasCreator: {stage: portraits/card_stage.yaml}
///
/// The stage has a disabled camera, and on its canvas a `UnitPortrait` and an object "Power" with a `UnitIconDisplay`.
class PortraitAtlasCreator final : public SceneComponent {
 public:
  static constexpr PixelSize PORTRAIT_FRAME_SIZE{166, 180};

  void Describe(Fields& fields) override;

  Routine CreatePortraitAtlas(std::shared_ptr<const EntityLibrary> entityLibrary);
  bool IsDone() const { return isDone_; }

 private:
  Picture DrawCard(const Shared<Entity>& entity) const;

  Ref<SceneObject> stage_;
  bool isDone_ = false;
};

}  // namespace game

// Plays groups of effects on a unit, for the events of its clips (`[0.5, PlayFX, swing.yaml]`) or for wired calls:
//
//     FXAnimEventsManager:
//       sockets: [Blade]                 # objects with a `BoneSocket`
//       skinnedMeshRenderer: Model       # for emitters with the shape `Mesh`
//       effectsToPrespawn: [aura.yaml]   # groups that play from the start
//
// A group is a data asset. Each effect appears on every socket of that name, in upper or lower case:
//
//     FXControllerGroup:
//       effects:
//       - {fxController: sparks.yaml, socketName: Blade, color: "#FFD84A", useUnitColor: false}
#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/battle/effects/fx_controller.h"
#include "engine/assets/asset.h"

namespace game {

/// A place for effects. With two bones, it stays between them.
///
///     BoneSocket: {bone1: LeftHand, bone2: RightHand, blendFactor: 0.5}
class BoneSocket final : public SceneBehaviourCached {
 public:
  void Describe(Fields& fields) override;

  const std::string& Name() const { return Owner().Name(); }

 private:
  void OnLateFrame() override;

  Ref<Transform> bone1_;
  Ref<Transform> bone2_;
  float blendFactor_ = 0.5f;
};

/// The colour that effects with `useUnitColor` take. It stands beside the `FXAnimEventsManager`.
///
///     UnitColor: {type: Custom, color: "#FF6A1F"}
class UnitColor final : public SceneBehaviourCached {
 public:
  enum class Type { Custom, Friendly, Enemy };
  friend constexpr const char* EnumNames(Type) { return "Custom Friendly Enemy"; }

  static constexpr Color FriendlyUnitColor = {0, 0.25f, 1, 1};
  static constexpr Color EnemyUnitColor = {1, 0.1f, 0, 1};

  void Describe(Fields& fields) override;

  Color GetColor() const;

 private:
  Type type_ = Type::Custom;
  Color color_ = WHITE;
};

struct FXControllerWrapper {
  void Describe(Fields& fields);
  /// Equal for two entries that have the same template, socket and colour.
  std::string ID() const;

  Ref<FXController> Controller;
  std::string SocketName;
  game::Color Color = WHITE;
  /// The opacity is still that of `Color`.
  bool UseUnitColor = false;
};

class FXControllerGroup final : public Asset {
 public:
  void Describe(Fields& fields) override;

  std::vector<FXControllerWrapper> Effects;
};

/// Makes each effect once, and plays the same copies again for later events.
class FXAnimEventsManager final : public SceneBehaviourCached, public IGraphicsDestructor {
 public:
  void Describe(Fields& fields) override;

  void PlayFX(Ref<FXControllerGroup> group);
  void StopFX(Ref<FXControllerGroup> group);
  bool IsAnyEffectPlaying() const;
  std::vector<Ref<BoneSocket>> GetBonesByName(std::string_view name) const;

  /// Waits for the effects if any is playing.
  void DestroyGraphic() override;
  void DestroyGraphicImmediate() override { DestroyEffectHolder(*this); }

 private:
  /// The copies for one entry of a group.
  using CachedControllers = std::vector<Ref<FXController>>;

  void OnCreated() override;
  CachedControllers MakeEffects(const FXControllerWrapper& wrapper);

  std::vector<Ref<FXControllerGroup>> effectsToPrespawn_;
  Ref<IMeshSurface> skinnedMeshRenderer_;
  std::vector<Ref<BoneSocket>> sockets_;

  float destroyDelay_ = 0;
  std::map<std::string, CachedControllers> cachedEffects_;
};

}  // namespace game

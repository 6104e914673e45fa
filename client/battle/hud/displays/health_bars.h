// The bars that float above units and buildings.
#pragma once

#include <vector>

#include "client/battle/hud/hud_component.h"
#include "client/battle/view/health_interpolator.h"

namespace game {

class Animator;
class Image;
class Label;
class LayoutElement;
class Sprite;

/// How the bars of one type look.
struct HealthBarSettings {
  void Describe(Fields& fields);

  Vector2 BarSize{0};
  /// In metres, on top of the entity's own offset, which most leave at 0.
  float Lift = 0;
  float LevelTextSize = 36;
  /// The badge is as wide as the left and right borders of its sprite together. Without a sprite there is none.
  Ref<Sprite> LevelBackgroundLocal, LevelBackgroundOpponent;
  Ref<Sprite> HealthFillLocal, HealthFillOpponent;
};

/// It destroys its object when its entity dies or goes.
///
///     HudUnitHealthBar:
///       healthBarRoot: Root
///       healthbarSizer: Bar       # hidden at full health, except for gates
///       healthBarFill: Fill
///       levelBackground: Badge
///       levelText: Level
///       critical: Critical
///       critAnimator: Critical    # has the trigger "Critical"
///       settingsUnit: {barSize: [30, 8], lift: 1, levelTextSize: 12, ...}
///       settingsGate: {...}       # also settingsConstruct and settingsChosen
class HudUnitHealthBar final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void SetHealth(const HealthVisualizationData& data);
  const HealthVisualizationData& Data() const { return data_; }

 private:
  void OnLateFrame() override;
  const HealthBarSettings& GetSettings() const;
  void Apply(const HealthBarSettings& settings);

  Ref<SceneObject> healthBarRoot_;
  Ref<LayoutElement> healthbarSizer_;
  Ref<Image> healthBarFill_;
  Ref<Image> levelBackground_;
  Ref<Label> levelText_;
  Ref<SceneObject> critical_;
  Ref<Animator> critAnimator_;
  HealthBarSettings settingsUnit_, settingsConstruct_, settingsChosen_, settingsGate_;

  HealthVisualizationData data_;
};

/// Gives a bar to every entity that has a type of bar, and keeps the nearest on top.
///
///     HudHealthVisualizer: {healthBarTemplate: health_bar.yaml, container: .}
class HudHealthVisualizer final : public HudComponent {
 public:
  /// In seconds.
  static constexpr double SORT_INTERVAL = 0.2;

  void Describe(Fields& fields) override;

 private:
  void OnMatchFound() override;
  void OnFrame() override;
  void TrackHealthInterpolator(HealthInterpolator& interpolator);
  Ref<HudUnitHealthBar> CreateBar();
  void SortHealthBars();

  Ref<SceneObject> healthBarTemplate_;
  Ref<SceneObject> container_;

  std::vector<Ref<HudUnitHealthBar>> bars_;
  double nextSortTime_ = 0;
};

}  // namespace game

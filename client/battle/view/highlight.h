#pragma once

#include <optional>
#include <vector>

#include "engine/core/routine.h"
#include "engine/math/color.h"
#include "engine/scene/scene_component.h"

namespace game {

class ModelRenderer;

/// Flashes a colour over all models on and below its object, in real time. `HighlightExtensions::Highlight` adds it.
class Highlight final : public SceneComponent {
 public:
  enum class Type { Hit, Positive, Negative, Info };
  friend constexpr const char* EnumNames(Type) { return "Hit Positive Negative Info"; }

  /// The seconds at full strength, and those of fading.
  static constexpr double ACTIVE_TIME = 0.1;
  static constexpr double FADE_OUT_TIME = 0.15;

  /// A model that is covered completely is only a flat silhouette.
  static constexpr float MAX_COVER = 0.42f;

  static Color GetHilightColor(Type type);

  /// Starts a new pulse, unless one of a higher priority is at full strength.
  void Activate(Type type, int prio);
  /// Shows the current colour at a strength from 0 to 1.
  void SetHighlight(float frac);

 private:
  void OnDisabled() override;
  Routine Pulse();

  std::optional<std::vector<Ref<ModelRenderer>>> renderers_;
  Type currentType_ = Type::Info;
  int currentPrio_ = 0;  // -1 once the pulse fades
};

namespace HighlightExtensions {

void Highlight(SceneObject& object, game::Highlight::Type type, int prio);

}  // namespace HighlightExtensions

}  // namespace game

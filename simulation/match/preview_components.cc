/*
 * Finds the graphic for an entity's previews; an entity without a PreviewGraphicComponent gives
 * nullopt, but null is not allowed.
 */
#include "simulation/match/preview_components.h"

#include "simulation/entities/entity_extensions.h"

namespace game {

std::optional<std::string> GetPreviewGraphic(const Entity* entity) {
  const auto* preview = entity->TryGetComponent<PreviewGraphicComponent>();
  return preview ? std::optional(preview->PreviewGraphic()) : std::nullopt;
}

}  // namespace game

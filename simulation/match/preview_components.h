// Previews show where a player is about to deploy something. Each preview is an entity in the match.
#pragma once

#include <string>

#include "schemas/match.pb.h"
#include "simulation/entities/component.h"

namespace game {

/// On the blueprint of a unit or power: the graphic for its previews.
class PreviewGraphicComponent final : public ComponentOf<PreviewGraphicComponent, core::PreviewGraphicComponent>,
                                      public IViewComponent {
 public:
  const std::string& PreviewGraphic() const { return Stored().spreviewgraphic(); }
};

/// On a preview entity: what is about to be deployed, and by which faction.
class PreviewInfoComponent final : public ComponentOf<PreviewInfoComponent, core::PreviewInfoComponent>,
                                   public IViewComponent {
 public:
  const std::string& IsPreviewFor() const { return Stored().sispreviewfor(); }
  void SetIsPreviewFor(const std::string& blueprintId) { MutableStored()->set_sispreviewfor(blueprintId); }
  int32_t Level() const { return Stored().level(); }
  void SetLevel(int32_t level) { MutableStored()->set_level(level); }
  /// Only for the view: the preview itself belongs to no faction.
  int32_t FactionID() const { return Stored().factionid(); }
  void SetFactionID(int32_t factionId) { MutableStored()->set_factionid(factionId); }
};

}  // namespace game

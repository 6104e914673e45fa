#pragma once

#include "engine/app/app.h"
#include "engine/models/model.h"

namespace game {

/// What the player's settings allow, for all models of an `App`.
struct ModelQuality {
  static ModelQuality& Current() { return App::Current().Global<ModelQuality>(); }
  /// The detail that is drawn for the one that is wanted.
  static Detail Limit(Detail wanted) {
    return wanted == Detail::Fine && Current().AllowsFineDetail ? Detail::Fine : Detail::Coarse;
  }

  bool AllowsFineDetail = true;
};

}  // namespace game

#pragma once

#include "engine/core/object.h"

namespace game {

class EngineCallbackService;

/// Takes the client apart while the application goes on running, which shows developers what stays in memory. To end
/// the application, call `App::Quit`.
class CloseEngineService final : public Object {
 public:
  explicit CloseEngineService(EngineCallbackService& engineCallbacks);

  /// Resets the services, destroys the active objects and unloads the assets. If a service's disposal throws, so does
  /// this, and the objects stay.
  void CloseEngine();
};

}  // namespace game

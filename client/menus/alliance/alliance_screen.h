#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/player/alliances/alliance_service.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The base of the alliance screens that talk to the flow.
class BaseAllianceScreen : public SceneComponent, public IEventSender, public IDataInteractor, public IInputReceiver {
 public:
  void ReceiveInput(const std::string&, const EventData&) override {}

 protected:
  static AllianceService& Alliances() { return Services::Get<AllianceService>(); }
};

}  // namespace game

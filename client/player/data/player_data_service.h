#pragma once

#include "client/player/campaigns/player_campaigns.h"
#include "client/player/keys/player_keys.h"
#include "client/player/notifications/player_notifications.h"
#include "client/player/units/player_units.h"
#include "engine/app/services.h"
#include "schemas/protocol/message_kinds.pb.h"

namespace game {

class EntityLibrary;
class ResourceManagerService;

/// The player's state, and all that changes it. It applies what the game server pushes, sends the player's own changes,
/// and keeps the stored half on the device. No request waits for an answer: the server's next messages show the result.
///
/// Each topic is a base class, with its operations and its signals. A new one needs a line here and in the constructor.
class PlayerDataService final : public PlayerAccount,
                                public PlayerUnits,
                                public PlayerKeys,
                                public PlayerCampaigns,
                                public PlayerNotifications,
                                public IInitializationService {
 public:
  PlayerDataService(MainConnection& connection, ResourceManagerService& resources);

  /// Whether the game data is loaded and all that the server pushes after a login has arrived.
  bool IsInitialized() const override;
  /// Null until the game data is loaded.
  const EntityLibrary* Blueprints() const { return entityLibrary_.get(); }

  Signal<> Initialized;

 private:
  /// Subscribes to a kind of message that the server pushes after every login.
  template <auto Method>
  void Await(msgtypes::MsgType kind);

  size_t awaitedKindCount_ = 0;
  Shared<EntityLibrary> entityLibrary_;
};

}  // namespace game

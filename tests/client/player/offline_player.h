// A client with the small game's data. The test plays the server, so it can send messages in any order. The connection
// opens only if the test wants to carry out requests.
#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "client/app/client_setup.h"
#include "client/connection/main_connection.h"
#include "client/flow/registries.h"
#include "client/platform/current_device.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "client/player/store/iap_service.h"
#include "client/player/store/store_service.h"
#include "engine/app/engine_callback_service.h"
#include "schemas/protocol/account.pb.h"
#include "simulation/entities/any_utils.h"
#include "tests/client/connection/scripted_server.h"
#include "tests/client/content/content_host.h"
#include "tests/server/small_game.h"

namespace game {

class OfflineConnection final : public Object {
 public:
  static MainConnection& Get() { return Services::Get<OfflineConnection>().connection_; }

  /// Gives the player's services this connection in place of the network manager's.
  static void Register(const Registries& registries) {
    registries.Factories.Add<OfflineConnection>([] { return MakeOwned<OfflineConnection>(); });
    registries.Factories.Add<PlayerDataService>(
        [] { return MakeOwned<PlayerDataService>(Get(), Services::Get<ResourceManagerService>()); });
    registries.Factories.Add<IAPService>([] {
      return MakeOwned<IAPService>(CurrentDevice().Purchases(), Get(), Services::Get<ResourceManagerService>());
    });
    registries.Factories.Add<StoreService>(
        [] { return MakeOwned<StoreService>(Get(), Services::Get<PlayerDataService>(), Services::Get<IAPService>()); });
    registries.Factories.Add<LeagueService>([] {
      return MakeOwned<LeagueService>(Get(), Services::Get<PlayerDataService>(),
                                      Services::Get<ResourceManagerService>(), Services::Get<EngineCallbackService>());
    });
  }

 private:
  MainConnection connection_{"main", true, {"http://host/42", "routing", "", ""}, std::make_shared<ScriptedServer>()};
};

template <class Body>
void Push(msgtypes::MsgType kind, const std::string& yaml = "{}") {
  OfflineConnection::Get().Publish(kind, server::FromYaml<Body>(yaml));
}

class OfflinePlayerTest : public testing::Test {
 protected:
  void LoadGameData() {
    GameData data = server::SmallGame();
    for (const Document& document : data.AllDocuments()) {
      if (document.Content->ByteSizeLong() > 0)
        app_.Host.Files[document.FileName()] = document.Content->SerializeAsString();
    }
    ASSERT_TRUE(app_.LoadContent());
  }

  static PlayerDataService& Player() { return Services::Get<PlayerDataService>(); }
  static LocalPlayerData& Data() { return Player().Data(); }
  static const Entity* Blueprint(const std::string& id) { return Player().Blueprints()->Get(id); }

  static void PushUnits(const std::string& units) { Push<dtos::inventory::Units>(msgtypes::Units, "units: " + units); }
  static void PushCampaigns(const std::string& campaigns) {
    Push<dtos::inventory::CampaignProgress>(msgtypes::CampaignProgress, "unlockedCampaigns: " + campaigns);
  }

  void OpenConnection() {
    app_.Host.Files["routing.json"] = *ScriptedServer().Routing;
    OfflineConnection::Get().Connect();
    app_.Frames(5);
    OfflineConnection::Get().AuthDone = true;
    app_.Frames(1);
  }
  /// Ends the answers to the oldest request.
  void Acknowledge() {
    dtos::listener::Ack ack;
    ack.set_id(OfflineConnection::Get().RequestUnderWay().value());
    OfflineConnection::Get().Publish(msgtypes::Ack, ack);
    if (takenRequests_ > 0) --takenRequests_;
    app_.Frames(2);
  }

  /// The requests since the last call, each as its kind and its body in text form.
  std::vector<std::string> TakeSent() {
    const std::vector<const NetworkMessage*> requests = OfflineConnection::Get().UnacknowledgedRequests();
    std::vector<std::string> sent;
    for (; takenRequests_ < requests.size(); ++takenRequests_) {
      const NetworkMessage& request = *requests[takenRequests_];
      std::string text = msgtypes::MsgType_Name(request.msgType) + " " + request.data->ShortDebugString();
      std::erase_if(text, [](char c) { return c == '"' || c == '\\'; });
      sent.push_back(text);
    }
    return sent;
  }

  ContentApp app_{{}, [](AppOptions& options) {
                    options.Classes = {};  // the client brings those of the content itself
                    SetUpClient(options, OfflineConnection::Register);
                  }};

 private:
  size_t takenRequests_ = 0;
};

}  // namespace game

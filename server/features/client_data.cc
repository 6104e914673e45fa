// Texts that the client stores with the account. Changes get no answer: the tutorial writes on every `ClientData`, so
// the exchange would never end.
#include "schemas/protocol/account.pb.h"
#include "server/game_server.h"

namespace game::server {
namespace {

constexpr size_t MAX_CLIENT_DATA_KEYS = 64;
constexpr size_t MAX_CLIENT_DATA_BYTES = 32 << 10;

// Without this entry, the client would clear its on-going campaign. The JSON form of campaign 0 has no members.
void StartFirstCampaign(Request& request) { (*request.Player().mutable_clientdata())["OnGoingCampaign"] = "{}"; }

void PushClientData(Request& request) {
  dtos::account::ClientData data;
  *data.mutable_data() = request.Player().clientdata();
  request.Answer(msgtypes::ClientData, data);
}

void SetClientData(Request& request, const dtos::account::ClientDataSet& entry) {
  auto& data = *request.Player().mutable_clientdata();
  data[entry.key()] = entry.value();
  size_t bytes = 0;
  for (const auto& [key, value] : data) bytes += key.size() + value.size();
  Require(data.size() <= MAX_CLIENT_DATA_KEYS && bytes <= MAX_CLIENT_DATA_BYTES, "The client data is too large");
}

void DeleteClientData(Request& request, const dtos::account::ClientDataDel& entry) {
  request.Player().mutable_clientdata()->erase(entry.key());
}

}  // namespace

void AddClientData(Features& features, GameServer&) {
  features.OnRegister.push_back(StartFirstCampaign);
  features.OnLogin.push_back(PushClientData);
  features.Handle(msgtypes::ClientDataSet, SetClientData);
  features.Handle(msgtypes::ClientDataDel, DeleteClientData);
}

}  // namespace game::server

#include "client/player/data/unacknowledged_changes.h"

#include "client/connection/main_connection.h"
#include "schemas/protocol/account.pb.h"
#include "schemas/protocol/inventory.pb.h"

namespace game {

void ApplyUnacknowledgedChanges(const MainConnection& connection, dtos::inventory::Armies& armies) {
  for (const NetworkMessage* request : connection.UnacknowledgedRequests()) {
    if (request->msgType != msgtypes::ArmyUpdate) continue;
    const dtos::inventory::Army& changed = request->As<dtos::inventory::ArmyUpdate>().army();
    for (dtos::inventory::Army& army : *armies.mutable_armies()) {
      if (army.id() == changed.id()) army = changed;
    }
  }
}

void ApplyUnacknowledgedChanges(const MainConnection& connection, dtos::account::ClientData& clientData) {
  for (const NetworkMessage* request : connection.UnacknowledgedRequests()) {
    if (request->msgType == msgtypes::ClientDataSet) {
      const auto& entry = request->As<dtos::account::ClientDataSet>();
      (*clientData.mutable_data())[entry.key()] = entry.value();
    } else if (request->msgType == msgtypes::ClientDataDel) {
      clientData.mutable_data()->erase(request->As<dtos::account::ClientDataDel>().key());
    }
  }
}

}  // namespace game

// After a reconnect, the server pushes the account before it gets the requests that waited meanwhile, and it answers
// neither changes to armies nor to the client data. Taken as it is, such a push would undo those changes on the device
// alone. These functions apply the waiting changes to the pushed message.
#pragma once

namespace dtos::account {
class ClientData;
}
namespace dtos::inventory {
class Armies;
}

namespace game {

class MainConnection;

void ApplyUnacknowledgedChanges(const MainConnection& connection, dtos::inventory::Armies& armies);
void ApplyUnacknowledgedChanges(const MainConnection& connection, dtos::account::ClientData& clientData);

}  // namespace game

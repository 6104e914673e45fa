/*
 * Connects the server's pushes to the topics that apply them, and reports when the client has its
 * first full state. That takes the loaded game data and one message of each awaited kind, in
 * whatever order they come.
 */
#include "client/player/data/player_data_service.h"

#include "client/content/resource_manager_service.h"
#include "schemas/protocol/account.pb.h"

namespace game {

PlayerDataService::PlayerDataService(MainConnection& connection, ResourceManagerService& resources)
    : PlayerAccount(connection), PlayerUnits(this), PlayerKeys(this), PlayerCampaigns(this), PlayerNotifications(this) {
  Await<&PlayerDataService::OnEventProgress>(msgtypes::EventProgress);
  Await<&PlayerDataService::OnCampaignProgress>(msgtypes::CampaignProgress);
  Await<&PlayerDataService::OnWallet>(msgtypes::WalletBalance);
  Await<&PlayerDataService::OnUnits>(msgtypes::Units);
  Await<&PlayerDataService::OnArmies>(msgtypes::Armies);
  Await<&PlayerDataService::OnForges>(msgtypes::Forges);
  Await<&PlayerDataService::OnClientData>(msgtypes::ClientData);
  Await<&PlayerDataService::OnBonusKeys>(msgtypes::ProgressKeys);
  // Not awaited, so being initialized doesn't depend on it.
  connection.Subscribe<&PlayerDataService::OnKeyOpened>(msgtypes::GachaReward, this);
  resources.LoadBlueprints()->Finished(this, [this](const auto& blueprints) {
    entityLibrary_ = blueprints;
    // Needed for the case that the game data comes after the last awaited message.
    if (IsInitialized()) Initialized.Raise();
  });
}

template <auto Method>
void PlayerDataService::Await(msgtypes::MsgType kind) {
  ++awaitedKindCount_;
  Connection().Subscribe(kind, this, [this, kind](IncomingMessage message) {
    (this->*Method)(message);
    // The message is applied before it is counted, so listeners of Initialized find its data. Only
    // the first of a kind can raise the signal; a repeated push can't, until the data is replaced.
    if (Data().ReceivedKinds.insert(kind).second && IsInitialized()) Initialized.Raise();
  });
}

bool PlayerDataService::IsInitialized() const {
  return entityLibrary_ && Data().ReceivedKinds.size() == awaitedKindCount_;
}

}  // namespace game

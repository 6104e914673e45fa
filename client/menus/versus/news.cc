#include "client/menus/versus/news.h"

#include "client/menus/store/store_screen.h"
#include "client/player/store/store_service.h"

namespace game {

void SeasonNews::OnStart() { Follow<&SeasonNews::ShowLeague>(Services::Get<LeagueService>().CurrentLeagueChanged); }

void SeasonNews::ShowLeague() { SetData(Services::Get<LeagueService>().CurrentLeague()); }

void StoreNews::OnStart() { Follow<&StoreNews::ShowOffer>(Services::Get<StoreService>().UnitOfferUpdated); }

void StoreNews::ShowOffer() { GetComponent<UnitOfferDisplay>()->SetData(Services::Get<StoreService>().UnitOffer()); }

}  // namespace game

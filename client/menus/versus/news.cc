#include "client/menus/versus/news.h"

#include "client/menus/events/event_campaigns_button.h"
#include "client/menus/store/store_screen.h"
#include "client/menus/widgets/teaser_box.h"
#include "client/player/events/events_service.h"
#include "client/player/store/store_service.h"
#include "engine/assets/codecs.h"

namespace game {

void EventNews::Describe(Fields& fields) { fields.Add("banner", banner_); }

void EventNews::OnCreated() {
  if (WhyNoEvents() || !Services::Get<EventsService>().GetDisplayedEvent()) return;
  GetComponent<TeaserBox>()->AddBanner(banner_);
}

void StoreNews::OnStart() { Follow<&StoreNews::ShowOffer>(Services::Get<StoreService>().UnitOfferUpdated); }

void StoreNews::ShowOffer() { GetComponent<UnitOfferDisplay>()->SetData(Services::Get<StoreService>().UnitOffer()); }

}  // namespace game

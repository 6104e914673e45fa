#pragma once

#include "client/menus/campaign/base_campaign_selection_screen.h"
#include "client/menus/campaign/campaign_display.h"
#include "client/player/events/events_service.h"

namespace game {

class CountdownTimer;

/// An event's card: that of a campaign, with a countdown to the event's end or start. Its difficulties close when the
/// event is over.
///
///     CampaignDisplay: {...}
///     EventCampaignDisplay: {endTimer: Ends, startTimer: Starts}
class EventCampaignDisplay final : public BaseObjectDisplay<Shared<EventCampaignData>> {
 public:
  void Describe(Fields& fields) override;
  Routine UpdateData(Shared<EventCampaignData> data) override;

 private:
  void OnDataChanged() override;
  void OnFrame() override;

  Ref<CountdownTimer> endTimer_, startTimer_;
  bool isFinished_ = false;
};

///     EventCampaignCollectionDisplay: {elementTemplate: event_card.yaml}
class EventCampaignCollectionDisplay final : public BaseObjectCollectionDisplay<Shared<EventCampaignData>> {};

/// The events that run, and then the next run of each other one. It fills itself again whenever one starts or ends.
/// menus/events/events.yaml shows its fields.
class EventCampaignSelectionScreen final : public BaseCampaignSelectionScreen {
 public:
  void Describe(Fields& fields) override;
  void ExplainLock(const DifficultySelectionData& difficulty) override;

 private:
  void OnCreated() override;
  void Reload() { Start(Populate()); }
  Routine Populate() override;
  std::optional<Campaign> FindCampaign(int32_t id) const override;
  void MakeOnGoing(const DifficultySelectionData& difficulty) override;
  void Reset(const Campaign& campaign, int32_t difficulty, ServerRequest* request) override;
  int32_t GetNextSiege(const DifficultySelectionData& difficulty) const override;
  void OnReset(const DifficultySelectionData& difficulty) override;

  static List<Shared<EventCampaignData>> ListEvents(const EventProgress& progress);

  Ref<EventCampaignCollectionDisplay> campaignCollectionDisplay_;
};

}  // namespace game

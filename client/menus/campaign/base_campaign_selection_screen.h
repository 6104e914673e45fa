#pragma once

#include <optional>
#include <string>

#include "client/connection/server_request.h"
#include "client/flow/screen_parts.h"
#include "client/menus/campaign/difficulty_selector.h"

namespace game {

class ScrollRectPaginator;

/// What the choice of a story campaign and that of an event have in common. It first shows what the player saw last
/// time, and then plays what has changed since. Meanwhile it takes no touches, and the back key does nothing.
///
///     paginator: Campaigns
///     inputBlocker: Blocker
///     waitingForServerIndicator: Waiting     # while the server starts a difficulty over
class BaseCampaignSelectionScreen : public SceneComponent,
                                    public ICampaignSelectionScreen,
                                    public IEventSender,
                                    public IInputReceiver {
 public:
  static constexpr char SELECT_EVENT[] = "Select";
  static constexpr char REWARDS_EVENT[] = "Rewards";
  static constexpr char LORE_EVENT[] = "Lore";
  static constexpr char START_OVER_EVENT[] = "StartOver";
  static constexpr char LOCKED_EVENT[] = "ShowNotificationPopup";
  static constexpr char BACK_EVENT[] = "Back";
  static constexpr char RESET_INPUT[] = "Reset";
  static constexpr char LEAVE_INPUT[] = "Leave";

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

  void PlayCampaignDifficulty(const DifficultySelectionData& difficulty) final;
  void StartOver(const DifficultySelectionData& difficulty) final;
  void ViewRewards(const DifficultySelectionData& difficulty) final;
  void ViewCampaignInfo(const std::string& loreTerm, const std::string& headerTerm) final;
  void ExplainLock(const DifficultySelectionData& difficulty) override;

 protected:
  void OnStart() override { Start(Open()); }

  /// Fills the screen, and plays what has changed.
  virtual Routine Populate() = 0;
  virtual std::optional<Campaign> FindCampaign(int32_t id) const = 0;
  virtual void MakeOnGoing(const DifficultySelectionData& difficulty) = 0;
  virtual void Reset(const Campaign& campaign, int32_t difficulty, ServerRequest* request) = 0;
  /// The next siege of the difficulty, counted from 0. The server has started it over when this is 0.
  virtual int32_t GetNextSiege(const DifficultySelectionData& difficulty) const = 0;
  virtual void OnReset(const DifficultySelectionData& difficulty) = 0;

  /// Populates the screen, which takes no touches meanwhile.
  Routine Open();
  bool IsBlocked() const { return inputBlocker_->IsActiveSelf(); }

  Ref<ScrollRectPaginator> paginator_;

 private:
  Routine ResetSelected();

  Ref<SceneObject> inputBlocker_, waitingForServerIndicator_;
  DifficultySelectionData selected_;
  ServerRequest reset_;
};

/// Asks before a difficulty is started over.
///
///     StartOverPopup:
///       difficultyStyles: styles/difficulties.yaml
///       campaign: Name
///       message: Message
///       image: Difficulty
class StartOverPopup final : public SceneComponent, public IDataInteractor {
 public:
  static constexpr DataKey<std::string> CAMPAIGN_TITLE{"campaignTitle"};
  static constexpr DataKey<int32_t> DIFFICULTY{"difficulty"};

  void Describe(Fields& fields) override;
  void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) override;

 private:
  Ref<CampaignDifficultyStyleLibrary> difficultyStyles_;
  Ref<DynamicLocalize> campaign_, message_;
  Ref<Image> image_;
};

}  // namespace game

// The end of a season of ranked play, and the start of the next. content/flow/seasons.yaml leads from one to the other.
//
// Their animators have the bool "IsReady", which is true once the server has said what there is to show.
#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/object_display.h"
#include "schemas/reward_keys.pb.h"

namespace game {

class CountdownTimer;
class DynamicLocalize;
class Label;

/// A row of prizes, from the templates of match results:
///
///     container: Prizes
///     hardCurrencyTemplate: menus/results/rewards/gems.yaml
///     keyTemplate: menus/results/rewards/key.yaml
///     softCurrencyTemplate: menus/results/rewards/gold.yaml
struct LeaguePrizes {
  void Describe(Fields& fields);
  void Show(const Wealth& wealth, const std::vector<Shared<core::GachaKey>>& keys) const;

  Ref<SceneObject> Container;
  Ref<SceneObject> HardCurrencyTemplate;
  Ref<SceneObject> KeyTemplate;
  Ref<SceneObject> SoftCurrencyTemplate;
};

/// Introduces the player's league: the season's number, the time that is left, and the prize for the first rank.
/// menus/seasons/start.yaml shows its fields.
class LeagueStartScreen final : public BaseObjectDisplay<Shared<League>>, public IEventSender {
 public:
  static constexpr char CLOSE_EVENT[] = "Close";

  void Describe(Fields& fields) override;
  void Close() { SendEvent(CLOSE_EVENT); }

 private:
  void OnStart() override { Start(ShowCurrentLeague()); }
  Routine ShowCurrentLeague();
  void OnDataChanged() override;

  Ref<DynamicLocalize> header_;
  Ref<CountdownTimer> timer_;
  LeaguePrizes prizes_;
};

/// Claims the prize of one ended league, and shows it with the player's rank and rating. Its animator also has the
/// number of the prize as "Prize": 1 for the best, and 0 for a rank that wins none or a player who has no rank. The
/// bool "IsRanked" tells these two apart. menus/seasons/end.yaml shows its fields.
class LeagueEndScreen final : public BaseObjectDisplay<Shared<LeagueResult>>,
                              public IEventSender,
                              public IDataInteractor,
                              public IInputReceiver {
 public:
  /// The back key. While the claim is under way, it does nothing.
  static constexpr char CONTINUE_INPUT[] = "Continue";
  /// With all that the keys gave as one "reward", for a flow that leads to the reveal at once. The keys themselves are
  /// in the layer's data, for the `LeagueRewardsScreen`.
  static constexpr char OPEN_KEY_EVENT[] = "OpenKey";
  static constexpr char NO_KEYS_EVENT[] = "NoKeys";
  static constexpr float REWARD_INTERVAL_DURATION = 0.333f;

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  /// The animation calls it when it is time for the prizes.
  void ShowPrizes();
  void Close();

 private:
  void OnStart() override { Start(Claim()); }
  Routine Claim();
  void OnDataChanged() override;

  Ref<DynamicLocalize> header_;
  Ref<Label> playerRatingDisplay_;
  Ref<DynamicLocalize> playerRankDisplay_;
  LeaguePrizes prizes_;
};

}  // namespace game

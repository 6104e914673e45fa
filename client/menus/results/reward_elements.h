#pragma once

#include "client/player/leagues/league_service.h"
#include "client/toolkit/object_display.h"
#include "engine/scene/instantiate.h"
#include "schemas/reward_keys.pb.h"

// The small panels that stand in a row on a result screen, each with one thing that the player has got.
// content/assets/menus/results/rewards/ shows their fields.

namespace game {

class DynamicLocalize;
class Entity;
class GainText;
class Image;
class Label;
class LeagueMemberCollectionDisplay;

class ResultsRewardBase : public SceneComponent {
 public:
  /// Sets the trigger "IsReady" of the animator beside it. With a delay, it does nothing on an inactive object.
  void PlayIntroAnimation(float delay);
  /// Ends the delay. Returns whether there was any left.
  bool HurryIntro();
  /// Returns false if it has used the tap itself, so that the screen must stay.
  virtual bool OnTap() { return true; }

 private:
  Routine PlayIntroLater(float delay);

  RoutineHandle laterIntro_;
};

/// Adds a copy of the template to the row, and returns its component.
template <std::derived_from<ResultsRewardBase> Element>
Ref<Element> AddReward(const SceneObject& elementTemplate, SceneObject& row) {
  return Instantiate(elementTemplate, &row)->GetComponent<Element>();
}

/// Lets the active elements below the row appear one after another, each `interval` seconds after the one before.
void PlayRewardIntros(const SceneObject& row, float interval);

/// An amount of the currency that its template shows.
class ResultsCurrencyReward final : public ResultsRewardBase {
 public:
  void Describe(Fields& fields) override;
  /// 0 hides the element. A negative amount means that the player has reached the currency's limit.
  void SetCurrencyAmount(int32_t amount);

 private:
  void DisplayAmount(int32_t amount);
  void SetDisabled();

  Ref<Label> currencyLabel_;
  Ref<Image> currencyIcon_;             // optional
  Ref<SceneObject> limitReachedLabel_;  // optional
};

/// A key, through the displays of a key below it.
class ResultsKeyReward final : public ResultsRewardBase {
 public:
  void Describe(Fields& fields) override;
  void SetData(const Shared<core::GachaKey>& key, bool forgesFull);

 private:
  Ref<SceneObject> keyNameLabel_;
  Ref<SceneObject> forgesFullLabel_;  // optional
};

/// The change of the rating, and after a tap the player's place in their league.
class ResultsPvpReward final : public ResultsRewardBase {
 public:
  void Describe(Fields& fields) override;
  /// The league may be null.
  void SetData(int32_t eloGained, Shared<League> league);
  bool OnTap() override;

 private:
  void ShowElo();
  /// Returns false if the player isn't in its table.
  bool ShowLeague();

  Ref<SceneObject> eloGainContainer_;
  Ref<GainText> eloGainLabel_;
  Ref<SceneObject> leagueContainer_;
  Ref<LeagueMemberCollectionDisplay> leagueMemberDisplay_;
  int32_t eloGained_ = 0;
  Shared<League> league_;
  bool hasShownLeague_ = false;
};

/// A unit that has become available.
class ResultsUnitUnlockReward final : public ResultsRewardBase {
 public:
  void Describe(Fields& fields) override;
  void SetData(const Entity* unitEntity);

 private:
  Ref<DynamicLocalize> nameLabel_;
};

}  // namespace game

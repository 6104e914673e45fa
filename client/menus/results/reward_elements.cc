#include "client/menus/results/reward_elements.h"

#include <algorithm>

#include "base/log.h"
#include "client/menus/leagues/league_rows.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/displays/pass_on.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/gain_text.h"
#include "client/toolkit/text/number_text.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void ResultsRewardBase::PlayIntroAnimation(float delay) {
  if (delay > 0) {
    if (Owner().IsActive()) laterIntro_ = Start(PlayIntroLater(delay));
  } else if (const Ref<Animator> animator = GetComponent<Animator>()) {
    animator->SetTrigger("IsReady");
  }
}

bool ResultsRewardBase::HurryIntro() {
  if (!laterIntro_.IsRunning()) return false;
  laterIntro_.Stop();
  PlayIntroAnimation(0);
  return true;
}

Routine ResultsRewardBase::PlayIntroLater(float delay) {
  co_await Seconds(delay);
  PlayIntroAnimation(0);
}

void PlayRewardIntros(const SceneObject& row, float interval) {
  float delay = 0;
  for (const auto& element : row.GetComponentsInChildren<ResultsRewardBase>())
    element->PlayIntroAnimation(delay += interval);
}

// ---- Currencies

void ResultsCurrencyReward::Describe(Fields& fields) {
  fields.Add("currencyLabel", currencyLabel_);
  fields.Add("currencyIcon", currencyIcon_);
  fields.Add("limitReachedLabel", limitReachedLabel_);
}

void ResultsCurrencyReward::SetCurrencyAmount(int32_t amount) {
  Owner().SetActive(amount != 0);
  DisplayAmount(amount);
  if (amount < 0) SetDisabled();
}

void ResultsCurrencyReward::DisplayAmount(int32_t amount) {
  ShowNumber(*currencyLabel_, std::max(amount, 0));
  if (limitReachedLabel_) limitReachedLabel_->SetActive(amount < 0);
}

void ResultsCurrencyReward::SetDisabled() {
  const Color grey{0.5f, 0.5f, 0.5f, 1};
  currencyLabel_->SetColor(grey);
  if (currencyIcon_) currencyIcon_->SetColor(grey);
}

// ---- Keys

void ResultsKeyReward::Describe(Fields& fields) {
  fields.Add("keyNameLabel", keyNameLabel_);
  fields.Add("forgesFullLabel", forgesFullLabel_);
}

void ResultsKeyReward::SetData(const Shared<core::GachaKey>& key, bool forgesFull) {
  PassOn(key, *this);
  keyNameLabel_->SetActive(!forgesFull);
  if (forgesFullLabel_) forgesFullLabel_->SetActive(forgesFull);
}

// ---- The rating

void ResultsPvpReward::Describe(Fields& fields) {
  fields.Add("eloGainContainer", eloGainContainer_);
  fields.Add("eloGainLabel", eloGainLabel_);
  fields.Add("leagueContainer", leagueContainer_);
  fields.Add("leagueMemberDisplay", leagueMemberDisplay_);
}

void ResultsPvpReward::SetData(int32_t eloGained, Shared<League> league) {
  eloGained_ = eloGained;
  league_ = std::move(league);
  ShowElo();
}

void ResultsPvpReward::ShowElo() {
  eloGainContainer_->SetActive(true);
  leagueContainer_->SetActive(false);
  eloGainLabel_->SetData(eloGained_);
}

bool ResultsPvpReward::OnTap() { return !league_ || std::exchange(hasShownLeague_, true) || !ShowLeague(); }

bool ResultsPvpReward::ShowLeague() {
  using dtos::league::LeagueMember;
  const auto& members = league_->Message.members();
  const auto own = std::ranges::find(members, Services::Get<PlayerDataService>().PlayerID(), &LeagueMember::playerid);
  if (own == members.end()) {
    Log::Warning("[ResultsPvpReward] The player isn't in the table of league {}", league_->Message.id());
    return false;
  }
  const int count = std::min(3, members.size());
  const auto first =
      members.begin() + std::clamp(static_cast<int>(own - members.begin()) - 1, 0, members.size() - count);
  eloGainContainer_->SetActive(false);
  leagueContainer_->SetActive(true);
  leagueMemberDisplay_->SetData(MakeList(std::vector<LeagueMember>(first, first + count)));
  return true;
}

// ---- Units

void ResultsUnitUnlockReward::Describe(Fields& fields) { fields.Add("nameLabel", nameLabel_); }

void ResultsUnitUnlockReward::SetData(const Entity* unitEntity) {
  const Shared<Entity> unit(Shared<Entity>(), unitEntity);  // blueprints outlive every screen
  if (const auto portrait = GetComponentInChildren<IObjectDisplay<Shared<Entity>>>()) portrait->SetData(unit);
  nameLabel_->SetTerm(GetName(unitEntity));
}

}  // namespace game

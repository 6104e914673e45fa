#include "client/menus/campaign/campaign_display.h"

#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"

namespace game {

void CampaignDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("campaignTitle", campaignTitle_);
  fields.Add("campaignDescription", campaignDescription_);
  fields.Add("campaignNumber", campaignNumber_);
  fields.Add("campaignImage", campaignImage_);
  fields.Add("campaignIcon", campaignIcon_);
  fields.Add("difficulties", difficulties_);
  fields.Add("difficultyButtonTemplate", difficultyButtonTemplate_);
  fields.Add("ReadMore", &CampaignDisplay::ReadMore);
  fields.Add("ExplainLock", &CampaignDisplay::ExplainLock);
}

void CampaignDisplay::OnDataChanged() {
  const Campaign& campaign = data_->Shown;
  const Ref<CampaignAsset> asset = CampaignAsset::Load(campaign);
  if (!asset) return;
  campaignTitle_->SetTerm(campaign.Title());
  asset->CampaignStyle.ApplyTo(campaignTitle_->Target());
  campaignDescription_->SetTerm(campaign.Description());
  campaignImage_->SetSprite(asset->Image);
  if (campaignNumber_) campaignNumber_->SetVariable("NUM", campaign.Id());
  if (campaignIcon_) campaignIcon_->SetSprite(asset->CampaignStyle.Icon);
  GetComponent<Animator>()->SetBool("Locked", data_->IsLocked);
  GetComponent<Animator>()->Play(data_->IsLocked ? "Locked" : "Normal");

  for (const Ref<CampaignDifficultySelector>& selector : std::exchange(selectors_, {})) selector->Owner().Destroy();
  for (CampaignDifficultyData difficulty : data_->Difficulties) {
    if (const auto* levels = asset->GetDifficultyLevel(difficulty.SelectionData.DifficultyIndex)) {
      difficulty.MinLevel = levels->MinLevel;
      difficulty.MaxLevel = levels->MaxLevel;
    }
    const auto& selector = selectors_.emplace_back(Instantiate(*difficultyButtonTemplate_, difficulties_.Get()));
    selector->SetData(difficulty);
  }
}

Routine CampaignDisplay::ShowPage() {
  const Ref<ScrollRectPaginator> paginator = GetComponentInParents<ScrollRectPaginator>();
  if (!paginator) co_return;
  paginator->SetPage(static_cast<int>(Owner().SiblingIndex()), false);
  co_await Seconds(WAIT_TIME_FOR_PAGE_CHANGE);
}

Routine CampaignDisplay::UpdateData(Shared<CampaignData> data) {
  const Shared<CampaignData> before = std::exchange(data_, data);
  const Ref<Animator> animator = GetComponent<Animator>();
  bool hasChanged = false;
  if (animator->GetBool("Locked") != data->IsLocked) {
    Routine turn = ShowPage();
    co_await turn;
    animator->SetBool("Locked", data->IsLocked);
    while (!animator->IsInState(data->IsLocked ? "Locked" : "Normal")) co_await NextFrame();
    hasChanged = true;
  }
  for (size_t i = 0; i < selectors_.size(); ++i) {
    const CampaignDifficultyData& now = data->Difficulties[i];
    const CampaignDifficultyData& then = before->Difficulties[i];
    if (now.State == then.State && now.IsNew == then.IsNew) continue;
    if (!std::exchange(hasChanged, true)) {
      Routine turn = ShowPage();
      co_await turn;
    }
    Routine update = selectors_[i]->UpdateData(now);
    co_await update;
  }
  if (hasChanged) co_await Seconds(WAIT_TIME_AFTER_UNLOCK);
}

void CampaignDisplay::ReadMore() {
  GetComponentInParents<ICampaignSelectionScreen>()->ViewCampaignInfo(data_->Shown.Lore(), data_->Shown.Title());
}

void CampaignDisplay::ExplainLock() {
  if (!data_->IsLocked || data_->Difficulties.empty()) return;
  GetComponentInParents<ICampaignSelectionScreen>()->ExplainLock(data_->Difficulties[0].SelectionData);
}

}  // namespace game

#include "client/battle/hud/displays/tips.h"

#include <algorithm>

#include "base/log.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/steps/tip_data.h"
#include "client/content/documents.h"
#include "client/content/resource_manager_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"
#include "engine/widgets/button.h"
#include "master_data/campaigns.h"
#include "schemas/client/tutorial.pb.h"

namespace game {

namespace {

/// Null if there is no tip for the siege.
EventData FindTip(const GameFacade& game) {
  const auto tutorial = GetDocument<client::TutorialData>();
  for (const client::TutorialData::TutorialTipData& tip : tutorial->inspectionphasetips()) {
    if (std::ranges::count(tip.szozizids(), game.ZozizData().szozizid()) > 0) return MakeTipData(tip);
  }
  return nullptr;
}

}  // namespace

void HUDTipButton::OnMatchFound() {
  tip_ = FindTip(*game_);
  if (!tip_) return;
  GetComponentInChildren<Button>()->Clicked.Subscribe<&HUDTipButton::OpenTip>(this);
  SetVisible(true);
}

void HUDTipButton::SetVisible(bool visible) {
  const Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
  group->SetAlpha(visible ? 1 : 0);
  group->SetInteractable(visible);
  group->SetBlocksRaycasts(visible);
}

void SiegeTip::Describe(Fields& fields) { fields.Add("panel", panel_); }

void SiegeTip::OnCreated() { panel_->SetActive(false); }

void SiegeTip::OnMatchFound() {
  const EventData tip = FindTip(*game_);
  if (!tip) return;
  panel_->SetActive(true);
  GetComponent<IngameTipsPopup>()->ReceiveInput("", tip);
}

Ref<Image> IngameTipsImage::GetTipImage() const { return GetComponent<Image>(); }

void IngameTipsPopup::Describe(Fields& fields) {
  fields.Add("textsRoot", textsRoot_);
  fields.Add("textTemplate", textTemplate_);
  fields.Add("imagesRoot", imagesRoot_);
  fields.Add("imageTemplate", imageTemplate_);
}

void IngameTipsPopup::ReceiveInput(const std::string&, const EventData& eventData) {
  if (!eventData->Has(TIP_TEXTS.ID)) Log::Warning("[IngameTipsPopup] no tip texts received!");
  if (!eventData->Has(TIP_IMAGES.ID)) Log::Warning("[IngameTipsPopup] no tip images received!");
  // A second input replaces the tip.
  DestroyChildrenImmediate(*textsRoot_);
  AddTiptexts(eventData->Get(TIP_TEXTS));
  if (!imagesRoot_) return;
  DestroyChildrenImmediate(*imagesRoot_);
  AddTipImages(eventData->Get(TIP_IMAGES));
}

void IngameTipsPopup::AddTiptexts(const std::vector<std::string>& texts) {
  for (const std::string& term : texts) {
    const Ref<SceneObject> text = Instantiate(*textTemplate_, textsRoot_.Get());
    text->GetComponentInChildren<DynamicLocalize>()->SetTerm(term);
    GetRectTransform(*text).FillParent();
  }
}

void IngameTipsPopup::AddTipImages(const std::vector<std::string>& images) {
  for (const std::string& name : images) {
    Services::Get<ResourceManagerService>().LoadAsset<Sprite>(name)->Finished(
        this, [this](const Ref<Sprite>& sprite) { OnTipImageLoaded(sprite); });
  }
}

void IngameTipsPopup::OnTipImageLoaded(const Ref<Sprite>& sprite) {
  if (!IsActiveAndEnabled()) return;
  const Ref<SceneObject> picture = Instantiate(*imageTemplate_, imagesRoot_.Get());
  picture->GetComponentInChildren<IngameTipsImage>()->GetTipImage()->SetSprite(sprite);
  GetRectTransform(*picture).FillParent();
}

}  // namespace game

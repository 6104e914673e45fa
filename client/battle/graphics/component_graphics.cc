#include "client/battle/graphics/component_graphics.h"

#include "client/battle/view/game_view.h"
#include "engine/assets/codecs.h"
#include "simulation/abilities/capabilities.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/type_cache.h"

namespace game {

/// The name of a component's class, as in game data.
template <>
struct Codec<const ComponentType*> {
  static void Read(const YamlNode& node, const ComponentType*& type, AssetReader&) {
    type = TypeCache::Get(node.AsText());
    if (!type || !type->IsStored()) node.Fail("there is no component '" + node.AsText() + "'");
  }
};

void ComponentGraphics::Describe(Fields& fields) {
  fields.Add("type", type_);
  fields.Add("disableDelay", disableDelay_);
  fields.Add("onHideCallbacks", onHideCallbacks_);
}

void ComponentGraphics::OnCreated() {
  progressVisualizers_ = GetComponentsInChildren<IProgressVisualizer>(Inactive::Include);
  // An object that starts inactive is created only when it is first shown.
  if (!ViewItem()) Owner().SetActive(false);
}

void ComponentGraphics::SetViewItem(const Ref<GameViewItem>& viewItem) {
  if (ViewItem()) {
    ViewItem()->ComponentAdded.UnsubscribeAll(this);
    ViewItem()->ComponentRemoved.UnsubscribeAll(this);
  }
  IViewItemInteractor::SetViewItem(viewItem);
  if (!viewItem || !type_) return;

  viewItem->ComponentAdded.Subscribe<&ComponentGraphics::OnComponentAdded>(this);
  viewItem->ComponentRemoved.Subscribe<&ComponentGraphics::OnComponentRemoved>(this);
  Owner().SetActive(viewItem->HasComponent(*type_) && !viewItem->HasComponent<DeadComponent>());
}

void ComponentGraphics::OnFrame() {
  if (progressVisualizers_.empty() || !ViewItem() || !type_) return;
  // The latest value, because an effect that is renewed starts its time again.
  const GameViewItem::SharedComponent component = ViewItem()->GetComponent(*type_);
  const auto* timed = component ? ComponentAs<IProgressComponent>(component.get()) : nullptr;
  if (!timed) return;

  const auto progress = static_cast<float>(timed->GetProgress(ViewItem()->View().Time()));
  for (const Ref<IProgressVisualizer>& visualizer : progressVisualizers_) {
    if (visualizer) visualizer->SetProgress(progress);
  }
}

void ComponentGraphics::OnComponentAdded(const GameViewItem::SharedComponent& component) {
  if (&component->Type() != type_) return;
  // It may be in the middle of hiding. This ends that, and starts its effects again.
  Owner().SetActive(false);
  Owner().SetActive(true);
}

void ComponentGraphics::OnComponentRemoved(const GameViewItem::SharedComponent& component) {
  if (&component->Type() != type_) return;
  Owner().IsActive() ? void(Start(Hide())) : Owner().SetActive(false);
}

Routine ComponentGraphics::Hide() {
  onHideCallbacks_.Raise();
  if (disableDelay_ > 0) co_await Seconds(disableDelay_);
  Owner().SetActive(false);
}

}  // namespace game

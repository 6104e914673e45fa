#include "client/battle/view/game_view.h"

#include <algorithm>

#include "base/log.h"
#include "client/battle/runner/game_controller.h"
#include "client/battle/view/interpolator_types.h"
#include "client/battle/view/transform_interpolator.h"
#include "client/battle/view/zoziz_engine_preview_component.h"
#include "client/content/resource_manager_service.h"
#include "engine/app/app.h"
#include "engine/core/guard.h"
#include "simulation/combat/damage_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_input.h"
#include "simulation/match/game_model.h"
#include "simulation/match/playable_army.h"
#include "simulation/match/preview_components.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/physics/transform_component.h"
#include "simulation/units/name_components.h"

namespace game {
namespace {

bool HasLiving(const std::vector<Ref<Object>>& blockers) {
  return std::ranges::any_of(blockers, [](const Ref<Object>& blocker) { return static_cast<bool>(blocker); });
}

/// Searches from the end, where the entries of recent items are.
template <class List, class Predicate>
void EraseLast(List* list, Predicate isMeant) {
  const auto found = std::find_if(list->rbegin(), list->rend(), isMeant);
  if (found != list->rend()) list->erase(std::next(found).base());
}

std::shared_ptr<const GameItem> MakePreviewRecord(const Entity& blueprint, const Fixed3& position, int32_t level,
                                                  int32_t factionId, Fixed time) {
  auto record = std::make_shared<GameItem>(blueprint.UID(), 0);
  const auto add = [&](std::shared_ptr<const Component> component) {
    record->Add({time, ComponentSnapshot::Type::Change, std::move(component)});
  };

  const auto transform = std::make_shared<TransformComponent>();
  transform->SetPosition(position);
  transform->SetRotation({0, Fixed2::SignedAngle(Fixed2::Down, Fixed2(position.X, position.Z).Normalized()), 0});
  add(transform);

  const auto graphic = std::make_shared<GraphicComponent>();
  graphic->SetGraphic(GetPreviewGraphic(&blueprint).value_or(""));
  add(graphic);

  const auto info = std::make_shared<PreviewInfoComponent>();
  info->SetIsPreviewFor(blueprint.UID());
  info->SetLevel(level);
  info->SetFactionID(factionId);
  add(info);

  if (const auto* engine = blueprint.TryGetComponent<ZozizEngineComponent>()) {
    add(std::make_shared<ZozizEnginePreviewComponent>(*engine));
  }
  return record;
}

}  // namespace

GameView::GameView(const GameConfig& config, std::vector<IViewFaction*> factions, int32_t localPlayerID,
                   game::GameController& controller, const IReadOnlyEntitySet& entities)
    : config_(config),
      factions_(std::move(factions)),
      localPlayerID_(localPlayerID),
      controller_(controller),
      entities_(entities),
      interpolatorTypes_(App::Current().Global<InterpolatorTypes>()),
      container_(SceneObject::Create("GameView")) {
  if (!interpolatorTypes_.Find(component_type<GraphicComponent>)) return;
  // An explosion is over before a graphic that it asked for could be there.
  for (const Entity* blueprint : entities_) {
    const std::string graphic = GetGraphic(blueprint).value_or("");
    if (!graphic.empty() && blueprint->HasComponent<DamageComponent>()) LoadGraphic(graphic);
  }
}

IViewFaction* GameView::GetFaction(int32_t factionIdentifier) const {
  const auto found = std::ranges::find(factions_, factionIdentifier, &IViewFaction::FactionIdentifier);
  return found == factions_.end() ? nullptr : *found;
}

bool GameView::Initialized() const {
  return std::ranges::all_of(activeItems_, [](const GameViewItem* item) { return item->Initialized(); });
}

LoadRequest<Ref<SceneObject>>* GameView::LoadGraphic(const std::string& uid) {
  const auto [entry, isNew] = graphics_.try_emplace(uid);
  try {
    if (isNew) entry->second = Services::Get<ResourceManagerService>().LoadAsset<SceneObject>(uid);
  } catch (const std::exception& error) {
    Log::Warning("[GameView] The graphic '{}' is left out: {}", uid, error.what());
  }
  return entry->second.get();
}

GameViewItem* GameView::GetViewItem(std::string_view id) const {
  const auto found = itemsById_.find(id);
  return found == itemsById_.end() ? nullptr : found->second;
}

std::vector<GameViewItem*> GameView::GetViewItems(const std::function<bool(const GameViewItem&)>& predicate) const {
  std::vector<GameViewItem*> found;
  for (const Owned<GameViewItem>& item : viewItems_) {
    if (!predicate || predicate(*item)) found.push_back(item.get());
  }
  return found;
}

std::vector<const GameViewItem*> GameView::GetItemsWith(bool (*isWanted)(IGameItemInterpolator*)) const {
  std::vector<const GameViewItem*> items;
  for (const auto& [type, known] : classes_) {
    if (known.Instances.empty() || !isWanted(known.Instances.front())) continue;
    for (const IGameItemInterpolator* interpolator : known.Instances) items.push_back(&interpolator->ViewItem());
  }
  std::ranges::sort(items, {}, &GameViewItem::order_);
  items.erase(std::unique(items.begin(), items.end()), items.end());
  return items;
}

void GameView::OnInterpolatorAdded(IGameItemInterpolator& interpolator) {
  InterpolatorClass& known = classes_[typeid(interpolator)];
  known.Instances.push_back(&interpolator);
  known.Added.RaiseGuarded("OnInterpolatorsAdded", interpolator);
}

void GameView::OnInterpolatorRemoved(IGameItemInterpolator& interpolator) {
  EraseLast(&classes_[typeid(interpolator)].Instances, [&](const auto* other) { return other == &interpolator; });
}

void GameView::SelectItem(GameViewItem* item, bool force) {
  if (force || !HasLiving(selectBlockers_)) selectedItem_ = item;
}

void GameView::DeselectItem(bool force) {
  if (force || !HasLiving(deselectBlockers_)) selectedItem_ = nullptr;
}

void GameView::UnregisterSelectBlocker(Object* blocker) {
  EraseLast(&selectBlockers_, [&](const Ref<Object>& other) { return other.Get() == blocker; });
}

void GameView::UnregisterDeselectBlocker(Object* blocker) {
  EraseLast(&deselectBlockers_, [&](const Ref<Object>& other) { return other.Get() == blocker; });
}

void GameView::Sync(GameModel& model, const ObjectStateBuffer& state) {
  // When the match skips ahead, several frames are observed in a row. A record holds only what changed, so the
  // interpolators have to see each one.
  if (!isFrameShown_) {
    const size_t seen = explosions_.size();
    frameTime_ = frameDuration_;
    isCatchingUp_ = true;
    UpdateItems();
    isCatchingUp_ = false;
    // Nobody saw these, and after a broken connection the blows of many seconds would all be shown at once.
    for (size_t i = seen; i < explosions_.size(); ++i) {
      const auto* transform = explosions_[i]->TryGetInterpolator<TransformInterpolator>();
      if (transform && transform->Transform()) transform->Transform()->Owner().DestroyImmediate();
    }
  }
  SyncFactions(model);
  RemoveDeployedPreviews(Fixed::One);
  // Commands of the last moments are never run, so the ghosts of their cards would stay on the field behind the result.
  if (controller_.GameFinished()) {
    for (GameViewItem* item : std::vector(activeItems_)) {
      if (!item->IsAlive() || !item->HasComponent<PreviewInfoComponent>()) continue;
      std::erase(locallyPreviewedEntityIds_, item->ID);
      Destroy(item);
    }
  }
  if (isDisposed_) return;
  DestroyBurntOutExplosions();

  ReadDeployments(state);
  // The clock goes on from where it is. Displayed frames rarely end where simulated ones do, and all movement would
  // stutter if each simulated frame were shown from its start.
  frameTime_ -= frameDuration_;
  frameStartTime_ = state.StartTime;
  frameDuration_ = state.EndTime - state.StartTime;
  isFrameShown_ = false;
  for (size_t i = 0; i < state.GameItems.size(); ++i) {
    // The other thread has just written them.
    if (i + 4 < state.GameItems.size()) __builtin_prefetch(state.GameItems[i + 4].get());
    const std::shared_ptr<const GameItem>& record = state.GameItems[i];
    if (!IsLocalPreview(*record)) Guard(this, "Sync", [&] { Attach(record); });
  }
}

void GameView::SyncFactions(const GameModel& model) {
  for (IViewFaction* shown : factions_) {
    const PlayerFaction* faction = model.GetPlayerFaction(shown->FactionIdentifier());
    if (!faction) continue;
    shown->NextUnitDeploymentTime = faction->NextUnitDeploymentTime();
    shown->HasUnitsInScene = faction->HasUnitsInScene();
    shown->DeployableUnits = faction->DeployableUnits();
    shown->CooldownMultiplier = faction->AddAllModifiers(Fixed::One);
  }
}

void GameView::ReadDeployments(const ObjectStateBuffer& state) {
  deployments_.clear();
  // The opponent may have the same unit, so only the local player's commands count.
  const core::PlayerInputFrame* input = state.InputFrame ? GetPlayerInput(*state.InputFrame, localPlayerID_) : nullptr;
  if (!input) return;
  for (const google::protobuf::Any& packed : input->scommands()) {
    const std::optional<GameCommand> command = ReadCommand(packed);
    if (command && std::holds_alternative<core::DeployCommand>(*command)) {
      deployments_.push_back({*EntityID(*command), game::FrameProgress(*command)});
    }
  }
}

/// The local player's previews are made from the commands, without the input's delay. Only the first and the last
/// record of the simulation's preview say what it is, so its id is remembered in between.
bool GameView::IsLocalPreview(const GameItem& record) {
  const std::span<const ComponentSnapshot> info = record.Snapshots(component_type<PreviewInfoComponent>);
  if (info.empty()) return !hiddenEntityIds_.empty() && hiddenEntityIds_.contains(record.UID);
  if (info.back().Get<PreviewInfoComponent>()->FactionID() != localPlayerID_) return false;
  if (record.EndTime) {
    hiddenEntityIds_.erase(record.UID);
  } else {
    hiddenEntityIds_.insert(record.UID);
  }
  return true;
}

GameViewItem& GameView::Attach(const std::shared_ptr<const GameItem>& record) {
  GameViewItem& item = FindOrMakeItem(*record);
  if (!item.active_) activeItems_.push_back(&item);
  item.SetToGameItem(record);
  return item;
}

GameViewItem& GameView::FindOrMakeItem(const GameItem& record) {
  if (record.Number < itemsByNumber_.size() && itemsByNumber_[record.Number]) return *itemsByNumber_[record.Number];
  GameViewItem* item = GetViewItem(record.UID);
  if (!item) {
    item = viewItems_.emplace_back(MakeOwned<GameViewItem>(record.UID, *this)).get();
    item->order_ = itemsCreated_++;
    itemsById_.emplace(item->ID, item);
  }
  if (record.Number > 0) {
    if (record.Number >= itemsByNumber_.size()) itemsByNumber_.resize(record.Number + 1);
    itemsByNumber_[record.Number] = item;
  }
  return *item;
}

void GameView::Update() {
  // Before the items, which would otherwise move by the length of the frame before, and jump after each long one.
  if (!Paused) {
    frameTime_ += Fixed(game::Time().DeltaTime());
    halted_ = frameTime_ > frameDuration_;
  }
  frameTime_ = Fixed::Clamp(frameTime_, 0, frameDuration_);
  UpdateItems();
  RemoveDeployedPreviews(FrameProgress());
}

void GameView::UpdateItems() {
  isFrameShown_ = true;
  // By index, because an interpolator may give commands, which add and destroy previews.
  for (size_t i = 0; i < awakeItems_.size(); ++i) {
    // With hundreds of units, few are still in the processor's cache. So fetch them in advance.
    if (i + 4 < awakeItems_.size() && awakeItems_[i + 4]) awakeItems_[i + 4]->Prefetch();
    GameViewItem* item = awakeItems_[i];
    if (!item || item->Update(Time())) continue;
    if (isDisposed_) return;
    if (!std::exchange(awakeItems_[i], nullptr)) continue;  // it was destroyed
    item->isAwake_ = false;
    if (item->active_) continue;
    EraseLast(&activeItems_, [item](const GameViewItem* other) { return other == item; });
    if (item->HasComponent<DamageComponent>()) explosions_.push_back(item);
  }
  std::erase(awakeItems_, nullptr);
}

void GameView::CommandFired(const GameCommand& command) {
  if (isDisposed_) return;
  if (const auto* preview = std::get_if<core::PreviewDeployCommand>(&command)) ShowPreview(*preview);
  if (const auto* cancel = std::get_if<core::CancelPreviewCommand>(&command)) DestroyPreview(cancel->sentity());
  const std::string* entityId = EntityID(command);
  if (GameViewItem* item = entityId ? GetViewItem(*entityId) : nullptr) item->PreviewCommand(command);
  CommandReceived.Raise(command);
}

void GameView::ShowPreview(const core::PreviewDeployCommand& command) {
  const std::string& id = command.sentity();
  const Entity* blueprint = entities_.Get(id);
  if (!blueprint) return;
  const int32_t level = GetLevel(LocalPlayer()->PlayerData().army(), id, entities_);
  if (!GetViewItem(id)) locallyPreviewedEntityIds_.push_back(id);
  Attach(MakePreviewRecord(*blueprint, ToFixed(command.sposition()), level, localPlayerID_, Time())).Update(Time());
}

void GameView::RemoveDeployedPreviews(Fixed progress) {
  // Each is taken off the list, so that it can't also remove the next preview of the same unit.
  for (size_t i = deployments_.size(); i-- > 0;) {
    if (deployments_[i].FrameProgress > progress) continue;
    const std::string entityId = std::move(deployments_[i].EntityID);
    deployments_.erase(deployments_.begin() + static_cast<ptrdiff_t>(i));
    DestroyPreview(entityId);
  }
}

void GameView::DestroyPreview(const std::string& entityId) {
  if (std::erase(locallyPreviewedEntityIds_, entityId) > 0) Destroy(GetViewItem(entityId));
}

/// Every blow makes an explosion, so they would soon fill the memory.
void GameView::DestroyBurntOutExplosions() {
  std::erase_if(explosions_, [this](GameViewItem* item) {
    const auto* transform = item->TryGetInterpolator<TransformInterpolator>();
    const bool isShown = transform && transform->Transform();
    if (isShown || item->RefCount() > 0) return false;
    Destroy(item);
    return true;
  });
}

void GameView::Destroy(GameViewItem* item) {
  itemsById_.erase(item->ID);
  if (const size_t number = item->gameItem_->Number) itemsByNumber_[number] = nullptr;
  if (item->active_) std::erase(activeItems_, item);
  if (item->isAwake_) std::ranges::replace(awakeItems_, item, nullptr);
  item->Dispose();
  EraseLast(&viewItems_, [&](const Owned<GameViewItem>& other) { return other.get() == item; });
}

void GameView::Dispose() {
  if (std::exchange(isDisposed_, true)) return;
  locallyPreviewedEntityIds_.clear();
  activeItems_.clear();
  awakeItems_.clear();
  explosions_.clear();
  // The newest first, whose interpolators are at the ends of the lists.
  for (size_t i = viewItems_.size(); i-- > 0;) viewItems_[i]->Dispose();
  // At once, so that no script on a graphic runs without its item.
  if (container_) container_->DestroyImmediate();
  itemsById_.clear();
  itemsByNumber_.clear();
  viewItems_.clear();
}

}  // namespace game

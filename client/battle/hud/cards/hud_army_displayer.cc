/*
 * Builds the cards of the player's army and lets other components find them by id. `DisplayArmy`
 * empties both parents and makes the cards anew, when the match is found and again for each army
 * that is selected before the start. `instantiatedCards_` maps the ids of units and powers to
 * their objects. `CardMarker` and `CardPicture` ask the displayer above them for the card instead
 * of holding it, so they also find one that was made later.
 */
#include "client/battle/hud/cards/hud_army_displayer.h"

#include "client/battle/graphics/unit_battle_portrait.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/battle/hud/cards/power_decorator.h"
#include "client/battle/hud/cards/stack_decorator.h"
#include "client/battle/runner/game_facade.h"
#include "client/player/units/player_army.h"
#include "client/player/units/unit_lookups.h"
#include "client/units/portrait_atlas.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/sprite.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void HudArmyDisplayer::Describe(Fields& fields) {
  fields.Add("unitParentTransform", unitParentTransform_);
  fields.Add("unitStackTemplate", unitStackTemplate_);
  fields.Add("powerParentTransform", powerParentTransform_);
  fields.Add("powerCardTemplate", powerCardTemplate_);
  fields.Add("powerDiscardRect", powerDiscardRect_);
  fields.Add("placeholder", placeholder_);
}

void HudArmyDisplayer::OnCreated() {
  hudCommandSender_ = GetComponentInParents<HudCommandSender>();
  if (hudCommandSender_) hudCommandSender_->GameStart.Subscribe<&HudArmyDisplayer::OnGameStart>(this);
  unitPortraitManager_ = UnitPortraitManager::Find();
}

void HudArmyDisplayer::OnDestroyed() {
  // The portrait manager's object was only looked up, but its life ends with this displayer.
  if (unitPortraitManager_) unitPortraitManager_->Owner().Destroy();
}

void HudArmyDisplayer::OnGameStart() {
  // Without cards the list would be empty, and pruning would keep no portrait at all.
  if (!unitPortraitManager_ || instantiatedCards_.empty()) return;
  std::vector<std::string> shown;
  // Ids stay in the map when their cards are used up, so those portraits are kept as well.
  for (const auto& card : instantiatedCards_) shown.push_back(card.first);
  unitPortraitManager_->PruneAllExcept(shown);
}

std::vector<Ref<SceneObject>> HudArmyDisplayer::Cards() const {
  std::vector<Ref<SceneObject>> cards;
  for (const auto& [id, card] : instantiatedCards_) {
    // The reference of a used-up card is empty, though its entry remains.
    if (card) cards.push_back(card);
  }
  return cards;
}

Ref<SceneObject> HudArmyDisplayer::GetCard(std::string_view entityID) const {
  const auto found = instantiatedCards_.find(entityID);
  return found == instantiatedCards_.end() ? nullptr : found->second;
}

void HudArmyDisplayer::OnArmySelected(const Shared<PlayerArmy>& army) {
  if (hudCommandSender_ && hudCommandSender_->GameStarted()) return;
  armyToDisplay_ = army;
  // Before the match is found the army is only remembered, and `OnMatchFound` displays it.
  if (IsReadyToDisplay()) DisplayArmy();
}

std::vector<std::string> HudArmyDisplayer::GetUnitIds() const {
  if (armyToDisplay_) return armyToDisplay_->UnitIds();
  std::vector<std::string> ids;
  for (const core::PlayableUnit& unit : game_->HumanPlayer().PlayerData().army().units()) ids.push_back(unit.id());
  return ids;
}

void HudArmyDisplayer::DisplayArmy() {
  // The old stacks have to go at once. Their `Destroyed` handlers from `AddStack` take them out of
  // `stackDecorators_`, which isn't cleared here and whose size sets the delays below.
  DestroyChildrenImmediate(*unitParentTransform_);
  DestroyChildrenImmediate(*powerParentTransform_);
  instantiatedCards_.clear();

  for (const std::string& id : GetUnitIds()) {
    const Shared<Entity> unit = game_->GetBlueprint(id);
    // Ids without a blueprint are skipped, and an id that comes twice gets one card.
    if (!unit || instantiatedCards_.contains(id)) continue;
    AddStack(unit);
    // The hero's own stack is already counted: a hero in first place gives its power a delay of
    // 0.1 seconds, one in third place 0.3.
    if (IsHero(unit.get())) AddPower(unit, static_cast<float>(stackDecorators_.size()) * ANIMATION_DELAY);
  }
}

void HudArmyDisplayer::AddStack(const Shared<Entity>& unit) {
  const Ref<StackDecorator> stack = stackDecorators_.emplace_back(
      Instantiate(*unitStackTemplate_, unitParentTransform_.Get())->GetComponentInChildren<StackDecorator>());
  stack->Owner().SetName(unit->UID());
  stack->Init(unit, GetSprite(*unit, false), GetSprite(*unit, true), hudCommandSender_, nullptr);
  // The handler holds its own copy of the reference to find the entry by. Erasing keeps the others
  // in the army's order.
  stack->Destroyed.Subscribe(this, [this, stack](StackDecorator&) { std::erase(stackDecorators_, stack); });
  // The key is the blueprint's `UID`, which is what `GetCard` expects.
  instantiatedCards_[unit->UID()] = &stack->Owner();
}

void HudArmyDisplayer::AddPower(const Shared<Entity>& hero, float introDelay) {
  const Shared<Entity> power = game_->GetBlueprint(GetPower(hero.get(), GetRank(hero.get())).value_or(""));
  // Two heroes with the same power also share its cooldown.
  if (!power || instantiatedCards_.contains(power->UID())) return;
  // The template is made under the powers' parent, and the decorator may sit below its root, so
  // `Owner` can be a child of the new object.
  const Ref<PowerDecorator> card =
      Instantiate(*powerCardTemplate_, powerParentTransform_.Get())->GetComponentInChildren<PowerDecorator>();
  card->Owner().SetName(power->UID());
  card->Init(power, GetSprite(*power, false), GetSprite(*power, true), hudCommandSender_, powerDiscardRect_, introDelay,
             hero);
  instantiatedCards_[power->UID()] = &card->Owner();
}

Ref<Sprite> HudArmyDisplayer::GetSprite(const Entity& entity, bool grayScale) const {
  // The placeholder also serves when there is no portrait manager.
  const Ref<Sprite> sprite = unitPortraitManager_ ? unitPortraitManager_->GetSpriteForUnit(entity, grayScale) : nullptr;
  return sprite ? sprite : placeholder_;
}

void CardMarker::Describe(Fields& fields) {
  fields.Add("entityUID", entityUID_);
  fields.Add("keepUpdating", keepUpdating_);
}

void CardMarker::OnFrame() {
  // `firstUpdate_` stays set until a card is found, so a marker that goes there only once still
  // waits for its card.
  if (!keepUpdating_ && !firstUpdate_) return;
  const Ref<HudArmyDisplayer> displayer = GetComponentInParents<HudArmyDisplayer>();
  const Ref<SceneObject> card = displayer ? displayer->GetCard(entityUID_) : nullptr;
  if (!card) return;
  // A card that was made in this frame hasn't been laid out yet.
  if (std::exchange(firstUpdate_, false)) RebuildLayout(*card);
  GetTransform().SetPosition(card->GetTransform().Position());
}

void CardPicture::Describe(Fields& fields) { fields.Add("entityUID", entityUID_); }

void CardPicture::OnFrame() {
  const Ref<HudArmyDisplayer> displayer = GetComponentInParents<HudArmyDisplayer>();
  const Ref<SceneObject> card = displayer ? displayer->GetCard(entityUID_) : nullptr;
  // Inactive objects are searched too, so a hidden portrait still provides its picture.
  const auto portrait = card ? card->GetComponentInChildren<UnitBattlePortrait>(Inactive::Include) : nullptr;
  // Copied again each frame, so a picture that changes on the card changes here too.
  if (portrait) GetComponent<Image>()->SetSprite(portrait->Image()->GetSprite());
}

}  // namespace game

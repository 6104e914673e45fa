#include "client/units/portrait_atlas.h"

#include <algorithm>

#include "client/player/data/player_data_service.h"
#include "client/player/units/unit_lookups.h"
#include "client/units/unit_icons.h"
#include "client/units/unit_portrait.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"
#include "engine/core/guard.h"
#include "engine/graphics/camera.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/scene_graph.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {

namespace {

/// Leaves some colour, because a hand often rests for half of a battle.
Picture ToGrayscale(Picture picture) {
  constexpr int GRAY_PERCENTAGE = 60;
  for (Color32& pixel : picture.Pixels) {
    const int gray = (299 * pixel.r + 587 * pixel.g + 114 * pixel.b) / 1000;
    for (uint8_t* channel : {&pixel.r, &pixel.g, &pixel.b}) {
      *channel = static_cast<uint8_t>((gray * GRAY_PERCENTAGE + *channel * (100 - GRAY_PERCENTAGE)) / 100);
    }
  }
  return picture;
}

std::vector<Shared<Entity>> ListCardsOfAllArmies(const std::shared_ptr<const EntityLibrary>& library) {
  std::vector<Shared<Entity>> cards;
  const auto add = [&](const std::string& id) {
    const Entity* entity = library->Get(id);
    if (entity) cards.emplace_back(library, entity);
    return entity;
  };
  for (const auto& army : Services::Get<PlayerDataService>().Data().Armies()) {
    for (const std::string& id : army->UnitIds()) {
      const Entity* unit = add(id);
      if (unit && IsHero(unit)) add(GetPower(unit, GetRank(unit)).value_or(""));
    }
  }
  return cards;
}

}  // namespace

Ref<UnitPortraitManager> UnitPortraitManager::Find() {
  for (const SceneObject* root : CurrentScene().Roots()) {
    if (const auto manager = root->GetComponent<UnitPortraitManager>()) return manager;
  }
  return nullptr;
}

Ref<UnitPortraitManager> UnitPortraitManager::Create() {
  if (const Ref<UnitPortraitManager> old = Find()) old->Owner().DestroyImmediate();
  return SceneObject::Create("UnitPortraitManager")->AddComponent<UnitPortraitManager>();
}

bool UnitPortraitManager::Has(const Entity& unit) const { return sprites_.contains(unit.UID()); }

void UnitPortraitManager::Add(const Entity& unit, Picture picture) {
  Sprites& sprites = sprites_[unit.UID()];
  sprites.Grayscale = Sprite::Create(ToGrayscale(picture));
  sprites.Portrait = Sprite::Create(std::move(picture));
}

Ref<Sprite> UnitPortraitManager::GetSpriteForUnit(const Entity& unit, bool grayScale) const {
  const auto found = sprites_.find(unit.UID());
  if (found == sprites_.end()) return nullptr;
  return (grayScale ? found->second.Grayscale : found->second.Portrait).get();
}

void UnitPortraitManager::PruneAllExcept(const std::vector<std::string>& entityIds) {
  std::erase_if(sprites_, [&](const auto& entry) { return std::ranges::count(entityIds, entry.first) == 0; });
}

void PortraitAtlasCreator::Describe(Fields& fields) { fields.Add("stage", stage_); }

Routine PortraitAtlasCreator::CreatePortraitAtlas(std::shared_ptr<const EntityLibrary> entityLibrary) {
  const Ref<UnitPortraitManager> manager = UnitPortraitManager::Create();
  while (Services::Get<PlayerDataService>().IsUpgrading()) co_await NextFrame();  // a new rank can bring another power
  for (const Shared<Entity>& entity : ListCardsOfAllArmies(entityLibrary)) {
    if (manager->Has(*entity)) continue;
    // Once the icon is loaded, the stage's display shows it without a wait.
    Routine load = LoadUnitIcon(entity, [](const Ref<Sprite>&) {});
    co_await load;
    Guard(this, "drawing a card", [&] { manager->Add(*entity, DrawCard(entity)); });
    co_await NextFrame();
  }
  isDone_ = true;
}

Picture PortraitAtlasCreator::DrawCard(const Shared<Entity>& entity) const {
  const Ref<SceneObject> stage = Instantiate(*stage_);
  stage->Destroy();
  const Ref<UnitPortrait> portrait = stage->GetComponentInChildren<UnitPortrait>();
  const Ref<SceneObject> power = stage->FindDescendant("Power");
  if (IsPower(entity.get())) {
    portrait->Owner().SetActive(false);
    power->GetComponent<UnitIconDisplay>()->SetData(entity);
  } else {
    power->SetActive(false);
    portrait->SetData(entity);
  }
  return TakePicture(*stage->GetComponentInChildren<Camera>(), PORTRAIT_FRAME_SIZE);
}

}  // namespace game

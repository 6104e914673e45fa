#include <gmock/gmock.h>

#include "client/player/data/player_data_service.h"
#include "client/player/units/player_army.h"
#include "client/toolkit/lists/drag_handler.h"
#include "client/units/house_displays.h"
#include "client/units/item_displays.h"
#include "client/units/portrait_atlas.h"
#include "client/units/unit_icons.h"
#include "client/units/unit_portrait.h"
#include "client/units/unit_states.h"
#include "client/units/unit_text_displays.h"
#include "client/units/unused/unit_unlock_reward_collection_display.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/text/label.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "tests/client/online_client.h"

namespace game {

namespace {

constexpr const char* UNIT_PAGE = R"(
use: kit/screen.yaml
CompoundEntityDisplay: {}
/Title: {use: kit/labels/title.yaml, UnitTitleDisplay: {}}
/Subtitle: {use: kit/labels/title.yaml, UnitSubtitleDisplay: {}}
/Category: {use: kit/labels/title.yaml, UnitCategoryNameDisplay: {}}
/Foe: {RectTransform: {}, Image: {color: "#808080"}, ApplyHouseColorToGraphic: {skin: styles/houses.yaml, useOpposingHouse: true}}
/House: {RectTransform: {}, Image: {}, UnitHouseIconDisplay: {skin: styles/houses.yaml, iconType: Large}}
/Tinted: {use: kit/labels/title.yaml, ApplyHouseColorToText: {skin: styles/houses.yaml}}
/Portrait: {use: kit/unit_portrait.yaml}
/Squad: {RectTransform: {}, UnitPortraitCollectionDisplay: {elementTemplate: kit/unit_portrait.yaml, portraitElements: [Image]}}
/Army: {use: menus/army/tab.yaml}
/Won: {RectTransform: {}, UnitUnlockRewardCollectionDisplay: {elementTemplate: won.yaml}}
/Catalyst:
  RectTransform: {}
  Image: {}
  CatalystDisplay: {catalystIcon: ., catalystName: CatalystName, hideIfUnavailable: true}
  /CatalystName: {use: kit/labels/title.yaml}
/NotOwned: {active: false, NotInInventoryState: {portraitGraphics: Portrait}}
/Equipped: {AlreadyEquipedState: {}}
/Opposed: {ConflictingHouseInArmyState: {houseStyles: styles/houses.yaml, opposingHouseIcon: ./Icon}, /Icon: {RectTransform: {}, Image: {}}}
/Available: {AvailableState: {}}
)";

constexpr const char* WON_UNIT = R"(
RectTransform: {}
CanvasGroup: {}
Animator: {controller: kit/transitions/fade.yaml}
AnimatedVisibility: {}
CompoundEntityDisplay: {}
/Card: {use: kit/unit_portrait.yaml}
)";

class UnitDisplaysTest : public testing::Test {
 protected:
  UnitDisplaysTest() {
    EXPECT_TRUE(client.LogIn());
    library = client.Get<ResourceManagerService>().LoadBlueprints()->GetAsset();
  }

  Shared<Entity> Blueprint(const std::string& id) const { return {library, library->Get(id)}; }
  /// All units that a player can own, and all powers.
  std::vector<Shared<Entity>> Cards() const {
    std::vector<Shared<Entity>> cards;
    const GameData data = ReadGameData(BuildFolder() / "content");
    for (const core::Entity& stored : data.entities.sentities()) {
      const Shared<Entity> entity = Blueprint(stored.uid());
      if (GetDeployAmount(entity.get()) > 0 || IsPower(entity.get())) cards.push_back(entity);
    }
    return cards;
  }
  void ShowUnit(const std::string& id) {
    if (!page) page = client.Use().Spawn("page.yaml");
    page->GetComponent<CompoundEntityDisplay>()->SetData(Blueprint(id));
    game.RunFor(0.2);
  }
  template <class T>
  T& Part(const char* name) const {
    return *page->FindDescendant(name)->GetComponent<T>();
  }

  OnlineGame game;
  OnlineClient& client = game.AddClient({}, {{"page.yaml", UNIT_PAGE}, {"won.yaml", WON_UNIT}});
  std::shared_ptr<const EntityLibrary> library;
  Ref<SceneObject> page;
};

TEST_F(UnitDisplaysTest, EveryCardHasANameADescriptionAndAPicture) {
  const Ref<SceneObject> screen = client.Use().Spawn("kit/screen.yaml");
  int place = 0;
  for (const Shared<Entity>& card : Cards()) {
    for (const char* ending : {"_name", "_description"}) {
      const std::string term = GetNameBase(card.get()).value_or("") + ending;
      EXPECT_TRUE(App::Current().GetTranslations().HasTerm(term)) << term;
    }
    RectTransform& portrait = GetRectTransform(*client.Use().Spawn("kit/unit_portrait.yaml", screen.Get()));
    portrait.SetAnchoredPosition(Vector2(place % 9 - 4, 2 - place / 9) * 140.0f);
    portrait.SetLocalScale(Vector3(0.76f));
    portrait.GetComponent<UnitPortrait>()->SetData(card);
    ++place;
  }
  EXPECT_GT(place, 40);

  EXPECT_TRUE(game.RunUntil([&] {
    return std::ranges::all_of(
        screen->GetComponentsInChildren<UnitIconDisplay>(),
        [](const Ref<UnitIconDisplay>& icon) { return icon->GetComponent<Image>()->IsEnabled(); });
  }));
  game.RunFor(0.5);
  client.Use().TakePicture("unit_portraits");
}

TEST_F(UnitDisplaysTest, APortraitFillsItsPictureWhateverTheSizeOfTheModel) {
  const Ref<PortraitStudio> studio =
      client.Use().Spawn("battle/hud/portraits/studio.yaml")->GetComponent<PortraitStudio>();
  const auto photograph = [&](const char* id) {
    return studio->Photograph(*App::Current().GetAssets().Load<SceneObject>(*GetGraphic(library->Get(id))));
  };
  for (const char* id : {"raiders", "warden", "fire_mine", "trebuchet"}) {
    const Picture picture = photograph(id);
    const auto covered = std::ranges::count_if(picture.Pixels, [](Color32 pixel) { return pixel.a > 128; });
    EXPECT_THAT(covered * 100 / std::ssize(picture.Pixels), testing::AllOf(testing::Gt(25), testing::Lt(85))) << id;
  }
  const Picture wide = photograph("ballista");
  for (int y = 0; y < wide.Size.y; ++y)
    ASSERT_EQ(wide.At(0, y).a + wide.At(wide.Size.x - 1, y).a, 0) << "it is cut off";
}

TEST_F(UnitDisplaysTest, NewUnitsAppearOneAfterAnother) {
  ShowUnit("berserker");
  auto& won = Part<UnitUnlockRewardCollectionDisplay>("Won");
  won.SetData(MakeList<Shared<Entity>>({Blueprint("raiders"), Blueprint("wolves"), Blueprint("monks")}));
  const auto opacity = [&](int index) { return won.GetElementDisplayAt(index)->GetComponent<CanvasGroup>()->Alpha(); };
  game.RunFor(0.6);
  EXPECT_EQ(opacity(0), 1);
  EXPECT_EQ(opacity(2), 0);
  game.RunFor(0.7);
  EXPECT_EQ(opacity(2), 1);
}

TEST_F(UnitDisplaysTest, DisplaysFollowTheirUnitAndHideWhatItLacks) {
  ShowUnit("berserker");
  EXPECT_THAT(Part<Label>("Title").Text(), testing::StartsWith("Berserker, the "));
  EXPECT_EQ(Part<Label>("Category").Text(), "Hero");
  EXPECT_TRUE(Part<Label>("Subtitle").Owner().IsActive());
  EXPECT_EQ(Part<Image>("House").GetSprite()->Name(), "ui/icons/houses/rage_large.svg");
  const Color foeOfRage = Part<Image>("Foe").GetColor();

  ShowUnit("trebuchet");
  EXPECT_EQ(Part<Label>("Title").Text(), "Trebuchet");
  EXPECT_EQ(Part<Label>("Category").Text(), "Siege engine");
  EXPECT_FALSE(Part<Label>("Subtitle").Owner().IsActive());
  EXPECT_FALSE(Part<Image>("Catalyst").Owner().IsActive());
  EXPECT_NE(Part<Image>("Foe").GetColor(), foeOfRage);

  ShowUnit("berserker");
  EXPECT_TRUE(Part<Label>("Subtitle").Owner().IsActive());
  EXPECT_EQ(Part<Image>("Foe").GetColor(), foeOfRage) << "colours don't add up";

  ShowUnit("ember");
  EXPECT_EQ(Part<Label>("CatalystName").Text(), "Ember");
  EXPECT_TRUE(Part<Image>("Catalyst").GetSprite());
}

TEST_F(UnitDisplaysTest, AnArmyHasItsNameOrItsNumber) {
  ShowUnit("raiders");
  const auto show = [&](Shared<PlayerArmy> army) {
    Part<CompoundObjectDisplay<Shared<PlayerArmy>>>("Army").SetData(std::move(army));
    return page->FindDescendant("Army")->GetComponentInChildren<Label>()->Text();
  };
  const Shared<PlayerArmy> unnamed = client.Get<PlayerDataService>().Data().Armies().front();
  dtos::inventory::Army stored;
  stored.set_name("Thunder");

  const std::string number = show(unnamed);
  EXPECT_THAT(number, testing::HasSubstr("1"));
  EXPECT_EQ(show(std::make_shared<PlayerArmy>(stored)), "Thunder");
  EXPECT_EQ(show(unnamed), number);
}

TEST_F(UnitDisplaysTest, TheStatesOfAUnitSayWhyItCannotJoinTheArmy) {
  ShowUnit("raiders");
  const auto ask = [&](const char* name, const char* unit) -> std::string {
    UnitStateDisplay& state = Part<UnitStateDisplay>(name);
    state.SetData(Blueprint(unit));
    return !state.IsValid() ? "invalid" : state.DragAlert().value_or(Alert{"none", ""}).Title;
  };

  EXPECT_EQ(ask("Available", "raiders"), "none");
  EXPECT_EQ(ask("Available", "warden"), "invalid");
  EXPECT_EQ(ask("Equipped", "raiders"), "armybuilder_notification_alreadyequipped_title");
  EXPECT_EQ(ask("Equipped", "wolves"), "invalid");
  EXPECT_EQ(ask("Opposed", "warden"), "Opposing houses");
  EXPECT_EQ(ask("Opposed", "wolves"), "invalid");
  EXPECT_EQ(ask("NotOwned", "raiders"), "invalid");
  EXPECT_EQ(ask("NotOwned", "wolves"), "Locked");
  EXPECT_FALSE(Part<UnitStateDisplay>("NotOwned").IsClickable());

  Part<UnitStateDisplay>("NotOwned").Owner().SetActive(true);
  EXPECT_EQ(Part<UnitPortrait>("Portrait").Tint(), UnitPortrait::DisabledTint);
  Part<UnitStateDisplay>("NotOwned").Owner().SetActive(false);
  EXPECT_EQ(Part<UnitPortrait>("Portrait").Tint(), WHITE);
}

}  // namespace

}  // namespace game

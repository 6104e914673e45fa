/*
 * Fills two pages of display widgets with fixed data, works them as a player would and takes a
 * picture of each, once in English and once in German. Small display classes turn a data value
 * into sprites, colors and localized texts, and RegisterClasses hands them to the app that the
 * fixture builds. Each test first calls Open, which picks the language and spawns the page that
 * Get then searches. The checks rely on countdowns and animations that run while the scripted
 * player waits, so the order and length of the waits matter.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/toolkit/displays/animated_progress.h"
#include "client/toolkit/displays/compound_display.h"
#include "client/toolkit/displays/multi_state_display.h"
#include "client/toolkit/displays/object_selector.h"
#include "client/toolkit/displays/style_libraries.h"
#include "client/toolkit/text/counting_number.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/gain_text.h"
#include "client/toolkit/text/timer_displays.h"
#include "client/toolkit/unused/localized_time_remaining.h"
#include "client/toolkit/unused/playable_sequence.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

namespace displays_gallery {

using namespace std::chrono_literals;

template <class Library>
Ref<Library> LoadStyles(const std::string& name) {
  return App::Current().GetAssets().Load<Library>("styles/" + name + ".yaml");
}

struct Tile {
  Ref<Sprite> Icon;
  LocalizedString Name;
  // White is the default so that tiles made from just an icon and a name, like those of
  // MakeRankTiles, get a white label.
  Color Tint = WHITE;
};

class TileDisplay final : public BaseObjectDisplay<Tile> {
  // The object needs a child called Icon with an Image, and a Label and a DynamicLocalize in its
  // hierarchy, because no lookup is checked.
  void OnDataChanged() override {
    Owner().FindChild("Icon")->GetComponent<Image>()->SetSprite(data_.Icon);
    GetComponentInChildren<Label>()->SetColor(data_.Tint);
    GetComponentInChildren<DynamicLocalize>()->SetLocalizedString(data_.Name);
  }
};

class HouseDisplay final : public BaseObjectDisplay<core::House> {
 public:
  void Describe(Fields& fields) override { fields.Add("icon", icon_); }

 private:
  // Image and text are both optional, so one class can serve as an icon, as a name or as both. The
  // style is not optional: a house without an entry in the library can't be shown.
  void OnDataChanged() override {
    const HouseStyle& style = *LoadStyles<HouseStyleLibrary>("houses")->GetEntry(data_);
    if (const auto image = GetComponent<Image>()) image->SetSprite(style.GetIcon(icon_));
    if (const auto label = GetComponent<DynamicLocalize>()) label->SetVariable("HOUSE", style.GetColoredHouseName());
  }

  HouseStyle::IconType icon_ = HouseStyle::IconType::Normal;
};

enum class Forging { Empty, Charging, Ready };
// Lists the names in the order of the enumerators, so a new state has to go to the same place in
// both.
constexpr const char* EnumNames(Forging) { return "Empty Charging Ready"; }

class ForgeState final : public StateDisplay<UtcTime> {
 public:
  void Describe(Fields& fields) override { fields.Add("is", is_); }
  // Compares the state this object stands for with the one that follows from the time. A default
  // time means Empty, a time still ahead means Charging, and one that has come, even this very
  // moment, means Ready. The answer can therefore change without new data.
  bool IsValid() const override {
    if (data_ == UtcTime()) return is_ == Forging::Empty;
    return is_ == (Time().UtcNow() < data_ ? Forging::Charging : Forging::Ready);
  }

 private:
  void OnDataChanged() override {
    if (const auto countdown = GetComponentInChildren<CountdownTimer>(Inactive::Include)) countdown->SetEndTime(data_);
  }

  Forging is_ = Forging::Empty;
};

using TileList = BaseObjectCollectionDisplay<Tile>;
using ForgeList = BaseObjectCollectionDisplay<UtcTime>;

void RegisterClasses(const Registries& registries) {
  registries.Classes.Register<TileDisplay>("TileDisplay");
  registries.Classes.Register<TileList>("TileList");
  registries.Classes.Register<HouseDisplay>("HouseDisplay");
  registries.Classes.Register<CompoundObjectDisplay<core::House>>("HouseCompound");
  registries.Classes.Register<ObjectSelector<core::House>>("HouseSelector");
  registries.Classes.Register<ForgeState>("ForgeState");
  registries.Classes.Register<MultiStateObjectDisplay<UtcTime>>("ForgeSlot");
  registries.Classes.Register<ForgeList>("ForgeList");
}

/// Its parameter is the code of a language.
class DisplaysGallery : public testing::TestWithParam<std::string> {
 protected:
  // The language is set first, so that the page is spawned with it already in force.
  void Open(const std::string& page) {
    ASSERT_TRUE(app->GetTranslations().SetCurrentLanguage(GetParam()));
    page_ = app.Spawn("gallery/displays/" + page + "_page.yaml");
  }

  // Needs a page from Open and a T in the named object's hierarchy, because neither result is
  // checked. Inactive objects count too, so a widget can be filled before it is shown.
  template <class T>
  T& Get(std::string_view name) const {
    return *page_->FindDescendant(name)->GetComponentInChildren<T>(Inactive::Include);
  }

  // Any parameter other than "en" picks the German text.
  OnScreen Text(const char* english, const char* german) const {
    return OnScreen::Text(GetParam() == "en" ? english : german);
  }

  // Only the English picture has no suffix: "text" becomes gallery_text in English and
  // gallery_text_de in German.
  void TakePicture(const std::string& page) {
    app.TakePicture("gallery_" + page + (GetParam() == "en" ? "" : "_" + GetParam()));
  }

  // Has to stay above the player, which is built from it.
  ClientApp app{{}, {.Register = RegisterClasses, .LoadsContent = false}};
  ScriptedPlayer player{*app};

 private:
  Ref<SceneObject> page_;
};

TEST_P(DisplaysGallery, Text) {
  Open("text");
  const UtcTime start = Time().UtcNow();
  Get<DynamicLocalize>("Victory").SetVariable("WINNER", "Ashkeeper");
  Get<DynamicLocalize>("Victory").SetVariable("LOSER", "Old Thistle");
  // The true goes with a value that is itself the key of a term, as with RANK in MakeRankTiles.
  Get<DynamicLocalize>("Loot").SetLocalizedString(
      {"displays_loot", {{"NAME", "Ashkeeper"}, {"NUM", 12480}, {"HOUSE", "house_rage", true}}});
  // One value for each sign: 1234 has to appear as +1,234, zero as ±0 and the loss as -5.
  Get<GainText>("Won").SetData(1234);
  Get<GainText>("Drawn").SetData(0);
  Get<GainText>("Lost").SetData(-5);
  Get<Label>("Author").SetText("Old Thistle");
  // Set directly on a label, the tags and the braces have to appear literally, as the list of
  // texts below expects.
  Get<Label>("Words").SetText("<size=90>Rematch?</size> I have {NUM} reasons.");
  Get<TimestampDisplay>("Age").SetData(start - 125min);
  Get<CountingNumber>("Gold").SetData(980);
  Get<AnimatedProgressBar>("Bar").SetProgress(4, 10);
  Get<AnimatedProgressBar>("Experience").SetProgress(620, 1000);
  Get<CountdownTimer>("EventEnd").SetEndTime(start + 23h + 59min);
  Get<CountdownTimer>("FreeKey").SetEndTime(start + 2s);
  Get<LocalizedTimeRemaining>("Revive").StartCountdown(95);
  Get<Button>("Collect").Clicked.Subscribe(&app, [&] {
    Get<CountingNumber>("Gold").SetData(12480);
    Get<AnimatedProgressBar>("Bar").SetProgressAnimated(4, 10, 10);
    Get<AnimatedProgressCountdown>("Cooldown").SetProgressAnimated(0, 5, 5, 5);
  });

  player.WaitFor(Text("1s", "1 s"));
  player.Tap(Text("Collect", "Einsammeln"));
  // The number counts up from 980, so its final value must not be there right after the tap.
  EXPECT_FALSE(player.Sees(Text("12,480", "12.480")));
  player.WaitFor(Text("12,480", "12.480"));
  player.Tap("Next");
  EXPECT_EQ(Get<PlayableSequence>("Story").CurrentPlayableIndex(), 1);
  // Afterwards FreeKey's two seconds are over, and EventEnd has lost a few seconds of its 23 hours
  // and 59 minutes, which leaves 58 full minutes.
  player.Wait(2.8);

  for (const OnScreen& text :
       {Text("Ready!", "Fertig!"), Text("23h 58m", "23 h 58 min"), Text("2h 5m ago", "vor 2 h 5 min"),
        Text("+1,234", "+1.234"), Text("620/1,000", "620/1.000"), OnScreen::Text("10/10"), OnScreen::Text("±0"),
        OnScreen::Text("-5"), OnScreen::Text("2").Inside("Cooldown"), OnScreen::Text("Old Thistle").Inside("Victory"),
        OnScreen::Text("<size=90>Rematch?</size> I have {NUM} reasons.")}) {
    EXPECT_TRUE(player.Sees(text)) << text.ToString();
  }
  TakePicture("text");
}

// Leaves out ranks with an Id below firstRank. The Styles test begins with 1 and passes 3 on
// promotion, which drops the Ids 1 and 2.
List<Tile> MakeRankTiles(int firstRank) {
  std::vector<Tile> tiles;
  for (const RankStyle& rank : *LoadStyles<RankStyleLibrary>("ranks")) {
    if (rank.Id < firstRank) continue;
    tiles.push_back({rank.Icon, {"displays_rank", {{"RANK", rank.Name.Key, true}, {"NUM", rank.Level}}}});
  }
  return MakeList(tiles);
}

List<Tile> MakeRarityTiles() {
  std::vector<Tile> tiles;
  for (const RarityStyle& rarity : *LoadStyles<RarityStyleLibrary>("rarities")) {
    // A missing term is reported with its key, and the loop goes on to the next rarity.
    EXPECT_TRUE(App::Current().GetTranslations().HasTerm(rarity.Name().Key)) << rarity.Name().Key;
    tiles.push_back({rarity.Icon, {rarity.Name().Key}, rarity.Color});
  }
  return MakeList(tiles);
}

// NONE must have no style, while the five other categories need one, because their entries are
// dereferenced.
List<Tile> MakeCategoryTiles() {
  namespace inventory = dtos::inventory;
  const auto styles = LoadStyles<UnitCategoryStyleLibrary>("unit_categories");
  EXPECT_EQ(styles->GetEntry(inventory::NONE), nullptr);
  return MakeList<Tile>({{styles->GetEntry(inventory::HERO)->Icon, {"unittype_hero"}},
                         {styles->GetEntry(inventory::SQUAD)->Icon, {"unittype_squad"}},
                         {styles->GetEntry(inventory::CONSTRUCT)->Icon, {"unittype_construct"}},
                         {styles->GetEntry(inventory::SIEGEENGINE)->Icon, {"unittype_siegeengine"}},
                         {styles->GetEntry(inventory::CATALYST)->Icon, {"unittype_catalyst"}}});
}

TEST_P(DisplaysGallery, Styles) {
  Open("styles");
  const UtcTime start = Time().UtcNow();
  auto& selector = Get<ObjectSelector<core::House>>("Tabs");
  // Subscribed before the selector gets its data, so that a selection made while it is being
  // filled also reaches the details.
  selector.SelectionChanged.Subscribe(
      &app, [&] { Get<CompoundObjectDisplay<core::House>>("Details").SetData(selector.Selection()); });
  // The order matters: the third house of the joined list is tapped below and has to be the House
  // of Spirit.
  std::vector<core::House> houses = LoadStyles<HouseStyleLibrary>("houses")->GetHouses(false);
  for (const core::House house : LoadStyles<HouseStyleLibrary>("houses")->GetHouses(true)) houses.push_back(house);
  selector.SetData(MakeList(houses));
  Get<TileList>("Rarities").SetData(MakeRarityTiles());
  Get<TileList>("Categories").SetData(MakeCategoryTiles());
  // One slot for each state: the first is Charging and becomes Ready after a second, the second
  // has 81 minutes to go and the default time is Empty.
  Get<ForgeList>("Slots").SetData(MakeList<UtcTime>({start + 1s, start + 81min, UtcTime()}));
  TileList& ranks = Get<TileList>("Ranks");
  ranks.SetData(MakeRankTiles(1));
  // The result of UpdateData has to be passed to Start, whereas SetData needs no second step.
  Get<Button>("Promote").Clicked.Subscribe(&app, [&] { ranks.Start(ranks.UpdateData(MakeRankTiles(3))); });

  player.WaitFor(Text("House of Rage", "Haus Zorn"));
  // The first slot is still charging here. The wait for a usable button further down covers its
  // change to Ready.
  EXPECT_FALSE(player.Sees(Text("Open", "Öffnen")));
  player.Tap(Ref<SceneObject>(&selector.GetElementDisplayAt(2)->Root()));
  EXPECT_TRUE(player.Sees(Text("House of Spirit", "Haus Geist")));
  player.Tap("Promote");
  player.WaitFor(OnScreen::Text("Gold 2"));
  player.WaitUntilUsable(Text("Open", "Öffnen"));
  player.Wait(0.2);
  TakePicture("styles");
}

// With an empty prefix the test names begin with the suite, as in DisplaysGallery.Text/0 for
// English and DisplaysGallery.Text/1 for German.
INSTANTIATE_TEST_SUITE_P(, DisplaysGallery, testing::Values("en", "de"));

}  // namespace displays_gallery

}  // namespace
}  // namespace game

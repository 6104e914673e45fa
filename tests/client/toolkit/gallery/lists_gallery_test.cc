/*
 * Plays through three pages of list widgets: rankings with sorting and a pooled list, an army of
 * cards that are dragged between containers, and houses with tabs and a carousel. The fixture
 * opens a page through a small flow and waits until its Back button is usable, so each test starts
 * on a finished screen. The tests then feed data into the lists, act through the scripted player
 * and compare positions, texts and even a pixel. Many checks come right after a gesture or a wait,
 * because they tell a running animation from a finished one.
 */
#include <algorithm>

#include "client/toolkit/displays/object_selector.h"
#include "client/toolkit/lists/drag_handler.h"
#include "client/toolkit/lists/pooled_scroll_rect.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "client/toolkit/lists/sortable_column.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/unused/animated_desaturation.h"
#include "engine/autoplay/scripted_player.h"
#include "tests/client/client_app.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/sample/sample_components.h"

namespace game {
namespace {

struct GalleryRank {
  int Place = 0;
  std::string Name;
  int Victories = 0;
  int Rating = 0;
};

// Derives a row from its index alone, so a reused row can be filled again at any time. Index 0
// gives place 1 with 40 victories and a rating of 2410. Victories stay between 40 and 339. The
// rating falls by 83 a step up to index 13 (1331), then follows the flatter line from index 14
// (1322) and stays at 0 from index 203 on. Names repeat after twelve.
GalleryRank MakeGalleryRank(int index) {
  static constexpr const char* NAMES[] = {"Old Thistle", "Ashkeeper",   "Крепость",     "Wilhelmina the Tall",
                                          "城の守り手",  "Mossback",    "Last Lantern", "Brannoc",
                                          "Quillon",     "Dame Ysolde", "Fenwick",      "Zora"};
  return {index + 1, NAMES[index % 12], 40 + index * 137 % 300, std::max({2410 - index * 83, 1420 - index * 7, 0})};
}

class GalleryRankRow final : public BaseObjectDisplay<GalleryRank> {
 public:
  void Describe(Fields& fields) override {
    fields.Add("place", place_);
    fields.Add("league", league_);
    fields.Add("name", name_);
    fields.Add("victories", victories_);
    fields.Add("rating", rating_);
  }

 private:
  void OnDataChanged() override {
    // Exactly 2200 is already silver and exactly 1900 bronze. With the ratings of MakeGalleryRank,
    // places 1 to 3 are gold, 4 to 7 silver and the rest bronze.
    const char* metal = data_.Rating > 2200 ? "gold" : data_.Rating > 1900 ? "silver" : "bronze";
    // Counts down within each group of three places: place 1 loads gold_3, place 2 gold_2, place 3
    // gold_1 and place 4 silver_3. Places have to start at 1 for this.
    const std::string icon = fmt::format("ui/icons/ranks/{}_{}.svg", metal, 3 - (data_.Place - 1) % 3);
    league_->SetSprite(App::Current().GetAssets().Load<Sprite>(icon));
    place_->SetText(std::to_string(data_.Place));
    name_->SetText(data_.Name);
    victories_->SetText(std::to_string(data_.Victories));
    rating_->SetText(std::to_string(data_.Rating));
  }

  // Assigned through the names in Describe. OnDataChanged uses them all unchecked, so a row's
  // object file has to set each one.
  Ref<Label> place_, name_, victories_, rating_;
  Ref<Image> league_;
};

class GalleryRankList final : public BaseObjectCollectionDisplay<GalleryRank> {};

/// Keeps a copy of each card that is dropped on it.
class GallerySlots final : public SceneComponent, public IDropHandler {
  // The copy becomes a child of this object, which is how the Army test counts the drops.
  void OnDrop(PointerEventData& event) override { Instantiate(*event.Dragged, &Owner()); }
};

class GalleryTermDisplay final : public BaseObjectDisplay<std::string> {
  void OnDataChanged() override { GetComponentInChildren<DynamicLocalize>()->SetTerm(data_); }
};

class GalleryTermSelector final : public ObjectSelector<std::string> {};

void RegisterListGallery(const Registries& all) {
  all.Classes.Register<GalleryRankList>();
  all.Classes.Register<GalleryRankRow>();
  all.Classes.Register<GallerySlots>();
  all.Classes.Register<GalleryTermDisplay>();
  all.Classes.Register<GalleryTermSelector>();
  all.Classes.Register<ModelPortrait>();
}

class ListsGalleryTest : public testing::Test {
 protected:
  // The flow waits in Start for the Main-Start event and then shows the screen. Each page needs an
  // object called Back, or the wait fails.
  void Open(const std::string& page) {
    app_.StartFlow("test:\n  Start: {on: {Main-Start: Page}}\n  Page: {do: [screen: gallery/" + page + ".yaml]}");
    player_.WaitUntilUsable("Back");
  }

  // Looks only at the named object itself and not at its children.
  template <class T>
  Ref<T> Get(const char* name) {
    return player_.Find(name)->GetComponent<T>();
  }

  void TakePicture(const std::string& page) {
    // Gives running animations time to end before the picture.
    player_.Wait(0.4);
    app_.TakePicture("gallery_" + page);
  }

  /// Sorts the list as a screen would.
  void ShowFriends() {
    std::vector<GalleryRank> friends;
    // Twelve rows use each name exactly once, so looking for Zora finds a single friend.
    for (int i = 0; i < 12; ++i) friends.push_back(MakeGalleryRank(i));
    const Ref<GalleryRankList> list = player_.Find("FriendList")->GetComponentInChildren<GalleryRankList>();
    list->SetData(MakeList(friends));
    // The closure holds its own copies of the rows and the list, because it runs after this method
    // has returned. It is mutable so that it can sort its copy.
    Get<SortableColumn>("ByName")->ValueChanged.Subscribe(&app_, [=](SortableColumn::State state) mutable {
      // Strings compare by their bytes, so the Cyrillic and the Japanese name come after Zora.
      std::ranges::sort(friends, {}, &GalleryRank::Name);
      if (state != SortableColumn::State::Off) list->SetData(MakeList(friends));
    });
  }

  ClientApp app_{{}, {.Register = RegisterListGallery}};
  ScriptedPlayer player_{*app_};
};

TEST_F(ListsGalleryTest, Rankings) {
  Open("rankings");
  ShowFriends();
  player_.Tap("LeastRating/Previous");
  EXPECT_TRUE(player_.Sees(OnScreen::Text("900").Inside("LeastRating")));
  EXPECT_FALSE(player_.Sees("Tip2"));
  TakePicture("rankings");

  player_.Tap("Kind");
  EXPECT_TRUE(player_.Sees(OnScreen::Text("Friendly")));
  player_.Tap("Chooser");
  player_.WaitFor("Tip2/Icon");
  player_.WaitUntilGone("Tip1/Icon");
  player_.Tap("ByName");
  // Sorting by one column must leave the other one off.
  EXPECT_EQ(Get<SortableColumn>("ByRating")->SortState(), SortableColumn::State::Off);
  player_.ScrollTo(OnScreen::Text("Zora"));
  player_.Tap(OnScreen::Text("Zora"));

  // The world list is looked up before its tab is opened, hence the search through inactive
  // objects.
  const Ref<PooledScrollRect> world =
      player_.Find("Board")->GetComponentInChildren<PooledScrollRect>(Inactive::Include);
  // Returns the row for an index, or null from 10,000 on, which ends the list. A pooled row is
  // filled again, and a new one is spawned only when none is passed in. SetData replaces every
  // text and the icon, so nothing of the old row remains.
  world->CreateItemCallback = [&](int index, Ref<SceneObject> pooled) -> Ref<SceneObject> {
    if (index >= 10'000) return nullptr;
    const Ref<SceneObject> row = pooled ? pooled : app_.Spawn("gallery/lists/rank_row.yaml");
    row->GetComponent<GalleryRankRow>()->SetData(MakeGalleryRank(index));
    return row;
  };
  player_.Tap("Tabs/World");
  const float from = player_.Locate("Friends").x, to = player_.Locate("World").x;
  // Right after the tap the highlight must be on its way: past the old tab, but still more than 50
  // short of the new one.
  EXPECT_THAT(player_.Locate("Highlight").x, testing::AllOf(testing::Gt(from), testing::Lt(to - 50)));
  player_.Wait(0.3);
  EXPECT_NEAR(player_.Locate("Highlight").x, to, 0.01);
  EXPECT_FALSE(player_.Sees("FriendList"));

  player_.Fling(Vector2(400, 100), Vector2(400, 480));
  player_.WaitUntil("it has stopped", [&] { return !world->IsMoving(); });
  // The fling has to carry the row of place 1 out of view.
  EXPECT_FALSE(player_.Sees(OnScreen::Text("1").Inside("WorldList")));
  // The language changes while the page is open, so texts already on screen have to follow.
  app_->GetTranslations().SetCurrentLanguage("de");
  EXPECT_TRUE(player_.Sees(OnScreen::Text("Freundschaftsspiel")));
  TakePicture("rankings_pooled_de");
}

TEST_F(ListsGalleryTest, Army) {
  Open("army");
  const Ref<ScrollRectPaginator> pager = Get<ScrollRectPaginator>("Library");
  const Ref<SceneObject> items = player_.Find("Library")->FindChild("Items");
  const Ref<SceneObject> kinds = app_->GetAssets().Load<SceneObject>("gallery/lists/cards.yaml");
  // Goes round the kinds of cards by the remainder, so the 32 cards repeat them in order. The file
  // needs at least one kind.
  for (size_t i = 0; i < 32; ++i) Instantiate(*kinds->Children()[i % kinds->Children().size()], items.Get());
  const auto card = [&](size_t index) { return OnScreen(items->Children()[index]); };
  // Locked cards are grey and can't be dragged. Both effects are checked below, one by a pixel and
  // one by a fling.
  for (const size_t locked : {12u, 13u}) {
    items->Children()[locked]->GetComponent<AnimatedDesaturation>()->SetDesaturation(1);
    items->Children()[locked]->GetComponent<DragHandler>()->SetEnabled(false);
  }
  player_.Wait(0.2);
  EXPECT_EQ(pager->NumberOfPages(), 3);
  EXPECT_EQ(player_.Find("Dots")->Children().size(), 3u);
  EXPECT_THROW(player_.Tap("Library/Previous"), ScriptedPlayerError);

  player_.Drag(card(0), "Slots");
  player_.Drag(card(2), "Slots");
  // The third card is held and not dropped yet, so that the picture shows it in the middle of a
  // drag.
  player_.Press(card(5));
  player_.MoveTo(Vector2(790, 455));
  TakePicture("army");
  const Vector2 grey = player_.Locate(card(12));
  const Color32 pixel = app_.TakePicture().At(static_cast<int>(grey.x) - 50, static_cast<int>(grey.y) + 40);
  // Grey means that red and blue are nearly equal. The point is shifted from the middle of the
  // card by 50 and 40 pixels.
  EXPECT_NEAR(pixel.r, pixel.b, 2);
  player_.Release();
  player_.Wait(0.1);
  // Each of the three drops adds a copy with a DragHandler. The other three children have none.
  EXPECT_EQ(player_.Find("Slots")->Children().size(), 6u);
  EXPECT_EQ(player_.Find("Slots")->GetComponentsInChildren<DragHandler>().size(), 3u);

  // Card 13 has its DragHandler switched off, so a gesture that begins on it turns the page
  // instead of moving the card.
  player_.Fling(card(13), grey - Vector2(100, 0));
  // The page number alone isn't enough, since the list may still be moving towards that page.
  player_.WaitUntil("the page has turned", [&] { return pager->CurrentPage() == 1 && pager->IsAtTargetPosition(); });
  player_.Tap("Library/Next");
  player_.WaitUntil("the page has turned", [&] { return pager->IsAtTargetPosition(); });
  EXPECT_TRUE(player_.Sees(card(31)));
  EXPECT_THROW(player_.Tap("Library/Next"), ScriptedPlayerError);
}

TEST_F(ListsGalleryTest, Houses) {
  Open("houses");
  const Ref<SceneObject> names = player_.Find("Banners")->FindChild("Names");
  names->GetComponent<GalleryTermSelector>()->SetData(
      MakeList<std::string>({"lists_rage", "lists_will", "lists_spirit", "lists_entropy"}));
  player_.Wait(0.1);
  const Ref<Transform> cloth = &player_.Find("TabMasker")->FindChild("Cloth")->GetTransform();
  const OnScreen tab = OnScreen::Text("Will").Inside("Names");
  player_.Tap(tab);
  EXPECT_LT(glm::distance(player_.Locate("TabMasker"), player_.Locate(tab)), 3);
  // The mask moves to the tapped tab, but the cloth within it has to stay aligned with the one
  // under Clip.
  EXPECT_THAT(cloth->Position(), IsNear(player_.Find("Clip/Cloth")->GetTransform().Position()));

  EXPECT_THAT(player_.Find("Rage")->GetTransform().LocalScale(), IsNear(Vector3(1)));
  player_.Drag("Will", "Rage", 0.5);
  player_.WaitUntil("it rests", [&] { return Get<ScrollRectPaginator>("Carousel")->IsAtTargetPosition(); });
  TakePicture("houses");
  // The banner in the middle has full size. Will has taken that place from Rage, which must have
  // shrunk.
  EXPECT_THAT(player_.Find("Will")->GetTransform().LocalScale(), IsNear(Vector3(1)));
  EXPECT_LT(player_.Find("Rage")->GetTransform().LocalScale().x, 0.9);
}

}  // namespace
}  // namespace game

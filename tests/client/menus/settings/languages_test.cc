
#include "client/platform/settings/language_choice.h"
#include "client/toolkit/buttons/animated_button.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

class SelectionTag final : public SceneComponent, public ISelectable {
 public:
  void SetSelected(bool isSelected) override { Owner().SetTag(isSelected ? "*" : ""); }
};

std::string LanguageCode() { return App::Current().GetTranslations().CurrentLanguage().Code; }

TEST(Languages, TheClickedOneIsSelectedAndRemembered) {
  ClientApp app(
      {{"entry.yaml", "{RectTransform: {}, ProfabHolder: {template: kit/button_profab.yaml}, SelectionTag: {}}"},
       {"list.yaml", R"(
RectTransform: {}
LanguagesEntryCreator: {languageEntryTemplate: entry.yaml}
ScrollView: {content: Entries}
/Entries: {RectTransform: {}})"}},
      {.Drawing = Draws::Never, .Register = [](const Registries& all) { all.Classes.Register<SelectionTag>(); }});
  const Ref<SceneObject> entries = app.Spawn("list.yaml")->FindChild("Entries");
  const auto shown = [&] {
    app.Frames(2);
    std::string text;
    for (const SceneObject* entry : entries->Children())
      text += entry->Tag() + entry->GetComponentInChildren<Label>()->Text() + " ";
    return text;
  };
  EXPECT_EQ(shown(), "*English Deutsch ");
  entries->Children()[1]->GetComponentInChildren<Button>()->Clicked.Raise();
  EXPECT_EQ(shown(), "English *Deutsch ");

  app->GetTranslations().SetCurrentLanguage("en");
  RestoreLanguage();
  EXPECT_EQ(LanguageCode(), "de");
}

TEST(Languages, FollowTheDeviceUntilOneIsChosen) {
  const std::pair<const char*, const char*> rows[] = {{"de", "de"}, {"fr", "en"}, {"", "en"}};
  for (const auto& row : rows) {
    const ClientApp app({}, {.Drawing = Draws::Never,
                             .Setup = [&](AppOptions& options) { options.Device.Facts.Language = row.first; },
                             .LoadsContent = false});
    RestoreLanguage();
    EXPECT_EQ(LanguageCode(), row.second) << row.first;
  }
}

}  // namespace
}  // namespace game

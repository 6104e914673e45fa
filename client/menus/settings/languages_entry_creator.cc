/*
 * Builds one entry for each language of the app's translations under the content of a scroll view.
 * A click chooses that entry's language and builds the whole list again, which also moves the
 * selection mark. The list keeps no state of its own: the current language is read from the app
 * whenever entries are made.
 */
#include "client/menus/settings/languages_entry_creator.h"

#include "client/platform/settings/language_choice.h"
#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/profabs/button_settings.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_settings.h"
#include "engine/app/app.h"
#include "engine/scene/instantiate.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"

namespace game {

void LanguagesEntryCreator::Describe(Fields& fields) { fields.Add("languageEntryTemplate", languageEntryTemplate_); }

// Also null when the scroll view has no content object.
SceneObject* LanguagesEntryCreator::FindContent() const {
  const Ref<ScrollView> list = GetComponentInChildren<ScrollView>();
  return list && list->Content() ? &list->Content()->Owner() : nullptr;
}

void LanguagesEntryCreator::CreateContent() {
  if (!FindContent()) return;
  ClearContent();
  for (const Language& language : App::Current().GetTranslations().Languages()) AddLanguage(language);
}

// Each pass destroys the last child. The loop ends because `DestroyImmediate` removes it at once;
// a deferred removal would leave the list full forever.
void LanguagesEntryCreator::ClearContent() {
  const SceneObject* content = FindContent();
  while (content && !content->Children().empty()) content->Children().back()->DestroyImmediate();
}

// Needs a content object, which `CreateContent` has checked before it calls this.
void LanguagesEntryCreator::AddLanguage(const Language& language) {
  const Ref<SceneObject> entry = Instantiate(*languageEntryTemplate_, FindContent());
  const Ref<ProfabHolder> holder = entry->GetComponent<ProfabHolder>();
  // Players see `OwnName`, while `Name` identifies the language in the click handler and in the
  // comparison below.
  holder->Get<TextProfabSetting>()->SetText(language.OwnName, true);
  holder->Get<ButtonProfabSetting>()->GetComponent<Button>()->Clicked.Subscribe(
      this, [this, name = language.Name] { OnLanguageButtonClicked(name); });
  if (language.Name == App::Current().GetTranslations().CurrentLanguage().Name) {
    entry->GetComponentInChildren<ISelectable>()->SetSelected(true);
  }
}

// The string belongs to the clicked entry's handler, and `CreateContent` destroys that entry, so
// `languageName` must not be used after the rebuild.
void LanguagesEntryCreator::OnLanguageButtonClicked(const std::string& languageName) {
  Log::Info("[LanguagesEntryCreator] Switching language to: {}", languageName);
  ChooseLanguage(languageName);
  CreateContent();
}

}  // namespace game

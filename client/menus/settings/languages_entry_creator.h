//     LanguagesEntryCreator: {languageEntryTemplate: language_entry.yaml}     # with a ScrollView below it
//
// The entry has a `ProfabHolder`, whose template has a button setting and a text setting, and an `ISelectable`.
#pragma once

#include <string>

#include "engine/scene/scene_component.h"

namespace game {

struct Language;

/// Fills a list with the game's languages, each under its own name, and switches to the one that is clicked.
class LanguagesEntryCreator final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void CreateContent();
  void ClearContent();
  void OnLanguageButtonClicked(const std::string& languageName);

 private:
  void OnStart() override { CreateContent(); }
  void AddLanguage(const Language& language);
  /// Null without a scroll view.
  SceneObject* FindContent() const;

  Ref<SceneObject> languageEntryTemplate_;
};

}  // namespace game

#pragma once

#include <fmt/format.h>

#include <string>
#include <vector>

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/app/app.h"
#include "engine/text/label.h"

namespace game {

/// Empty if nothing is wrong. What players write isn't rich text, and may be cut short or contain anything.
inline std::string FindTextProblem(Label& label) {
  const Ref<DynamicLocalize> binder = label.GetComponent<DynamicLocalize>();
  if (binder && !binder->GetTerm().empty() && !App::Current().GetTranslations().HasTerm(binder->GetTerm())) {
    return "lacks the term " + binder->GetTerm();
  }
  if (!label.IsRichText() || label.Text().empty()) return "";
  if (label.Overflows()) return "doesn't fit its box";
  if (!binder) return "";
  const std::string translation = App::Current().GetTranslations().Translate(binder->GetTerm()).value_or("");
  return label.Text() == translation && translation.find('{') != translation.npos ? "lacks its variables" : "";
}

/// Looks at every label that is on screen, in every language.
inline std::vector<std::string> FindTextProblems(App& app) {
  const App::Scope scope(app);
  Translations& translations = app.GetTranslations();
  std::vector<Language> languages = translations.Languages();
  languages.push_back(translations.CurrentLanguage());  // to end with the one that it had
  std::vector<std::string> problems;
  for (const Language& language : languages) {
    translations.SetCurrentLanguage(language.Name);
    app.LayingOut.Raise();
    if (&language == &languages.back()) break;
    for (const Ref<Label>& label : app.GetScene().FindComponents<Label>()) {
      const std::string problem = label->IsEnabled() ? FindTextProblem(*label) : "";
      if (problem.empty()) continue;
      problems.push_back(fmt::format("{} in {} {}: {}", label->Owner().Path(), language.Name, problem, label->Text()));
    }
  }
  return problems;
}

}  // namespace game

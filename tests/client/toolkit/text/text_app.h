#pragma once

#include <string>

#include "engine/text/label.h"
#include "tests/client/client_app.h"

namespace game {

/// A client with one object, made from the YAML, and with a few terms for tests.
class TextApp : public ClientApp {
 public:
  explicit TextApp(const std::string& yaml = "Label: {}\nDynamicLocalize: {}", const std::string& otherAsset = "{}")
      : ClientApp(
            {{"subject.yaml", "RectTransform: {size: [900, 60]}\nCanvas: {}\n" + yaml}, {"other.yaml", otherAsset}},
            {.Drawing = Draws::Never, .LoadsContent = false}) {
    (*this)->GetTranslations().ImportCsv(
        "Key,English [en],German [de]\n"
        "gift,{NAME} sends {NUM},{NUM} von {NAME}\n"
        "coins,{NUM} coins,{NUM} Münzen\n"
        "lower,{num} {TIME},{num} {TIME}\n"
        "duel,{%A} or {%B}: {NAME},{%B} oder {%A}: {NAME}\n",
        "test terms");
    Subject = Spawn("subject.yaml");
  }

  /// On the subject, or on its descendant of that name.
  template <class T>
  T& Get(std::string_view name = "") const {
    return *(name.empty() ? Subject : Subject->FindDescendant(name))->GetComponent<T>();
  }
  const std::string& Text(std::string_view name = "") const { return Get<Label>(name).Text(); }
  void SetLanguage(std::string_view code) { EXPECT_TRUE((*this)->GetTranslations().SetCurrentLanguage(code)); }

  Ref<SceneObject> Subject;
};

}  // namespace game

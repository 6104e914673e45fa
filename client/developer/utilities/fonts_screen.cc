#include <fmt/format.h>
#include <unicode/unistr.h>

#include <set>

#include "base/log.h"
#include "client/developer/utilities/utility_screens.h"
#include "client/player/data/player_data_service.h"
#include "engine/app/app.h"
#include "engine/canvas/image.h"
#include "engine/text/unicode.h"

namespace game {
namespace {

constexpr char SAMPLE[] = " ÄÖÅ  携帯ヒーリング  细胞治疗  細胞治療  광자 블레이드 ";

char32_t ValidateAndLog(const std::string&, size_t, char32_t added) {
  if (added > 0xFFFF) {
    Log::Info("Validating char FAILED because it was a High Surrogate");
    Log::Info("Validating char FAILED because it was a Low Surrogate");
    return 0;
  }
  std::string text;
  AppendUtf8(&text, added);
  Log::Info("Validating char '{}' --> Passed!", text);
  return added;
}

/// The characters of all texts in that language, as small and as capital letters, in the order of their codes.
icu::UnicodeString GetCharSetForLanguage(const std::string& name) {
  const Translations& translations = App::Current().GetTranslations();
  const auto& languages = translations.Languages();
  const auto found = std::ranges::find(languages, name, &Language::Name);
  const auto index = found == languages.end() ? 0 : static_cast<size_t>(found - languages.begin());
  std::set<char16_t> units;
  for (const auto& [term, texts] : translations.Terms()) {
    const icu::UnicodeString text = icu::UnicodeString::fromUTF8(texts[index]);
    for (const icu::UnicodeString& each : {icu::UnicodeString(text).toLower(), icu::UnicodeString(text).toUpper()}) {
      for (int32_t i = 0; i < each.length(); ++i) units.insert(each[i]);
    }
  }
  icu::UnicodeString characters;
  for (const char16_t unit : units) characters.append(unit);
  return characters;
}

}  // namespace

void DebugScreenUtilsFonts::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  const std::string& userName = Services::Get<PlayerDataService>().Data().UserName;
  CreateText("RichText Font username: " + userName + SAMPLE);
  CreateText("Engine Font username: " + userName + SAMPLE);

  const auto createField = [this](const char* text, Color background) {
    const Ref<InputField> field = CreateInput(text);
    field->GetComponent<Image>()->SetColor(background);
    return field;
  };
  createField("Input Default", {0.95f, 0.9f, 0.9f, 0.95f});
  createField("Input ASCII", {0.9f, 0.95f, 0.9f, 0.95f})->SetKeyboard(InputField::Keyboard::Ascii);
  createField("Default Validation", {0.9f, 0.9f, 0.95f, 0.95f})->SetValidator(ValidateAndLog);

  for (const Language& language : App::Current().GetTranslations().Languages()) {
    CreateButton(language.Name + " charset", [this, name = language.Name] { ChangeCharSet(name); });
  }
  charSetLabels_.clear();
  for (const char* font : {"ENGINE", "NORMAL", "BOLD"}) {
    charSetLabels_.push_back(CreateText(fmt::format("CHARSET {}: (Change by clicking a button above)", font)));
  }
  charSetLabels_.back()->SetBold(true);
}

void DebugScreenUtilsFonts::ChangeCharSet(const std::string& language) {
  const icu::UnicodeString characters = GetCharSetForLanguage(language);
  std::string text;
  characters.toUTF8String(text);
  for (const Ref<Label>& label : charSetLabels_) {
    label->SetText(fmt::format("CHARSET {} ({}): {}", language, characters.length(), text));
  }
}

}  // namespace game

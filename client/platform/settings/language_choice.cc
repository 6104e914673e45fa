#include "client/platform/settings/language_choice.h"

#include "client/platform/current_device.h"

namespace game {
namespace {

constexpr std::string_view LANGUAGE_KEY = "Language";

}  // namespace

bool ChooseLanguage(std::string_view nameOrCode) {
  Translations& translations = App::Current().GetTranslations();
  if (!translations.SetCurrentLanguage(nameOrCode)) return false;
  DeviceSettings().SetString(LANGUAGE_KEY, translations.CurrentLanguage().Code);
  return true;
}

void RestoreLanguage() {
  Translations& translations = App::Current().GetTranslations();
  if (translations.SetCurrentLanguage(DeviceSettings().GetString(LANGUAGE_KEY))) return;
  const DeviceFacts& device = CurrentDevice().Facts();
  translations.SetCurrentLanguage(device.Region.empty() ? device.Language : device.Language + "-" + device.Region);
}

}  // namespace game

/*
 * Puts a name in capitals by the rules of the current language and keeps it only in the label
 * beside it, so reading it back gives the capitals.
 */
#include "client/toolkit/text/player_name_display.h"

#include "engine/app/app.h"
#include "engine/text/label.h"
#include "engine/text/unicode.h"

namespace game {

const std::string& PlayerNameDisplay::PlayerName() const { return TextComponent().Text(); }

void PlayerNameDisplay::SetPlayerName(std::string_view name) {
  TextComponent().SetRichText(false);
  TextComponent().SetText(ToUpperCase(name, App::Current().GetTranslations().CurrentLanguage().Code));
}

Label& PlayerNameDisplay::TextComponent() const { return *GetComponent<Label>(); }

}  // namespace game

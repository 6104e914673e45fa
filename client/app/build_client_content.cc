// Checks the client's translations, templates and data assets, and names the file and line of each mistake.
//   build_client_content CONTENT BUILT_ASSETS
#include <exception>
#include <filesystem>
#include <iostream>
#include <string>
#include <vector>

#include "base/files.h"
#include "client/app/client_setup.h"
#include "engine/app/app.h"
#include "engine/assets/asset_check.h"
#include "engine/localization/translation_check.h"

int main(int argc, char** argv) {
  if (argc != 3) {
    std::cerr << "Usage: build_client_content CONTENT BUILT_ASSETS\n";
    return 2;
  }
  try {
    const std::filesystem::path content = argv[1];
    bool hasErrors = false;
    const auto report = [&](const std::vector<std::string>& mistakes, const std::filesystem::path& folder = {}) {
      for (const std::string& mistake : mistakes) std::cerr << "error: " << folder.string() << mistake << '\n';
      hasErrors |= !mistakes.empty();
    };
    const std::filesystem::path table = content / "translations" / "localization.csv";
    const std::string text = game::ReadFile(table);
    game::Translations translations;
    translations.ImportCsv(text, table.string());
    report(game::CheckTranslations(text, table.string()));
    game::AppOptions options;
    game::SetUpClient(options);
    report(game::CheckAssets(game::IndexFolder(argv[2]), options.Classes, translations), content / "assets/");
    return hasErrors ? 1 : 0;
  } catch (const std::exception& error) {
    std::cerr << "error: " << error.what() << '\n';
    return 1;
  }
}

// Turns the sources of the game data into the documents that the game loads, unless something is wrong with them.
//   build_content SOURCES DOCUMENTS
#include <exception>
#include <iostream>

#include "tools/content.h"

int main(int argc, char** argv) {
  if (argc != 3) {
    std::cerr << "Usage: build_content SOURCES DOCUMENTS\n";
    return 2;
  }
  try {
    const game::GameData data = game::ReadSources(argv[1]);
    bool hasErrors = false;
    for (const game::DataFinding& finding : game::CheckGameData(data)) {
      std::cerr << (finding.IsError ? "error: " : "warning: ") << finding.Text << '\n';
      hasErrors |= finding.IsError;
    }
    if (hasErrors) return 1;
    game::WriteDocuments(data, argv[2]);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << "error: " << error.what() << '\n';
    return 1;
  }
}

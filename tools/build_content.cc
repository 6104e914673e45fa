// Validates the sources of the content, and builds the documents that the game loads from them.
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
    return game::BuildContent(argv[1], argv[2], std::cerr) ? 0 : 1;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}

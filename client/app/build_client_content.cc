// Builds the flow, the catalogue of assets and the translations, and checks all templates and data assets.
//   build_client_content SOURCES OUTPUT
#include <exception>
#include <iostream>

#include "client/app/client_content.h"

int main(int argc, char** argv) {
  if (argc != 3) {
    std::cerr << "Usage: build_client_content SOURCES OUTPUT\n";
    return 2;
  }
  try {
    return game::BuildClientContent(argv[1], argv[2], std::cerr) ? 0 : 1;
  } catch (const std::exception& error) {
    std::cerr << "error: " << error.what() << '\n';
    return 1;
  }
}

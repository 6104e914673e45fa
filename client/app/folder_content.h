#pragma once

#include <filesystem>

namespace game {

class App;
struct AppOptions;

/// For tools that run the client without a server: lets it fetch the built content from its folder.
void ServeContentFromFolder(AppOptions& options, const std::filesystem::path& content);
/// Runs frames of such a client until it has its content, and gives it the texts. Throws if that fails.
void LoadContentFromFolder(App& app, const std::filesystem::path& content);

}  // namespace game

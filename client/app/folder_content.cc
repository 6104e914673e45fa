#include "client/app/folder_content.h"

#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "base/files.h"
#include "client/app/client_content.h"
#include "client/content/resource_manager_service.h"
#include "engine/app/app.h"
#include "engine/app/services.h"
#include "engine/device/device.h"
#include "engine/device/http_client.h"
#include "schemas/content_manifest.pb.h"

namespace game {

namespace {

constexpr std::string_view FOLDER_URL = "http://folder/";

class FolderHost final : public IHttpClient {
 public:
  explicit FolderHost(const std::filesystem::path& content) {
    for (const auto& file : std::filesystem::directory_iterator(content)) {
      const std::filesystem::path name = file.path().filename();
      const bool isContent = name.extension() == ".config" || name.extension() == ".csv";
      if (isContent && name != MANIFEST_FILE) Files[name] = ReadFile(file);
    }
  }

  void Update() override {
    for (const std::weak_ptr<HttpRequest>& weak : std::exchange(requests_, {})) {
      if (const std::shared_ptr<HttpRequest> request = weak.lock()) Answer(*request);
    }
  }

  std::map<std::string, std::string> Files;

 private:
  void Send(std::weak_ptr<HttpRequest> request) override { requests_.push_back(std::move(request)); }

  void Answer(HttpRequest& request) const {
    if (!request.Url().starts_with(FOLDER_URL)) return request.Fail(HttpError::Network, "Unknown host");
    const std::string name = request.Url().substr(FOLDER_URL.size());
    const std::string body = name == MANIFEST_FILE ? MakeManifest() : Files.at(name);
    request.ReceiveHeader(200, std::ssize(body));
    request.ReceiveData(body);
    request.Complete();
  }

  std::string MakeManifest() const {
    MasterConfiguration manifest;
    for (const auto& [name, bytes] : Files) {
      MasterConfigurationItem& item = *manifest.add_items();
      item.set_name(name);
      item.set_url(name);
      item.set_checksum(std::to_string(std::hash<std::string>()(bytes)));
      item.set_size(static_cast<int>(bytes.size()));
    }
    return manifest.SerializeAsString();
  }

  std::vector<std::weak_ptr<HttpRequest>> requests_;
};

}  // namespace

void ServeContentFromFolder(AppOptions& options, const std::filesystem::path& content) {
  options.Device.Replacements.Http = std::make_shared<FolderHost>(content);
}

void LoadContentFromFolder(App& app, const std::filesystem::path& content) {
  // The assets may be newer than the built catalogue.
  dynamic_cast<FolderHost&>(app.GetDevice().Http()).Files["resources.config"] = MakeCatalogue(app.GetAssets());
  app.GetTranslations().ImportCsv(ReadFile(content / "localization.csv"), "localization.csv");

  ResourceManagerService& resources = Services::Get<ResourceManagerService>();
  resources.Load(std::string(FOLDER_URL).append(MANIFEST_FILE), &resources, [] {});
  for (int i = 0; i < 1000 && !resources.MasterLoaded(); ++i) app.Frame(0.01);
  if (!resources.MasterLoaded()) throw std::runtime_error("The content in " + content.string() + " can't be loaded");
}

}  // namespace game

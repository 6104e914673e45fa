#pragma once

#include <fmt/format.h>

#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "client/content/load_request.h"
#include "client/content/master_configuration_loader.h"
#include "engine/app/app.h"

namespace game {

class AssetBundleData;
class EntityLibrary;
class ResourceCatalogue;
template <class T>
struct JsonDocument;

/// What decides between the variations and levels of detail of an asset. The player's services and the settings keep
/// it up to date in `App::Global`.
struct AssetPreferences {
  std::vector<std::string> Tags;
  int ModelQuality = 1;
};

/// The name of the document that holds a message, such as "game" for "GameConfig". Throws if there is none.
std::string_view GetConfigurationName(std::string_view messageName);

/// The one place where the client gets game data and assets by name. Every request waits until `Load` has brought the
/// content up to date. Requests for documents and bundles are shared by all who ask for them.
class ResourceManagerService final : public Object, public IDisposable {
 public:
  template <class T>
  using Request = std::shared_ptr<LoadRequest<T>>;

  /// Calls back when the content is up to date, if the owner still lives.
  void Load(std::string masterUrl, Object* owner, std::function<void()> loadedCallback,
            std::function<void(const LoadProgress&)> progressCallback = {});
  bool MasterLoaded() const { return masterLoaded_; }

  /// A document, by its message. It is read inside this call once the content is up to date.
  template <class Message>
  Request<std::shared_ptr<const Message>> LoadConfiguration() {
    return LoadConfiguration<Message>(GetConfigurationName(Message::descriptor()->name()), "config");
  }
  /// `T` is a message, `std::string` for the file as it is, or else a type that is read from JSON (json_document.h).
  template <class T>
  Request<std::shared_ptr<const T>> LoadConfiguration(std::string_view name, std::string_view extension) {
    return GetShared<LoadConfigurationRequest<T>>(fmt::format("{}.{}", name, extension));
  }

  /// The document "entities", validated and unpacked. That takes a while, so all share this one library. Whoever keeps
  /// a blueprint beyond a reset of the services must keep the library too.
  Request<std::shared_ptr<const EntityLibrary>> LoadBlueprints();

  /// An asset, by its UID in the catalogue. Packaged assets always take a frame or more.
  template <class T>
  Request<Ref<T>> LoadAsset(std::string uid, bool loadAsync = false) {
    RequireName(uid);
    const auto request = std::make_shared<LoadAssetRequest<T>>(this, std::move(uid), loadAsync);
    masterLoaded_ ? request->Load() : waitingAssets_.push_back(request);
    return request;
  }

  Request<Ref<Bundle>> LoadBundle(std::string bundleId);

  /// A data asset with settings, from the packaged folder Configuration/, under the name of its class. It is loaded at
  /// once. None if there is no such asset.
  template <class T>
  static Ref<T> LoadEditorAssetConfiguration() {
    return App::Current().GetAssets().Load<T>("Configuration/" + GetClassName(typeid(T)));
  }

  void Dispose() override;

 private:
  /// Takes the bundle that holds an asset, and its name there. The bundle is null if the asset is missing or broken.
  using AssetReceiver = std::function<void(Bundle* holder, const std::string& name)>;

  template <class T>
  class LoadConfigurationRequest final : public LoadRequest<std::shared_ptr<const T>> {
   public:
    LoadConfigurationRequest(ResourceManagerService* service, std::string name)
        : LoadRequest<std::shared_ptr<const T>>(std::move(name)), service_(service) {}

   private:
    void DoLoad() override {
      std::string bytes = service_->ReadConfiguration(this->AssetName());
      if constexpr (std::is_same_v<T, std::string>) {
        this->SetResult(std::make_shared<T>(std::move(bytes)));
      } else if constexpr (requires(T & message) { message.ParseFromString(bytes); }) {
        const auto message = std::make_shared<T>();
        this->SetResult(message->ParseFromString(bytes) ? message : nullptr);
      } else {
        this->SetResult(JsonDocument<T>::Parse(bytes));
      }
    }

    Ref<ResourceManagerService> service_;
  };

  template <class T>
  class LoadAssetRequest final : public LoadRequest<Ref<T>> {
   public:
    LoadAssetRequest(ResourceManagerService* service, std::string uid, bool isAsync)
        : LoadRequest<Ref<T>>(std::move(uid)), service_(service), isAsync_(isAsync) {}

   private:
    void DoLoad() override {
      this->Run(service_->FetchAsset(this->AssetName(), isAsync_, [this](Bundle* holder, const std::string& name) {
        this->SetResult(holder ? holder->Load<T>(name) : nullptr);
      }));
    }

    Ref<ResourceManagerService> service_;
    bool isAsync_;
  };

  class LoadBlueprintsRequest;
  class LoadBundleRequest;

  static void RequireName(std::string_view assetName);

  template <class Kind>
  std::shared_ptr<Kind> GetShared(std::string name) {
    RequireName(name);
    std::shared_ptr<BaseLoadRequest>& stored = requestLookup_[name];
    if (!stored) stored = std::make_shared<Kind>(this, name);
    const std::shared_ptr<Kind> request = std::dynamic_pointer_cast<Kind>(stored);
    if (!request) {
      throw std::logic_error(fmt::format("[ResourceManagerService] Asset ({0}) could not be loaded into type: {1}",
                                         name, GetClassName(typeid(Kind))));
    }
    if (masterLoaded_) request->Load();
    return request;
  }

  void OnMasterLoaded();
  /// Throws if the catalogue can't be read.
  const ResourceCatalogue& Catalogue();
  /// The entry of the manifest. Throws unless its file can be read, with the name by which the asset was asked for.
  const ContentManifest::Item& RequireFile(const std::string& name, const std::string& assetName) const;
  std::string ReadConfiguration(const std::string& fileName) const;
  /// Throws at once if the catalogue doesn't say where the asset is.
  Routine FetchAsset(std::string uid, bool isAsync, AssetReceiver receive);
  Routine FetchPackagedAsset(std::string path, bool isAsync, AssetReceiver receive);
  Routine FetchBundledAsset(std::string uid, std::string bundleId, std::string name, bool isAsync,
                            AssetReceiver receive);
  Routine FetchBundle(AssetBundleData entry, std::function<void(Ref<Bundle>)> receive);

  std::map<std::string, std::shared_ptr<BaseLoadRequest>> requestLookup_;
  std::vector<std::shared_ptr<BaseLoadRequest>> waitingAssets_;
  std::shared_ptr<const ResourceCatalogue> catalogue_;
  Owned<MasterConfigurationLoader> masterLoader_;
  Signal<> masterLoadedCallback_;
  bool masterLoaded_ = false;
};

}  // namespace game

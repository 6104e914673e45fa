#include "client/content/content_manifest.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <system_error>

#include "base/log.h"
#include "base/text.h"
#include "client/content/obb_service.h"
#include "engine/app/app.h"

namespace game {
namespace {

bool IsPathInsideCache(std::string_view url) {
  const auto isPlainName = [](std::string_view name) {
    return !name.empty() && name != "." && name != ".." && name.find_first_of({"\\:\0", 3}) == name.npos;
  };
  const std::vector<std::string_view> names = Split(url, '/');
  return !names.empty() && names[0] != MANIFEST_FILE && std::ranges::all_of(names, isPlainName);
}

std::optional<int64_t> FindFileSize(const std::filesystem::path& file) {
  std::error_code error;
  const auto size = static_cast<int64_t>(std::filesystem::file_size(file, error));
  return error ? std::nullopt : std::optional(size);
}

/// `size` is that of the copy, or none if it doesn't exist.
bool IsFileValidIn(const MasterConfigurationItem& wanted, std::string_view source,
                   const std::optional<MasterConfiguration>& manifest, std::optional<int64_t> size) {
  if (!manifest) return false;
  const auto& items = manifest->items();
  const auto own =
      std::find_if(items.begin(), items.end(), [&](const auto& item) { return item.name() == wanted.name(); });
  const std::string start = "[MasterConfiguration] '" + wanted.name() + "' ";
  if (own == items.end()) {
    Log::Info("{}doesn't exist in {} masterconfig.", start, source);
  } else if (!size) {
    Log::Info("{}found in {} masterconfig but file doesn't exist.", start, source);
  } else if (own->checksum() != wanted.checksum()) {
    Log::Info("{}found in {} but masterconfig checksum doesn't match ({}-{}).", start, source, own->checksum(),
              wanted.checksum());
  } else if (own->size() != *size) {
    Log::Info("{}found in {} but size doesn't match ({}-{}).", start, source, own->size(), *size);
  } else {
    Log::Info("{}found in {}.", start, source);
    return true;
  }
  return false;
}

FileStatusType FindValidCopy(const MasterConfigurationItem& item, const LocalManifests& local) {
  const std::filesystem::path cached = GetContentCacheFolder() / item.url();
  const std::optional<int64_t> cachedSize = FindFileSize(cached);
  if (IsFileValidIn(item, "cache", local.Cached, cachedSize)) return FileStatusType::InCache;
  std::error_code ignored;  // the loader finds out whether it can write to the cache
  if (cachedSize) std::filesystem::remove(cached, ignored);

  const auto* inObb = Services::Get<ObbService>().GetObbFileInfo(item.url());
  if (IsFileValidIn(item, "OBB", local.Obb, inObb ? std::optional(inObb->size()) : std::nullopt))
    return FileStatusType::InObb;

  const std::filesystem::path packaged = App::Current().GetDevice().Folders().Packaged / item.url();
  if (IsFileValidIn(item, "streaming", local.Streaming, FindFileSize(packaged)))
    return FileStatusType::InStreamingAssets;

  Log::Info("[MasterConfiguration] '{}' not available locally.", item.name());
  return FileStatusType::NotAvailable;
}

}  // namespace

bool IsOnAndroid() { return App::Current().GetDevice().Facts().Platform == Platform::Android; }

std::string_view GetPlatformName() {
  if (IsOnAndroid()) return "Android";
  return App::Current().GetDevice().Facts().Platform == Platform::Ios ? "iOS" : "Desktop";
}

std::filesystem::path GetContentCacheFolder() {
  const DeviceFolders& folders = App::Current().GetDevice().Folders();
  return (IsOnAndroid() ? folders.Persistent : folders.Cache) / "Configs";
}

bool ContentManifest::Item::IsValidConfigForPlatform() const {
  const std::string& url = Stored.url();
  return url.find(".engine3d") == url.npos || url.find(std::string(GetPlatformName()) + '/') != url.npos;
}

ContentManifest::ContentManifest(const MasterConfiguration& stored) {
  for (const MasterConfigurationItem& item : stored.items()) {
    if (IsPathInsideCache(item.url())) {
      items_.push_back({item});
    } else {
      Log::Error("[MasterConfiguration] '{}' is left out, because '{}' is no path inside the cache.", item.name(),
                 item.url());
    }
  }
}

const ContentManifest::Item* ContentManifest::GetItem(std::string_view itemName) const {
  const auto found = std::ranges::find_if(items_, [&](const Item& item) { return item.Stored.name() == itemName; });
  return found == items_.end() ? nullptr : &*found;
}

MasterConfiguration ContentManifest::ToStored() const {
  MasterConfiguration stored;
  for (const Item& item : items_) *stored.add_items() = item.Stored;
  return stored;
}

void ContentManifest::UpdateItemFileStatuses(const LocalManifests& local) {
  Log::Info("[MasterConfiguration] Cached MasterConfig exists: {}", local.Cached ? "True" : "False");
  Log::Info("[MasterConfiguration] Obb MasterConfig exists: {}", local.Obb ? "True" : "False");
  Log::Info("[MasterConfiguration] Streaming MasterConfig exists: {}", local.Streaming ? "True" : "False");
  for (Item& item : items_) {
    if (item.IsValidConfigForPlatform()) item.FileStatus = FindValidCopy(item.Stored, local);
  }
}

}  // namespace game

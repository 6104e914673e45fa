#pragma once

#include <filesystem>
#include <string>

namespace game::server {

/// A server's secrets. Certificates and keys are in base64.
struct Keys {
  std::string ServerBundle;  // PKCS #12 without a password: a self-signed certificate and its private key
  std::string ClientBundle;  // the same for all clients
  std::string AccessToken;   // names the routing document
};

/// Reads the keys from the file. If there is none, makes new keys and stores them for the owner's eyes only.
Keys LoadOrMakeKeys(const std::filesystem::path& file);

}  // namespace game::server

#include "server/network/keys.h"

#include <fmt/format.h>
#include <openssl/ec.h>
#include <openssl/err.h>
#include <openssl/pkcs12.h>
#include <openssl/ssl.h>

#include <memory>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "base/files.h"
#include "protocol/routing.h"
#include "server/random.h"

namespace game::server {
namespace {

template <class T, void (*Free)(T*)>
struct OpenSslDeleter {
  void operator()(T* object) const { Free(object); }
};
using KeyPointer = std::unique_ptr<EVP_PKEY, OpenSslDeleter<EVP_PKEY, EVP_PKEY_free>>;
using CertificatePointer = std::unique_ptr<X509, OpenSslDeleter<X509, X509_free>>;
using BundlePointer = std::unique_ptr<PKCS12, OpenSslDeleter<PKCS12, PKCS12_free>>;

void CheckOpenSsl(bool hasWorked, const char* step) {
  if (hasWorked) return;
  const char* reason = ERR_reason_error_string(ERR_get_error());
  throw std::runtime_error(fmt::format("[Keys] {} failed: {}", step, reason ? reason : "unknown reason"));
}

/// `write` is one of OpenSSL's i2d functions.
template <class T>
std::string ToBase64Der(const T* object, int (*write)(const T*, unsigned char**)) {
  unsigned char* der = nullptr;
  const int size = write(object, &der);
  CheckOpenSsl(size > 0, "Encoding");
  std::string text(static_cast<size_t>(size + 2) / 3 * 4 + 1, '\0');
  text.resize(static_cast<size_t>(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), der, size)));
  OPENSSL_free(der);
  return text;
}

/// `read` is one of OpenSSL's d2i functions. They ignore the bytes that the padding of base64 adds.
template <class T>
T* FromBase64Der(const std::string& text, T* (*read)(T**, const unsigned char**, long)) {
  std::basic_string<unsigned char> der(text.size(), 0);
  const int size =
      EVP_DecodeBlock(der.data(), reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
  const unsigned char* start = der.data();
  T* object = size > 0 ? read(nullptr, &start, size) : nullptr;
  CheckOpenSsl(object, "Decoding");
  return object;
}

std::string MakeBundle(const std::string& name) {
  constexpr long VALID_SECONDS = 30L * 365 * 24 * 3600;
  const KeyPointer key(EVP_PKEY_Q_keygen(nullptr, nullptr, "EC", "P-256"));
  const CertificatePointer certificate(X509_new());
  CheckOpenSsl(key && certificate, "Making a key");
  X509* x509 = certificate.get();
  X509_NAME* subject = X509_get_subject_name(x509);
  const auto* commonName = reinterpret_cast<const unsigned char*>(name.c_str());
  CheckOpenSsl(X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, commonName, -1, -1, 0) &&
                   X509_set_issuer_name(x509, subject) && ASN1_INTEGER_set(X509_get_serialNumber(x509), 1) &&
                   X509_gmtime_adj(X509_getm_notBefore(x509), 0) &&
                   X509_gmtime_adj(X509_getm_notAfter(x509), VALID_SECONDS) && X509_set_pubkey(x509, key.get()) &&
                   X509_sign(x509, key.get(), EVP_sha256()),
               "Making a certificate");
  const BundlePointer bundle(PKCS12_create("", nullptr, key.get(), x509, nullptr, 0, 0, 0, 0, 0));
  CheckOpenSsl(bundle != nullptr, "Making a bundle");
  return ToBase64Der(bundle.get(), i2d_PKCS12);
}

struct OpenedBundle {
  KeyPointer Key;
  CertificatePointer Certificate;
};

OpenedBundle OpenBundle(const std::string& text) {
  const BundlePointer bundle(FromBase64Der(text, d2i_PKCS12));
  EVP_PKEY* key = nullptr;
  X509* certificate = nullptr;
  CheckOpenSsl(PKCS12_parse(bundle.get(), "", &key, &certificate, nullptr), "Opening a bundle");
  return {KeyPointer(key), CertificatePointer(certificate)};
}

}  // namespace

Keys LoadOrMakeKeys(const std::filesystem::path& file) {
  if (!std::filesystem::exists(file)) {
    const nlohmann::json made = {{"serverBundle", MakeBundle(std::string(SERVER_CERTIFICATE_NAME))},
                                 {"clientBundle", MakeBundle("client")},
                                 {"accessToken", Random(SecureRandomBits).Token()}};
    ReplaceFile(file, made.dump(2), FileAccess::OwnerOnly);
  }
  const auto json = nlohmann::json::parse(ReadFile(file));
  return {json.at("serverBundle"), json.at("clientBundle"), json.at("accessToken")};
}

void SetUpTls(SSL_CTX* context, const std::string& ownBundle, const std::string& peerCertificate) {
  const OpenedBundle own = OpenBundle(ownBundle);
  const CertificatePointer peer(FromBase64Der(peerCertificate, d2i_X509));
  // The peer's self-signed certificate is the only trusted one. Its dates don't matter.
  CheckOpenSsl(SSL_CTX_set_min_proto_version(context, TLS1_2_VERSION) &&
                   SSL_CTX_use_certificate(context, own.Certificate.get()) &&
                   SSL_CTX_use_PrivateKey(context, own.Key.get()) &&
                   X509_STORE_add_cert(SSL_CTX_get_cert_store(context), peer.get()) &&
                   X509_VERIFY_PARAM_set_flags(SSL_CTX_get0_param(context), X509_V_FLAG_NO_CHECK_TIME),
               "Setting up TLS");
  SSL_CTX_set_verify(context, SSL_VERIFY_PEER | SSL_VERIFY_FAIL_IF_NO_PEER_CERT, nullptr);
  SSL_CTX_set_options(context, SSL_OP_NO_RENEGOTIATION | SSL_OP_NO_TICKET);
  SSL_CTX_set_session_cache_mode(context, SSL_SESS_CACHE_OFF);
  SSL_CTX_set_num_tickets(context, 0);
}

std::string GetCertificate(const std::string& bundle) {
  return ToBase64Der(OpenBundle(bundle).Certificate.get(), i2d_X509);
}

void WriteClientSettings(const std::filesystem::path& file, const ClientSettings& settings) {
  const nlohmann::json json = {{"routingHost", settings.RoutingHost},
                               {"accessToken", settings.AccessToken},
                               {"serverCertificate", settings.ServerCertificate},
                               {"clientCertificate", settings.ClientCertificate},
                               {"gamePort", settings.GamePort}};
  ReplaceFile(file, json.dump(2), FileAccess::OwnerOnly);
}

ClientSettings ReadClientSettings(const std::filesystem::path& file) {
  const auto json = nlohmann::json::parse(ReadFile(file));
  return {json.at("routingHost"), json.at("accessToken"), json.at("serverCertificate"), json.at("clientCertificate"),
          json.at("gamePort")};
}

}  // namespace game::server

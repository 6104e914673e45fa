#include "transport/certificates.h"

#include <fmt/format.h>
#include <openssl/ec.h>
#include <openssl/err.h>
#include <openssl/pkcs12.h>
#include <openssl/ssl.h>

#include <memory>
#include <stdexcept>

namespace game {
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
  throw std::runtime_error(fmt::format("[Certificates] {} failed: {}", step, reason ? reason : "unknown reason"));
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

/// Takes the place of OpenSSL's checks of the chain, the name and the dates. The context's store holds one certificate.
int VerifyPinnedKey(X509_STORE_CTX* check, void*) {
  const X509_OBJECT* pinned = sk_X509_OBJECT_value(X509_STORE_get0_objects(X509_STORE_CTX_get0_store(check)), 0);
  const EVP_PKEY* key = X509_get0_pubkey(X509_STORE_CTX_get0_cert(check));
  if (key && EVP_PKEY_eq(key, X509_get0_pubkey(X509_OBJECT_get0_X509(pinned))) == 1) return 1;
  X509_STORE_CTX_set_error(check, X509_V_ERR_CERT_REJECTED);
  return 0;
}

}  // namespace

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

void SetUpTls(SSL_CTX* context, const std::string& ownBundle, const std::string& peerCertificate) {
  const OpenedBundle own = OpenBundle(ownBundle);
  const CertificatePointer peer(FromBase64Der(peerCertificate, d2i_X509));
  if (!own.Key) throw std::runtime_error("[Certificates] No private key");
  // Only quick key exchanges: one with ffdhe8192 would stop all matches for a tenth of a second.
  CheckOpenSsl(
      SSL_CTX_set_min_proto_version(context, TLS1_2_VERSION) && SSL_CTX_set1_groups_list(context, "X25519:P-256") &&
          SSL_CTX_use_certificate(context, own.Certificate.get()) && SSL_CTX_use_PrivateKey(context, own.Key.get()) &&
          X509_STORE_add_cert(SSL_CTX_get_cert_store(context), peer.get()),
      "Setting up TLS");
  SSL_CTX_set_verify(context, SSL_VERIFY_PEER | SSL_VERIFY_FAIL_IF_NO_PEER_CERT, nullptr);
  SSL_CTX_set_cert_verify_callback(context, VerifyPinnedKey, nullptr);
  SSL_CTX_set_options(context, SSL_OP_NO_RENEGOTIATION | SSL_OP_NO_TICKET);
  SSL_CTX_set_session_cache_mode(context, SSL_SESS_CACHE_OFF);
  SSL_CTX_set_num_tickets(context, 0);
}

void SetServerName(SSL* connection, std::string name) {
  SSL_ctrl(connection, SSL_CTRL_SET_TLSEXT_HOSTNAME, TLSEXT_NAMETYPE_host_name, name.data());
}

bool HasRejectedPeer(const SSL* connection) { return SSL_get_verify_result(connection) == X509_V_ERR_CERT_REJECTED; }

std::string GetCertificate(const std::string& bundle) {
  return ToBase64Der(OpenBundle(bundle).Certificate.get(), i2d_X509);
}

}  // namespace game

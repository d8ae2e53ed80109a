#include "Server/Web/Certificate.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <memory>
#include <openssl/pem.h>
#include <openssl/x509.h>
#include <system_error>
#include <unistd.h>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Networking/Sockets/Native/Trust.h"

namespace Ordovan::Server {

namespace {

struct Release {
    void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
    void operator()(X509* certificate) const { X509_free(certificate); }
    void operator()(std::FILE* file) const { std::fclose(file); }
};
template <typename Thing>
using Owned = std::unique_ptr<Thing, Release>;

void Check(bool succeeded) {
    if (!succeeded) {
        throw IoError("The server's key can't be made.");
    }
}

/// It vouches for itself: players know the key, not an authority.
Owned<X509> SelfSigned(EVP_PKEY& key) {
    Owned<X509> certificate(X509_new());
    constexpr long validSeconds = 30L * 365 * 86'400;
    X509* it = certificate.get();
    Check(it && X509_set_version(it, X509_VERSION_3) == 1 && ASN1_INTEGER_set(X509_get_serialNumber(it), 1) == 1 &&
          X509_gmtime_adj(X509_getm_notBefore(it), -86'400) && X509_gmtime_adj(X509_getm_notAfter(it), validSeconds) &&
          X509_set_pubkey(it, &key) == 1);
    X509_NAME* name = X509_get_subject_name(it);
    Check(X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("Ordovan"), -1,
                                     -1, 0) == 1 &&
          X509_set_issuer_name(it, name) == 1 && X509_sign(it, &key, EVP_sha256()) > 0);
    return certificate;
}

void Make(const std::filesystem::path& file) {
    const Owned<EVP_PKEY> key(EVP_EC_gen("P-256"));
    Check(key != nullptr);
    const Owned<X509> certificate = SelfSigned(*key);

    std::filesystem::path draft = file;
    draft += ".tmp";
    std::filesystem::remove(draft);
    const int descriptor = open(draft.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    const Owned<std::FILE> stream(descriptor < 0 ? nullptr : fdopen(descriptor, "w"));
    if (!stream || PEM_write_PrivateKey(stream.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr) != 1 ||
        PEM_write_X509(stream.get(), certificate.get()) != 1 || std::fflush(stream.get()) != 0 ||
        fsync(descriptor) != 0) {
        throw IoError("Can't write " + draft.string() + ": " + std::generic_category().message(errno));
    }
    ReplaceFile(draft, file);
}

}  // namespace

Certificate Certificate::OwnIn(const std::filesystem::path& folder) {
    const std::filesystem::path file = folder / "server.pem";
    if (!std::filesystem::exists(file)) {
        Make(file);
    }
    return From(file, file);
}

Certificate Certificate::From(const std::filesystem::path& chain, const std::filesystem::path& key) {
    const Owned<std::FILE> stream(std::fopen(chain.c_str(), "r"));
    const Owned<X509> certificate(stream ? PEM_read_X509(stream.get(), nullptr, nullptr, nullptr) : nullptr);
    if (!certificate) {
        throw IoError("There is no certificate in " + chain.string() + ".");
    }
    return {chain, key, Networking::PublicKeyOf(*certificate)};
}

}  // namespace Ordovan::Server

/*
 * Keeps a certificate and its private key on disk for TLS. An existing pair stays in use if the
 * key file exists and the certificate names the host and hasn't expired. Otherwise a new key signs
 * a new certificate, and both are written by way of draft files.
 */
#include "Certificate.h"

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <memory>
#include <stdexcept>

namespace Server {

namespace {

template<class T, auto Free>
using Holder = std::unique_ptr<T, decltype([](T* object) { Free(object); })>;
using File = Holder<BIO, BIO_free>;
using Certificate = Holder<X509, X509_free>;

constexpr long SecondsPerDay = 86'400, DaysValid = 3650;

bool IsNumericAddress(const std::string& host) {
    in6_addr address{};
    // An in6_addr has 16 bytes, so the 4 bytes of an IPv4 address fit too. Only the success of the
    // parsing counts.
    return inet_pton(AF_INET, host.c_str(), &address) == 1 || inet_pton(AF_INET6, host.c_str(), &address) == 1;
}

bool IsValidFor(const std::filesystem::path& certificateFile, const std::string& host) {
    const File file(BIO_new_file(certificateFile.c_str(), "r"));
    // A missing or unreadable file gives a null certificate, which counts as invalid, so that a
    // new one is made.
    const Certificate certificate(file ? PEM_read_bio_X509(file.get(), nullptr, nullptr, nullptr) : nullptr);
    // The start date doesn't count. If this clock is behind, other machines still trust the certificate.
    if (!certificate || X509_cmp_current_time(X509_get0_notAfter(certificate.get())) <= 0) return false;
    return (IsNumericAddress(host) ? X509_check_ip_asc(certificate.get(), host.c_str(), 0)
                                   : X509_check_host(certificate.get(), host.data(), host.size(), 0, nullptr)) == 1;
}

/// Writes under another name first, so that a game that starts at the same time never reads half a file.
template<class F>
void WritePem(const std::filesystem::path& path, F write) {
    const std::string draft = path.string() + ".new";
    const File file(BIO_new_file(draft.c_str(), "w"));
    // The flush reports late write errors, such as a full disk, and empties the buffer before the
    // rename, which happens while the file is still open.
    if (!file || write(file.get()) != 1 || BIO_flush(file.get()) != 1) throw std::runtime_error("Can't write " + draft);
    std::filesystem::rename(draft, path);
}

}  // namespace

void ProvideCertificate(const std::filesystem::path& certificateFile, const std::filesystem::path& keyFile,
                        const std::string& host) {
    if (exists(keyFile) && IsValidFor(certificateFile, host)) return;

    const std::string hosts = (IsNumericAddress(host) ? "IP:127.0.0.1,IP:" : "IP:127.0.0.1,DNS:") + host;
    const Holder<X509_EXTENSION, X509_EXTENSION_free> names(
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, hosts.c_str()));
    const Holder<EVP_PKEY, EVP_PKEY_free> key(EVP_EC_gen("P-256"));
    const Certificate certificate(X509_new());
    if (!names || !key || !certificate) throw std::runtime_error("Can't make a certificate for " + host);

    X509* const made = certificate.get();
    X509_set_version(made, X509_VERSION_3);
    // The time serves as serial number, so that a later certificate of the same issuer name
    // differs from this one.
    ASN1_INTEGER_set(X509_get_serialNumber(made), std::time(nullptr));
    ASN1_TIME_set(X509_getm_notBefore(made), 0);  // this clock may be ahead, and that of another machine behind
    X509_gmtime_adj(X509_getm_notAfter(made), DaysValid * SecondsPerDay);
    X509_NAME* const subject = X509_get_subject_name(made);
    X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("Town server"), -1, -1, 0);
    X509_set_issuer_name(made, subject);
    X509_set_pubkey(made, key.get());
    X509_add_ext(made, names.get(), -1);
    // The signature covers all the fields set above, so it must come after them.
    if (X509_sign(made, key.get(), EVP_sha256()) == 0) throw std::runtime_error("Can't sign the certificate");

    std::filesystem::remove(certificateFile);  // an old certificate must not outlive its key
    WritePem(keyFile, [&](BIO* file) {
        return PEM_write_bio_PrivateKey(file, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    });
    // The certificate comes last. If the process ends before this, the next start finds none and
    // makes a new pair.
    WritePem(certificateFile, [&](BIO* file) { return PEM_write_bio_X509(file, made); });
}

}  // namespace Server

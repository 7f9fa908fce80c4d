/*
 * Checks a server's certificate chain with OpenSSL. After empty input is turned away, VerifyChain
 * parses the PEM text, loads the trusted authorities and verifies the first certificate for a TLS
 * server and the given host. A chain or trust file that can't be read counts as a rejection.
 */
#include "engine/http/CertificateValidator.h"

#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <memory>

namespace Engine {

namespace {

template<class T>
std::unique_ptr<T, void (*)(T*)> FreedBy(T* object, void (*free)(T*)) {
    return {object, free};
}

// Frees the certificates together with the stack that holds them.
void FreeChain(STACK_OF(X509) * chain) { sk_X509_pop_free(chain, X509_free); }

bool VerifyChain(std::string_view pem, const std::string& host, const std::string& trustFile) {
    const auto text = FreedBy(BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())), BIO_free_all);
    const auto chain = FreedBy(sk_X509_new_null(), FreeChain);
    while (X509* certificate = PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr)) {
        sk_X509_push(chain.get(), certificate);
    }
    if (sk_X509_num(chain.get()) <= 0) return false;

    const auto store = FreedBy(X509_STORE_new(), X509_STORE_free);
    const int loaded = trustFile.empty() ? X509_STORE_set_default_paths(store.get())
                                         : X509_STORE_load_file(store.get(), trustFile.c_str());
    // Declared after the chain and the store, which it refers to, and therefore destroyed before
    // them.
    const auto check = FreedBy(X509_STORE_CTX_new(), X509_STORE_CTX_free);
    // The certificates that the server sent only help to build the path; trust comes from the
    // store.
    if (loaded != 1 || X509_STORE_CTX_init(check.get(), store.get(), sk_X509_value(chain.get(), 0), chain.get()) != 1) {
        return false;
    }
    X509_STORE_CTX_set_purpose(check.get(), X509_PURPOSE_SSL_SERVER);
    X509_VERIFY_PARAM* const wanted = X509_STORE_CTX_get0_param(check.get());
    // Parsing as a numeric address fails for a host name, which then gets the name check instead.
    const bool isNamed = X509_VERIFY_PARAM_set1_ip_asc(wanted, host.c_str()) == 1 ||
                         X509_VERIFY_PARAM_set1_host(wanted, host.data(), host.size()) == 1;
    return isNamed && X509_verify_cert(check.get()) == 1;
}

}  // namespace

bool CertificateValidator::ValidateCertificate(std::string_view certificateData, const std::string& host) const {
    const bool isValid = !certificateData.empty() && !host.empty() && VerifyChain(certificateData, host, trustFile);
    ERR_clear_error();  // errors left in this thread's queue would confuse the next TLS call
    return isValid;
}

}  // namespace Engine

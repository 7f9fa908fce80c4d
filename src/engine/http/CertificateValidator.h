#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// The certificate check of one web request. It runs on the transport's thread.
class CertificateValidator {
public:
    /// Trusts the system's store.
    CertificateValidator() = default;
    /// Trusts only the authorities in a PEM file, such as that of a private server.
    explicit CertificateValidator(std::string pemFile) : trustFile(std::move(pemFile)) {}
    virtual ~CertificateValidator() = default;

    /// Returns whether the chain in `certificateData` (PEM, the server's own certificate first) leads to a trusted
    /// authority, is valid now, and was issued for `host`.
    virtual bool ValidateCertificate(std::string_view certificateData, const std::string& host) const;

    const std::string& TrustFile() const { return trustFile; }

private:
    std::string trustFile;
};

}  // namespace Engine

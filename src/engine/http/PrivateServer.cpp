/*
 * Keeps one address and one certificate file, and turns requests for the alias into requests for
 * that address, checked with that certificate.
 */
#include "engine/http/PrivateServer.h"

#include "engine/files/Files.h"
#include "engine/http/Http.h"

namespace Engine {

namespace {

std::string privateAddress, privateCertificate;

bool IsOnServer(std::string_view url, std::string_view server) {
    // The slash keeps a longer host name that merely begins like the server's from matching.
    return !server.empty() && url.starts_with(server) && (url.size() == server.size() || url[server.size()] == '/');
}

}  // namespace

void PrivateServer::Set(std::string address, std::string certificateFile) {
    if (address.starts_with("http:")) address.insert(4, "s");
    // The rest of a url brings its own slash.
    if (address.ends_with('/')) address.pop_back();
    privateAddress = std::move(address);
    privateCertificate = std::move(certificateFile);
}

bool PrivateServer::IsMissing(std::string_view url) {
    return IsOnServer(url, Alias) && (privateAddress.empty() || !Files::Exists(privateCertificate));
}

void PrivateServer::Route(HttpRequest& request) {
    if (IsOnServer(request.url, Alias)) request.url.replace(0, Alias.size(), privateAddress);
    // This also covers urls that name the real address directly. A validator chosen by the caller
    // stays.
    if (IsOnServer(request.url, privateAddress) && !request.validator) {
        request.validator = std::make_shared<CertificateValidator>(privateCertificate);
    }
}

}  // namespace Engine

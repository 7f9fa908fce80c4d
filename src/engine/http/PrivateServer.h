#pragma once

#include <string>
#include <string_view>

namespace Engine {

struct HttpRequest;

/// A server with a self-signed certificate, such as one on the player's own machine. Settings address it by the name
/// `Alias`, so its real address and its certificate are configured in one place.
class PrivateServer {
public:
    static constexpr std::string_view Alias = "https://private-server";

    /// Sets the real address, such as "https://127.0.0.1:8443", and the PEM file that is trusted for it, until the
    /// engine stops.
    static void Set(std::string address, std::string certificateFile);
    /// Returns whether `url` names the alias while no server is set or its certificate file doesn't exist. Such a
    /// request fails without touching the network.
    static bool IsMissing(std::string_view url);

private:
    friend class Http;

    /// Gives a request for the private server its real address and its certificate. Other requests stay as they are.
    static void Route(HttpRequest& request);
};

}  // namespace Engine

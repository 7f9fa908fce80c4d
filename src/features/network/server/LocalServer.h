#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

namespace Tolvar::SDK::Network {

/// Runs the program `town-server` on a free port of the loopback address, for scripts, tests and benchmarks. The server
/// stops when this object is destroyed or this process ends, but it survives an exec.
class LocalServer {
public:
    /// Returns once the server listens. Throws if it can't start.
    explicit LocalServer(std::string dataFolder, std::vector<std::string> options = {});
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;
    ~LocalServer() { Stop(); }

    static std::string CertificateIn(const std::string& dataFolder) { return dataFolder + "/certificate.pem"; }
    const std::string& Address() const { return address; }
    /// Makes this the server that the game's settings refer to.
    void Use() const;
    void Stop();

private:
    std::string folder, address;
    pid_t process = 0;
};

}  // namespace Tolvar::SDK::Network

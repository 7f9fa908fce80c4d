#include <fmt/format.h>
#include <sys/prctl.h>
#include <sys/stat.h>

#include <csignal>

#include "Certificate.h"
#include "ConnectionLimit.h"
#include "Routes.h"

namespace Server {

namespace {

constexpr const char* Usage =
    "town-server --data FOLDER [--listen HOST] [--port NUMBER] [--collect-logs] [--technical-works]\n"
    "            [--stop-with-parent]\n"
    "Serves cloud saves and friends; tools/server/README.md explains the options.";

Options ReadOptions(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        const auto value = [&] { return ++i < count ? words[i] : throw std::runtime_error(Usage); };
        if (word == "--data") {
            options.dataFolder = value();
        } else if (word == "--listen") {
            options.host = value();
        } else if (word == "--port") {
            options.port = std::stoi(value());
        } else if (word == "--collect-logs") {
            options.collectsLogs = true;
        } else if (word == "--technical-works") {
            options.hasTechnicalWorks = true;
        } else if (word == "--stop-with-parent") {
            options.stopsWithParent = true;
        } else {
            throw std::runtime_error(Usage);
        }
    }
    if (options.dataFolder.empty()) throw std::runtime_error(Usage);
    return options;
}

/// Returns `share/town`, which lies beside the program in a build folder and beside `bin` in an installation.
std::filesystem::path FindShareFolder() {
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    return (is_directory(folder / "share/town") ? folder : folder.parent_path()) / "share/town";
}

// There is no orderly shutdown: every acknowledged change is already on disk, so any signal may end the process.
void Serve(const Options& options) {
    if (options.stopsWithParent) prctl(PR_SET_PDEATHSIG, SIGTERM);
    std::signal(SIGPIPE, SIG_IGN);
    create_directories(options.dataFolder);
    umask(S_IRWXG | S_IRWXO);  // only this user may read the private key and the accounts

    const Settings settings = Settings::Read(FindShareFolder());
    const std::filesystem::path certificate = options.dataFolder / "certificate.pem",
                                key = options.dataFolder / "key.pem";
    ProvideCertificate(certificate, key, options.host);
    httplib::SSLServer server(certificate.c_str(), key.c_str());
    if (!server.is_valid()) throw std::runtime_error("Can't use " + certificate.string());
    const Routes routes(server, options, settings);

    // A slow client occupies a worker until its connection ends, so there are many, and each connection is short.
    constexpr size_t Workers = 200;
    constexpr std::chrono::seconds LongestPause(5), LongestConnection(20);
    const ConnectionLimit connectionLimit(LongestConnection);
    server.new_task_queue = [] { return new httplib::ThreadPool(Workers); };
    server.set_read_timeout(LongestPause);
    server.set_write_timeout(LongestPause);
    server.set_keep_alive_max_count(1);

    server.set_tcp_nodelay(true);
    // The library's default would let a second server share the port.
    server.set_socket_options([](socket_t socket) {
        const int on = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
    });
    int port = options.port >= 0 ? options.port : settings.port;
    const bool isBound =
        port == 0 ? (port = server.bind_to_any_port(options.host)) > 0 : server.bind_to_port(options.host, port);
    if (!isBound) throw std::runtime_error(fmt::format("Can't listen on port {} of {}", port, options.host));

    fmt::print("https://{}:{}\n", options.host, port);
    std::fflush(stdout);
    server.listen_after_bind();
}

}  // namespace

}  // namespace Server

int main(int count, char** words) {
    try {
        Server::Serve(Server::ReadOptions(count, words));
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "town-server: {}\n", error.what());
        return 1;
    }
}

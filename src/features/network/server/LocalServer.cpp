/*
 * Starts the server as a child process, learns its address through a pipe and kills it when it is
 * no longer needed. The constructor waits for the first line of output, and `process` is 0
 * whenever there is no child to stop.
 */
#include "network/server/LocalServer.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <stdexcept>
#include <utility>

#include "engine/http/PrivateServer.h"

namespace Tolvar::SDK::Network {

LocalServer::LocalServer(std::string dataFolder, std::vector<std::string> options) : folder(std::move(dataFolder)) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("town-server");
    options.insert(options.begin(), {program, "--data", folder, "--port", "0", "--stop-with-parent"});
    std::vector<char*> arguments;
    // These pointers lead into `options`, which must not change until the process has been
    // started.
    for (std::string& option : options) arguments.push_back(option.data());
    arguments.push_back(nullptr);

    int output[2];
    // The child doesn't inherit the pipe's own descriptors, only the copy that becomes its
    // standard output.
    if (pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("Can't start " + program);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, output[1], STDOUT_FILENO);
    if (posix_spawn(&process, program.c_str(), &actions, nullptr, arguments.data(), environ) != 0) process = 0;
    posix_spawn_file_actions_destroy(&actions);
    // If this end stayed open, the read below would wait forever when the child ends without
    // printing a line.
    close(output[1]);

    // The server prints its address once it listens.
    for (char letter = 0; read(output[0], &letter, 1) == 1 && letter != '\n';) address += letter;
    close(output[0]);
    if (!address.empty()) return;
    // The destructor doesn't run when the constructor throws, so the child is stopped here.
    Stop();
    throw std::runtime_error("Can't start " + program);
}

void LocalServer::Use() const { Engine::PrivateServer::Set(address, CertificateIn(folder)); }

void LocalServer::Stop() {
    if (process == 0) return;
    kill(process, SIGKILL);
    // Collects the ended child and sets `process` to 0, so that a second call does nothing.
    waitpid(std::exchange(process, 0), nullptr, 0);
}

}  // namespace Tolvar::SDK::Network

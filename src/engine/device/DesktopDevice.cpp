/*
 * Reads facts about a Linux desktop from system files, environment variables and the socket API,
 * and hands window, clipboard and link operations to SDL. Nothing is cached here, so each query
 * goes back to its source. Window operations ask OpenWindow for the handle first and check it for
 * null. Quit only queues an event, so its caller keeps running until the event loop gets to it.
 */
#include "engine/device/DesktopDevice.h"

#include <netinet/in.h>
#include <SDL.h>
#include <sys/socket.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>

#include "engine/gpu/Window.h"
#include "engine/text/Digest.h"

namespace Engine {

namespace {

SDL_Window* OpenWindow() {
    const Gpu::Window* window = Gpu::Window::Current();
    return window ? window->Platform() : nullptr;
}

std::string FirstLine(const char* path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    return line;
}

// Reads a value from a system file with lines of the form `NAME="value"` or `name : value`.
std::string Value(const char* path, std::string_view name) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        // The first line with this prefix wins, so a name must not also begin an earlier, longer
        // key. In /proc/cpuinfo the first match belongs to the first processor.
        if (!line.starts_with(name)) continue;
        // Skips the separators of both forms: after `PRETTY_NAME` that is `="`, after `model name`
        // a tab, a colon and a space.
        const auto first = line.find_first_not_of("\t :=\"", name.size());
        if (first == std::string::npos) return "";
        return line.substr(first, line.find_last_not_of("\" ") + 1 - first);
    }
    return "";
}

// Asks the routing table only: nothing is sent.
bool HasRoute(const sockaddr* address, socklen_t size) {
    const int probe = socket(address->sa_family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    // Connecting a datagram socket only stores the peer and looks up a route, so it fails at once
    // if there is none. If socket() failed, probe is -1 and connect fails too.
    const bool found = connect(probe, address, size) == 0;
    if (probe >= 0) close(probe);
    return found;
}

}  // namespace

DeviceFacts DesktopDevice::Facts() const {
    utsname system = {};
    uname(&system);
    DeviceFacts facts;
    // The raw machine id is confidential and must not be exposed.
    const std::string machine = FirstLine("/etc/machine-id");
    // Without a machine id the id stays empty, because a hash of the package id alone would be the
    // same on every machine.
    if (!machine.empty()) facts.id = Sha256(application.packageId + machine).substr(0, 32);
    facts.model = FirstLine("/sys/class/dmi/id/product_name");
    facts.name = system.nodename;
    facts.type = "Desktop";
    facts.processor = Value("/proc/cpuinfo", "model name");
    facts.system = Value("/etc/os-release", "PRETTY_NAME") + ", " + system.sysname + ' ' + system.release;
    facts.memoryMegabytes = SDL_GetSystemRAM();
    // Only some drivers report it; otherwise it stays 0.
    const std::string videoBytes = FirstLine("/sys/class/drm/card0/device/mem_info_vram_total");
    // Bytes to mebibytes: 8589934592 >> 20 is 8192. An empty string parses as 0.
    facts.videoMegabytes = static_cast<int>(std::atoll(videoBytes.c_str()) >> 20);
    // Parsing stops at the decimal point, so "2400.000" gives 2400.
    facts.processorMegahertz = std::atoi(Value("/proc/cpuinfo", "cpu MHz").c_str());
    return facts;
}

std::string DesktopDevice::Language() const {
    for (const char* variable : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(variable);
        // A variable that is set but empty counts as unset. The first one with content decides,
        // even if it yields no language.
        if (!value || !*value) continue;
        const std::string locale = value;  // "ru_RU.UTF-8", "ru:en", "C"
        // Stops at the first character that isn't a lower-case letter: "ru_RU.UTF-8" and "ru:en"
        // both give "ru", and "C" gives an empty string.
        const auto end = std::ranges::find_if(locale, [](char c) { return c < 'a' || c > 'z'; });
        return {locale.begin(), end};
    }
    return "";
}

bool DesktopDevice::NetworkReachable() const {
    sockaddr_in old = {};
    old.sin_family = AF_INET;
    old.sin_port = htons(443);
    old.sin_addr.s_addr = htonl(0xC0000201);  // 192.0.2.1, reserved for documentation
    sockaddr_in6 current = {};
    current.sin6_family = AF_INET6;
    current.sin6_port = htons(443);
    current.sin6_addr = {{{0x20, 0x01, 0x0d, 0xb8}}};  // 2001:db8::, the same
    // IPv6 is tried only when IPv4 has no route. A route doesn't prove that a server would answer.
    return HasRoute(reinterpret_cast<sockaddr*>(&old), sizeof old) ||
           HasRoute(reinterpret_cast<sockaddr*>(&current), sizeof current);
}

std::string DesktopDevice::Clipboard() const {
    char* held = SDL_GetClipboardText();
    // SDL allocates the text and leaves it to the caller, so it is copied before it is freed.
    std::string text = held;
    SDL_free(held);
    return text;
}

void DesktopDevice::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

bool DesktopDevice::FullScreen() const {
    SDL_Window* window = OpenWindow();
    // SDL's desktop full-screen flag contains this bit, so both kinds of full screen count.
    return window && SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
}

void DesktopDevice::SetFullScreen(bool full) {
    if (SDL_Window* window = OpenWindow()) SDL_SetWindowFullscreen(window, full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void DesktopDevice::KeepAwake(bool awake) { awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

void DesktopDevice::GoToBackground() {
    if (SDL_Window* window = OpenWindow()) SDL_MinimizeWindow(window);
}

void DesktopDevice::Quit() {
    SDL_Event quit = {};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
}

// One argument to the desktop's own opener, and no shell.
bool DesktopDevice::Launch(const std::string& link) { return SDL_OpenURL(link.c_str()) == 0; }

}  // namespace Engine

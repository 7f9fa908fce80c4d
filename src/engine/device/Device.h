#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

inline constexpr std::string_view EngineVersion = "1.0";

enum class Platform { Linux, Windows, Mac, Ios, Android, Web };
enum class Permission { ReadStorage, WriteStorage };

/// The identity and folders of the running application.
struct ApplicationInfo {
    std::string packageId{}, name{}, version{};
    std::string installer{};  // the store that installed it, if any
    std::string dataFolder{}, cacheFolder{};
    Platform platform = Platform::Linux;

    std::string_view InstallMode() const { return installer.empty() ? "Unknown" : "Store"; }
};

/// The machine, for reports and support mail.
struct DeviceFacts {
    std::string id;  // stable across runs, but different for each application
    std::string model, name, type, processor, system;
    int memoryMegabytes = 0, videoMegabytes = 0, processorMegahertz = 0;
};

/// The interface to the machine and its operating system.
class Device {
public:
    /// Returns the most recently created device. The program creates one at start-up; a test can override it
    /// temporarily.
    static Device& Current() { return *current; }

    virtual ~Device() { current = covered; }
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    const ApplicationInfo application;

    virtual DeviceFacts Facts() const = 0;
    /// Returns the user's language as a lower-case code ("ru"), or an empty string if unknown.
    virtual std::string Language() const = 0;
    virtual bool NetworkReachable() const = 0;

    virtual std::string Clipboard() const = 0;
    virtual void SetClipboard(const std::string& text) = 0;
    virtual void Vibrate() = 0;

    virtual bool Has(Permission permission) const = 0;
    virtual void Request(Permission permission) = 0;

    /// Returns the package ids of the installed applications. Desktops have no such list.
    virtual std::vector<std::string> InstalledPackages() const { return {}; }
    /// Starts an installed application. Returns false if it can't be started.
    virtual bool LaunchPackage(const std::string& /*packageId*/) { return false; }

    virtual bool FullScreen() const = 0;
    virtual void SetFullScreen(bool full) = 0;
    virtual void KeepAwake(bool awake) = 0;
    virtual void GoToBackground() = 0;
    /// Asks the main loop to end. Listeners are notified before anything is shut down.
    virtual void Quit() = 0;

    /// Opens a web, mail, store or social link. Other schemes are refused, because links can come from servers.
    bool OpenLink(const std::string& link);

protected:
    explicit Device(ApplicationInfo info);

private:
    virtual bool Launch(const std::string& link) = 0;

    static inline Device* current = nullptr;
    Device* covered;
};

}  // namespace Engine

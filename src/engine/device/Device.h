#pragma once

#include <string>

namespace Engine {

enum class Platform { Linux, Windows, Mac, Ios, Android, Web };
enum class Permission { ReadStorage, WriteStorage };

/// What the running program is, told by the program itself.
struct ApplicationInfo {
    std::string packageId{}, name{}, version{};
    std::string installer{};  // the store that brought it, if one did
    std::string dataFolder{}, cacheFolder{};
    Platform platform = Platform::Linux;
};

/// The machine, for reports and support mail.
struct DeviceFacts {
    std::string id;  // the same at every start of this application, another one for other applications
    std::string model, name, type, processor, system;
    int memoryMegabytes = 0, processorMegahertz = 0;
};

/// What the program asks of the machine it runs on.
class Device {
public:
    /// The one made last: the program makes its device before anything else, a test covers it with its own for a while.
    static Device& Current() { return *current; }

    virtual ~Device() { current = covered; }
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    const ApplicationInfo application;

    virtual DeviceFacts Facts() const = 0;
    /// The user's language as two or three small letters ("ru"); empty when the system names none.
    virtual std::string Language() const = 0;
    virtual bool NetworkReachable() const = 0;

    virtual std::string Clipboard() const = 0;
    virtual void SetClipboard(const std::string& text) = 0;
    virtual void Vibrate() = 0;

    virtual bool Has(Permission permission) const = 0;
    virtual void Request(Permission permission) = 0;

    virtual bool FullScreen() const = 0;
    virtual void SetFullScreen(bool full) = 0;
    virtual void KeepAwake(bool awake) = 0;
    virtual void GoToBackground() = 0;
    /// Asks the main loop to end; it tells everybody before it takes anything down.
    virtual void Quit() = 0;

    /// Hands a web, mail or store link to the system. Links come from servers too: any other kind is refused.
    bool OpenLink(const std::string& link);

protected:
    explicit Device(ApplicationInfo info);

private:
    virtual bool Launch(const std::string& link) = 0;

    static inline Device* current = nullptr;
    Device* covered;
};

}  // namespace Engine

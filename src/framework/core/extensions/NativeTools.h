#pragma once

#include <string>

#include "core/Core.h"
#include "engine/device/Device.h"

namespace Tolvar::SDK {

/// The device's identity, links, shared storage and permissions.
class NativeTools {
public:
    static std::string DeviceModel() { return Device::Current().Facts().model; }
    static std::string DeviceId() { return Device::Current().Facts().id; }
    /// Returns the system's secure id. Desktops have only one id, so it equals DeviceId there.
    static std::string IMEI() { return DeviceId(); }

    /// Opens a web, mail, store or social link. Returns false if it is refused.
    static bool OpenURL(const std::string& url) { return Device::Current().OpenLink(url); }
    /// Sends the game to the background, where it keeps running.
    static void QuitApplication() { Device::Current().GoToBackground(); }

    /// Returns the path of a file on the external storage, or just `filename` if the device has none.
    static std::string GetExternalSavePath(const std::string& filename);
    static bool HaveFile(const std::string& path);

    static bool HaveReadPermission() { return Device::Current().Has(Permission::ReadStorage); }
    static bool HaveWritePermission() { return Device::Current().Has(Permission::WriteStorage); }
    /// These ask the user only if the permission isn't granted yet.
    static void RequestReadPermissions();
    static void RequestWritePermissions();
};

}  // namespace Tolvar::SDK

/*
 * Finds paths on shared storage and asks the current device for storage permissions that it
 * doesn't have yet.
 */
#include "core/extensions/NativeTools.h"

#include "engine/files/Files.h"

namespace Tolvar::SDK {

std::string NativeTools::GetExternalSavePath(const std::string& filename) {
    if (Device::Current().application.platform != Platform::Android) return filename;
    // The first folder that exists wins. Each ends in a slash because the name is appended as it
    // is.
    for (const char* folder : {"/mnt/sdcard/", "/sdcard/", "/storage/sdcard0/", "/storage/sdcard1/"}) {
        if (Files::FolderExists(folder)) return folder + filename;
    }
    return filename;
}

bool NativeTools::HaveFile(const std::string& path) { return Files::Exists(path); }

void NativeTools::RequestReadPermissions() {
    if (!HaveReadPermission()) Device::Current().Request(Permission::ReadStorage);
}

void NativeTools::RequestWritePermissions() {
    if (!HaveWritePermission()) Device::Current().Request(Permission::WriteStorage);
}

}  // namespace Tolvar::SDK

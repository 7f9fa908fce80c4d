#pragma once

#include "engine/device/Device.h"

namespace Engine {

/// The Device for desktop computers. Operations that need a window do nothing while none is open.
class DesktopDevice final : public Device {
public:
    explicit DesktopDevice(ApplicationInfo info) : Device(std::move(info)) {}

    DeviceFacts Facts() const override;
    std::string Language() const override;
    bool NetworkReachable() const override;

    std::string Clipboard() const override;
    void SetClipboard(const std::string& text) override;
    void Vibrate() override {}

    bool Has(Permission) const override { return true; }
    void Request(Permission) override {}

    bool FullScreen() const override;
    void SetFullScreen(bool full) override;
    void KeepAwake(bool awake) override;
    void GoToBackground() override;
    void Quit() override;

private:
    bool Launch(const std::string& link) override;
};

}  // namespace Engine

#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/device/Device.h"

namespace Engine {

/// A device in memory, for tests and runs without a screen: it answers what it is told to and writes down what it is
/// asked for.
class DeviceStandIn final : public Device {
public:
    explicit DeviceStandIn(ApplicationInfo info = {}) : Device(std::move(info)) {}

    DeviceFacts facts;
    std::string language = "en";
    bool networkReachable = true;
    std::string clipboard;
    std::set<Permission> permissions;  // granted ones
    bool fullScreen = false;
    bool awake = false;

    /// What went to the outside, in order: "Vibrate", "Open https://example.org", "Quit" ...
    std::vector<std::string> calls;

    DeviceFacts Facts() const override { return facts; }
    std::string Language() const override { return language; }
    bool NetworkReachable() const override { return networkReachable; }

    std::string Clipboard() const override { return clipboard; }
    void SetClipboard(const std::string& text) override { clipboard = text; }
    void Vibrate() override { calls.push_back("Vibrate"); }

    bool Has(Permission permission) const override { return permissions.contains(permission); }
    void Request(Permission permission) override {
        calls.push_back(permission == Permission::ReadStorage ? "Request ReadStorage" : "Request WriteStorage");
    }

    bool FullScreen() const override { return fullScreen; }
    void SetFullScreen(bool full) override { fullScreen = full; }
    void KeepAwake(bool keep) override { awake = keep; }
    void GoToBackground() override { calls.push_back("GoToBackground"); }
    void Quit() override { calls.push_back("Quit"); }

private:
    bool Launch(const std::string& link) override {
        calls.push_back("Open " + link);
        return true;
    }
};

}  // namespace Engine

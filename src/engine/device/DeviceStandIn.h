#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/device/Device.h"

namespace Engine {

/// A fake Device for tests and headless runs. It returns configured values and records the calls made to it.
class DeviceStandIn final : public Device {
public:
    explicit DeviceStandIn(ApplicationInfo info = {}) : Device(std::move(info)) {}

    DeviceFacts facts;
    std::string language = "en";
    bool networkReachable = true;
    std::string clipboard;
    std::set<Permission> permissions;   // granted ones
    std::vector<std::string> packages;  // installed ones
    bool fullScreen = false;
    bool awake = false;

    /// The recorded calls in order, such as "Vibrate", "Open https://example.org" and "Quit".
    std::vector<std::string> calls;

    DeviceFacts Facts() const override { return facts; }
    std::string Language() const override { return language; }
    bool NetworkReachable() const override { return networkReachable; }

    std::string Clipboard() const override { return clipboard; }
    void SetClipboard(const std::string& text) override { clipboard = text; }
    void Vibrate() override { calls.push_back("Vibrate"); }

    bool Has(Permission permission) const override { return permissions.contains(permission); }
    // Asking grants nothing: Has keeps answering from the permissions set until the test changes
    // it.
    void Request(Permission permission) override {
        calls.push_back(permission == Permission::ReadStorage ? "Request ReadStorage" : "Request WriteStorage");
    }

    std::vector<std::string> InstalledPackages() const override { return packages; }
    // Succeeds for every id, whether or not it is among the packages.
    bool LaunchPackage(const std::string& packageId) override {
        calls.push_back("Launch " + packageId);
        return true;
    }
    bool FullScreen() const override { return fullScreen; }
    void SetFullScreen(bool full) override { fullScreen = full; }
    void KeepAwake(bool keep) override { awake = keep; }
    void GoToBackground() override { calls.push_back("GoToBackground"); }
    void Quit() override { calls.push_back("Quit"); }

private:
    // OpenLink calls this only after its length and scheme checks, so a refused link leaves no
    // entry.
    bool Launch(const std::string& link) override {
        calls.push_back("Open " + link);
        return true;
    }
};

}  // namespace Engine

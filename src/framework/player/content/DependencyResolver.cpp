/*
 * Brings the loaded content in line with what the providers ask for. Each validation waits for the
 * one before it, collects the keys, drops the loads that are no longer named and then loads the
 * missing ones one by one. Assets that implement IRegistrable are registered after their load and
 * unregistered when their key is dropped. The table of loads and the last validation are static,
 * so every caller shares them.
 */
#include "player/content/DependencyResolver.h"

#include <algorithm>

#include "core/Interfaces.h"
#include "core/runtime/SmartCoroutine.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

namespace {

void CallRegistrables(const Delivery& load, void (IRegistrable::*call)()) {
    for (const Ref<Asset>& asset : load.Loaded()) {
        if (auto* const registrable = dynamic_cast<IRegistrable*>(asset.Get())) (registrable->*call)();
    }
}

}  // namespace

void DependencyResolver::Describe(TypeBuilder<DependencyResolver>& type) {
    type.Name("Tolvar.SDK.DataManagement.DependencyResolver")
        .Base<Asset>()
        .Field("providers", &DependencyResolver::providers);
}

void DependencyResolver::DependenciesProvider::Describe(TypeBuilder<DependenciesProvider>& type) {
    type.Name("Tolvar.SDK.DataManagement.DependencyResolver.DependenciesProvider");
}

void DependencyResolver::Reset() {
    // Only the records are dropped here. Neither Release nor Unregister is called.
    currentlyLoaded.clear();
    lastValidation = {};
}

void DependencyResolver::OnLoaded() {
    for (const Shared<DependenciesProvider>& provider : providers) {
        if (provider) provider->Init();
    }
}

void DependencyResolver::OnUnloaded() {
    DeInitialize();
    for (const Shared<DependenciesProvider>& provider : providers) {
        if (provider) provider->DeInit();
    }
}

RoutineRef<> DependencyResolver::ValidateLoadedDependencies() {
    // The routine receives the old value of lastValidation and then takes its place, which forms a
    // chain. If A is running, B waits for A, and C, started after B, waits for B.
    return lastValidation = SmartCoroutine::Start(Validate(lastValidation));
}

Routine<> DependencyResolver::Validate(RoutineRef<> previous) {
    while (previous.IsRunning()) co_await Frame();
    Delivery::Keys needed;
    // The providers are asked after the wait, so the keys are up to date. If one of them throws,
    // nothing has been released yet.
    for (const Shared<DependenciesProvider>& provider : Instance().providers) {
        if (provider) std::ranges::move(provider->CollectKeys(), std::back_inserter(needed));
    }
    ReleaseUnused(needed);
    co_await LoadLabels(std::move(needed));
}

void DependencyResolver::ReleaseUnused(const Delivery::Keys& used) {
    // The loop runs over a copy, because erasing from the map would invalidate its iterator. The
    // copy also keeps `load` alive once its entry is gone.
    for (const auto& [key, load] : std::map(currentlyLoaded)) {
        if (std::ranges::find(used, key) != used.end()) continue;
        load->Release();
        currentlyLoaded.erase(key);
        CallRegistrables(*load, &IRegistrable::Unregister);
    }
}

Routine<> DependencyResolver::LoadLabels(Delivery::Keys labels) {
    for (const std::string& key : labels) {
        // This also handles duplicates. With the keys a, b, a, the first a is finished and
        // recorded before the second is reached, which is then skipped.
        if (currentlyLoaded.contains(key)) continue;
        const Shared<Delivery> load = Delivery::Load({key});
        co_await load;
        if (!load->Error().empty()) Log::Error("The content {} can't be loaded: {}", key, load->Error());
        // A failed load is recorded too, so it isn't tried again until a validation has dropped
        // its key.
        currentlyLoaded.emplace(key, load);
        CallRegistrables(*load, &IRegistrable::Register);
    }
}

void DefaultDependenciesProvider::Describe(TypeBuilder<DefaultDependenciesProvider>& type) {
    type.Name("Tolvar.SDK.DataManagement.DefaultDependenciesProvider")
        .Base<DependencyResolver::DependenciesProvider>()
        .Field("defaultLabels", &DefaultDependenciesProvider::defaultLabels)
        .Field("defaultAssets", &DefaultDependenciesProvider::defaultAssets);
}

Delivery::Keys DefaultDependenciesProvider::CollectKeys() const {
    Delivery::Keys keys = defaultLabels;
    keys.insert(keys.end(), defaultAssets.begin(), defaultAssets.end());
    return keys;
}

}  // namespace Tolvar::SDK

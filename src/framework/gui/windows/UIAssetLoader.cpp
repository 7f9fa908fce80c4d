/*
 * Runs loads in the window and turns their state into bound values. Each variant of Open that
 * takes loads ends in a list of factories, which Init hands to a routine after resetting the
 * values and the quick-load estimate. The routine polls the loads frame by frame, together or one
 * after another, then marks the window as done, closes it and calls back.
 */
#include "gui/windows/UIAssetLoader.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

namespace {

/// Returns none, which counts as a finished load, if the factory throws.
Shared<LoadOperation> StartLoad(const UIAssetLoader::Factory& factory) {
    Shared<LoadOperation> load;
    Guard(nullptr, [&] { load = factory(); });
    return load;
}

bool IsLoadOver(const Shared<LoadOperation>& load) { return !load || load->IsOver(); }

double ProgressOfLoad(const Shared<LoadOperation>& load) { return IsLoadOver(load) ? 1 : load->Progress(); }

void LogFailedLoad(const Shared<LoadOperation>& load) {
    // The cast gives null for a missing load and for other kinds of operation, which are passed
    // over.
    const auto* const delivery = dynamic_cast<const Delivery*>(load.Get());
    if (delivery != nullptr && !delivery->Error().empty()) Log::Error("A load failed: {}", delivery->Error());
}

}  // namespace

void UIAssetLoader::Describe(TypeBuilder<UIAssetLoader>& type) {
    type.Name("Tolvar.SDK.GUI.UIAssetLoader")
        .Base<WindowBase>()
        .Field("quickLoadDuration", &UIAssetLoader::quickLoadDuration)
        .Field("quickLoadApproximationTime", &UIAssetLoader::quickLoadApproximationTime)
        .Property("Progress", &UIAssetLoader::Progress)
        .Property("IsDone", &UIAssetLoader::IsDone)
        .Property("IsQuickLoad", &UIAssetLoader::IsQuickLoad);
}

bool UIAssetLoader::Open(Action<> onComplete, Order order, const std::vector<Shared<LoadOperation>>& handles) {
    std::vector<Factory> factories;
    // Each factory returns the existing handle, so Order::Sequence only waits for them in turn and
    // doesn't delay their start.
    for (const Shared<LoadOperation>& handle : handles) factories.emplace_back([handle] { return handle; });
    return Open(std::move(onComplete), order, std::move(factories));
}

bool UIAssetLoader::Open(Action<> onComplete, Order order, std::vector<Factory> factories) {
    if (factories.empty() || !Open()) return false;
    Init(std::move(onComplete), order, std::move(factories));
    return true;
}

void UIAssetLoader::Init(Action<> onComplete, Order order, std::vector<Factory> factories) {
    IsDone.SetValue(false);
    Progress.SetValue(0);
    BeginQuickLoad();
    // Ends an earlier Load before it reaches its callback. After Start, this would stop the new
    // one as well.
    StopAll();
    Start(Load(std::move(onComplete), order, std::move(factories)));
}

Routine<> UIAssetLoader::Load(Action<> onComplete, Order order, std::vector<Factory> factories) {
    co_await (order == Order::Parallel ? LoadInParallel(std::move(factories)) : LoadInSequence(std::move(factories)));
    Progress.SetValue(1);
    // TryClose returns this value, so it must be true before Close is called.
    IsDone.SetValue(true);
    Close();
    if (onComplete.IsLiving()) onComplete();
}

Routine<> UIAssetLoader::LoadInParallel(std::vector<Factory> factories) {
    std::vector<Shared<LoadOperation>> loads;
    std::ranges::transform(factories, std::back_inserter(loads), StartLoad);
    co_await Frame();
    while (!std::ranges::all_of(loads, IsLoadOver)) {
        double sum = 0;
        for (const Shared<LoadOperation>& load : loads) sum += ProgressOfLoad(load);
        // The mean of all loads: one finished and one half done give (1 + 0.5) / 2 = 0.75. The
        // list can't be empty here, as all_of is true for an empty one.
        Progress.SetValue(sum / static_cast<double>(loads.size()));
        UpdateQuickLoad(Progress.Value());
        co_await Frame();
    }
    std::ranges::for_each(loads, LogFailedLoad);
}

Routine<> UIAssetLoader::LoadInSequence(std::vector<Factory> factories) {
    for (size_t i = 0; i < factories.size(); ++i) {
        const Shared<LoadOperation> load = StartLoad(factories[i]);
        while (!IsLoadOver(load)) {
            co_await Frame();
            // With the third of four loads half done, this is (0.5 + 2) / 4 = 0.625.
            Progress.SetValue((ProgressOfLoad(load) + static_cast<double>(i)) / static_cast<double>(factories.size()));
            UpdateQuickLoad(Progress.Value());
        }
        LogFailedLoad(load);
    }
}

void UIAssetLoader::BeginQuickLoad() {
    IsQuickLoad.SetValue(true);
    quickLoadData = {.startTime = Time::Now()};
}

void UIAssetLoader::UpdateQuickLoad(double progress) {
    const double elapsed = Time::Now() - quickLoadData.startTime;
    // With the default durations, progress 0.2 after 0.12 s means 0.6 s in total, which is too
    // slow, while progress 0.3 means 0.4 s and stays quick. Progress 0 counts as slow, without a
    // division by zero.
    if (quickLoadData.isEstimating && elapsed > quickLoadApproximationTime) {
        quickLoadData.isEstimating = false;
        // The estimated total time is elapsed / progress.
        if (elapsed > quickLoadDuration * progress) IsQuickLoad.SetValue(false);
    }
    // Applies even if the estimate was favourable, since a load may slow down later.
    if (elapsed >= quickLoadDuration) IsQuickLoad.SetValue(false);
}

}  // namespace Tolvar::SDK

#pragma once

#include "engine/assets/AssetReference.h"
#include "gui/binding/BDValues.h"
#include "gui/windows/WindowBase.h"

namespace Tolvar::SDK {

/// Covers a wait for content and publishes its progress. The player can't close it; it closes when all loads are over.
/// A load that fails is logged and counts as over.
class UIAssetLoader final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIAssetLoader>& type);

    enum class Order { Parallel, Sequence };
    /// Starts a load, or hands over a running one.
    using Factory = std::function<Shared<LoadOperation>()>;

    BDNumber Progress{0.5};
    BDBool IsDone{false};
    /// True while the load promises to end so soon that a progress bar would only flicker.
    BDBool IsQuickLoad{true};

    using WindowBase::Open;
    // These return false and start nothing if the list is empty or the window doesn't open.

    /// The references must outlive the load.
    template<class T>
    bool Open(Action<> onComplete, Order order, std::vector<AssetReference<T>>& assets) {
        std::vector<Factory> factories;
        for (AssetReference<T>& asset : assets) factories.emplace_back([&asset] { return asset.Load(); });
        return Open(std::move(onComplete), order, std::move(factories));
    }
    bool Open(Action<> onComplete, Order order, const std::vector<Shared<LoadOperation>>& handles);
    bool Open(Action<> onComplete, Order order, std::vector<Factory> factories);
    /// Starts the loads in the open window. The `onComplete` of an earlier, unfinished call is never called.
    void Init(Action<> onComplete, Order order, std::vector<Factory> factories);

private:
    /// The state of the estimate of whether the load is quick.
    struct QuickLoadData {
        double startTime = 0;
        bool isEstimating = true;
    };

    bool TryClose() override { return IsDone.Value(); }

    Routine<> Load(Action<> onComplete, Order order, std::vector<Factory> factories);
    Routine<> LoadInParallel(std::vector<Factory> factories);
    Routine<> LoadInSequence(std::vector<Factory> factories);
    void BeginQuickLoad();
    void UpdateQuickLoad(double progress);

    float quickLoadDuration = 0.5f;
    float quickLoadApproximationTime = 0.1f;  // the total time is estimated once, after this many seconds
    QuickLoadData quickLoadData;
};

}  // namespace Tolvar::SDK

#pragma once

#include <algorithm>
#include <vector>

#include "core/config/BundleManager.h"
#include "core/runtime/Delay.h"
#include "engine/scene/SceneObject.h"
#include "services/ads/AdBase.h"
#include "services/ads/AdNetwork.h"

namespace Tolvar::SDK {

/// The wrappers of one ad manager, in the order of their placements.
template<class Wrapper>
class AdSources {
public:
    using Placements = std::vector<AdPlacementData> BundleDataAds::*;
    using WrapperType = const Type& (AdNetwork::*)() const;

    /// Adds a wrapper to the manager's object for each of the build's `placements`, calls `connect` with it and
    /// initialises it. A placement without a usable network is skipped.
    template<class F>
    void Build(Component& manager, Placements placements, WrapperType wrapperType, F&& connect) {
        const Ref<BundleDataAds> ads = BundleManager::GetData<BundleDataAds>();
        if (!ads) return;
        for (const AdPlacementData& placement : ads.Get()->*placements) {
            const Ref<AdNetwork> network = AdNetworkManager::InitNetwork(placement.wrapperType, placement.companyID);
            if (!network) continue;
            const Type& type = (network.Get()->*wrapperType)();
            if (!type.Is(Type::Of<Wrapper>())) continue;
            auto& wrapper = static_cast<Wrapper&>(manager.GetObject().Add(type));
            wrappers.emplace_back(&wrapper);
            connect(wrapper);
            wrapper.Init(placement);
        }
    }

    const std::vector<Ref<Wrapper>>& All() const { return wrappers; }
    bool IsEmpty() const { return wrappers.empty(); }
    bool AreAllReady() const { return std::ranges::all_of(wrappers, IsReady); }
    Ref<Wrapper> FirstReady() const {
        const auto found = std::ranges::find_if(wrappers, IsReady);
        return found != wrappers.end() ? *found : nullptr;
    }
    /// Returns the ready wrapper with the highest price, or none.
    Ref<Wrapper> Best() const {
        Ref<Wrapper> best;
        for (const Ref<Wrapper>& wrapper : wrappers) {
            if (IsReady(wrapper) && (!best || wrapper->AdPrice() > best->AdPrice())) best = wrapper;
        }
        return best;
    }
    double MaxPrice() const {
        const Ref<Wrapper> best = Best();
        return best ? best->AdPrice() : AdBase::NoPrice;
    }

    /// Queues a load for each wrapper that is neither ready nor loading. If all that aren't ready are loading, `retry`
    /// runs 45 seconds later, unless a retry of this manager is already pending.
    void LoadMissing(const Component& manager, const Action<>& retry) const {
        constexpr double RetrySeconds = 45;
        bool isQueued = false;
        for (const Ref<Wrapper>& wrapper : wrappers) {
            if (!wrapper || wrapper->IsReady() || wrapper->IsLoading()) continue;
            wrapper->EnqueueLoad();
            isQueued = true;
        }
        if (!isQueued && !AreAllReady() && !Delay::GotCallIn(&manager)) Delay::CallIn(retry, RetrySeconds, &manager);
    }

private:
    static bool IsReady(const Ref<Wrapper>& wrapper) { return wrapper && wrapper->IsReady(); }

    std::vector<Ref<Wrapper>> wrappers;
};

}  // namespace Tolvar::SDK

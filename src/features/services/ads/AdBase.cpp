/*
 * Connects an ad placement to its network and spaces out the loading of ads. Init() stores the
 * placement and goes on at once or when the network reports that it's ready. EnqueueLoad() adds
 * the ad to a shared queue, which one routine empties with 1.5 seconds between loads.
 */
#include "services/ads/AdBase.h"

#include <algorithm>

#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "services/ads/AdNetwork.h"

namespace Tolvar::SDK {

void AdBase::Init(const AdPlacementData& placementData) {
    // The data must be stored first, because Network() looks up the network by data.wrapperType.
    data = placementData;
    Ref<AdNetwork> network = Network();
    if (!network) network = AdNetworkManager::InitNetwork(&NetworkType(), data.companyID);
    if (network->Initiated()) return Init();
    network->OnInit.Add(this, [this] { Init(); });
}

void AdBase::Show(const std::string& placementName) {
    placement = placementName;
    Show();
}

void AdBase::EnqueueLoad() { AdLoadingQueue::Enqueue(*this); }

bool AdBase::LaunchPadTest() const {
    Log::Info("{} have no any test.", ProviderName());
    return true;
}

Ref<AdNetwork> AdBase::Network() const { return AdNetworkManager::GetNetwork(data.wrapperType); }

void AdLoadingQueue::Enqueue(AdBase& wrapper) {
    // An ad that is waiting isn't added twice, but one already taken off for loading can be queued
    // again.
    if (std::ranges::count(LoadingQueue, Ref(&wrapper)) == 0) LoadingQueue.emplace_back(&wrapper);
    if (!ActiveRoutine.IsRunning()) ActiveRoutine = Delay::Coroutine(LoadInTurn());
}

void AdLoadingQueue::Reset() {
    LoadingQueue.clear();
    ActiveRoutine = {};
}

Routine<> AdLoadingQueue::LoadInTurn() {
    constexpr double SecondsBetweenLoads = 1.5;
    constexpr float MaxDelay = 5;
    co_await Frame();
    while (!LoadingQueue.empty()) {
        const Ref<AdBase> wrapper = LoadingQueue.front();
        LoadingQueue.erase(LoadingQueue.begin());
        if (!wrapper) continue;
        Delay::Call(Action<>(wrapper.Get(), [wrapper] { wrapper->Load(MaxDelay); }));
        co_await Seconds(SecondsBetweenLoads);
    }
}

}  // namespace Tolvar::SDK

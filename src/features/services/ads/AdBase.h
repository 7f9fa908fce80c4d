#pragma once

#include <string>

#include "core/facades/AdInfo.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "services/ads/BundleDataAds.h"

namespace Tolvar::SDK {

class AdNetwork;

/// Loads and shows the ads of one placement. A manager adds one wrapper to its own object for each of its placements.
class AdBase : public Component {
public:
    static void Describe(TypeBuilder<AdBase>& type) { type.Base<Component>(); }

    /// The price while no ad is loaded.
    static constexpr double NoPrice = -1;

    /// Raised after a load, with whether an ad is ready.
    Event<bool, const AdPlacementData&> Loaded;
    /// Raised with whether the viewing counts, and the network's name. A watched video may be reported twice.
    Event<bool, const std::string&> Shown;
    Event<const AdInfo&> Paid;

    /// Takes the placement, and sets the wrapper up as soon as its network is initialised.
    void Init(const AdPlacementData& placementData);
    /// Shows the loaded ad. The network reports it under `placementName`.
    void Show(const std::string& placementName);
    void EnqueueLoad();

    virtual const Type& NetworkType() const = 0;
    virtual bool IsReady() const = 0;
    /// Returns whether a load counts as under way, so that the manager needn't queue another.
    virtual bool IsLoading() const { return false; }
    /// Checks the settings and logs the result. Returns true if they are usable.
    virtual bool LaunchPadTest() const;
    virtual void Load(float maxDelay) = 0;
    virtual void Show() = 0;

    virtual std::string ProviderName() const { return "Abstract"; }
    /// Returns the revenue that the loaded ad would bring.
    double AdPrice() const { return price; }
    Ref<AdNetwork> Network() const;

protected:
    /// Subscribes to the network's callbacks and queues the first load.
    virtual void Init() = 0;

    AdPlacementData data;
    /// The clock time of the last failed load or display.
    int64_t lastRequest = 0;
    std::string placement;
    double price = NoPrice;
};

class VideoAdsWrapper : public AdBase {
public:
    static void Describe(TypeBuilder<VideoAdsWrapper>& type) { type.Base<AdBase>(); }
};

class InterstitialsWrapper : public AdBase {
public:
    static void Describe(TypeBuilder<InterstitialsWrapper>& type) { type.Base<AdBase>(); }
};

class BannersWrapper : public AdBase {
public:
    static void Describe(TypeBuilder<BannersWrapper>& type) { type.Base<AdBase>(); }

    /// Raised with the banner's height when it is shown, and with 0 when it is hidden.
    Event<float> Resize;

    virtual void Hide() = 0;
    virtual Vec2 Size() const = 0;
};

/// Starts the loads of all wrappers in order, at most one every 1.5 seconds.
class AdLoadingQueue {
public:
    /// Does nothing if the wrapper is already waiting.
    static void Enqueue(AdBase& wrapper);
    static void Reset();

private:
    static Routine<> LoadInTurn();

    static inline std::vector<Ref<AdBase>> LoadingQueue;
    static inline RoutineRef<> ActiveRoutine;
};

}  // namespace Tolvar::SDK

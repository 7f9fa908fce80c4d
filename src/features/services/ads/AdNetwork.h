#pragma once

#include <string>
#include <vector>

#include "core/data/TypeSerialized.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Initialises one ad network and names the classes of its wrappers.
class AdNetwork : public Component {
public:
    static void Describe(TypeBuilder<AdNetwork>& type) { type.Base<Component>(); }

    /// Raised once the network is initialised.
    Event<> OnInit;

    virtual void SetTracking() = 0;
    virtual void Init(const std::string& key) = 0;
    virtual bool Initiated() const = 0;
    virtual const Type& VideoType() const = 0;
    virtual const Type& InterstitialType() const = 0;
    virtual const Type& BannerType() const = 0;
};

template<class Video, class Interstitial, class Banner>
class AdNetworkOf : public AdNetwork {
public:
    const Type& VideoType() const override { return Type::Of<Video>(); }
    const Type& InterstitialType() const override { return Type::Of<Interstitial>(); }
    const Type& BannerType() const override { return Type::Of<Banner>(); }
};

/// Creates each ad network once, as a component of its own object.
class AdNetworkManager final : public Component {
public:
    static void Describe(TypeBuilder<AdNetworkManager>& type) { type.Base<Component>(); }

    static constexpr bool useTracking = true;

    static const Ref<AdNetworkManager>& Instance() { return instance; }
    static void Create();
    /// Returns the network of this class, which is created and initialised with `key` on first use. Returns none if
    /// the class is no ad network.
    static Ref<AdNetwork> InitNetwork(TypeSerialized networkType, const std::string& key);
    /// Returns the existing network of exactly this class, or none.
    static Ref<AdNetwork> GetNetwork(TypeSerialized netType);

    void OnCreate() override;
    void OnDestroy() override;

private:
    static inline Ref<AdNetworkManager> instance;

    std::vector<Ref<AdNetwork>> networks;
    bool ownsSection = false;
};

}  // namespace Tolvar::SDK

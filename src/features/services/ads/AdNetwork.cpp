/*
 * Keeps one lazily created manager object that carries the ad networks as components. InitNetwork
 * looks for an existing network first, then creates the manager if needed, adds the component and
 * initialises it. The static instance is set in OnCreate, and InitNetwork relies on that having
 * happened when Create returns.
 */
#include "services/ads/AdNetwork.h"

#include "engine/scene/SceneObject.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* AdManagerSection = "adManager";

}  // namespace

void AdNetworkManager::Create() {
    SceneObject& object = SceneObject::Create("AdNetworkManager");
    object.SurviveSceneLoads();
    object.Add<AdNetworkManager>();
}

Ref<AdNetwork> AdNetworkManager::InitNetwork(TypeSerialized networkType, const std::string& key) {
    if (networkType == nullptr || networkType->IsAbstract() || !networkType->Is(Type::Of<AdNetwork>())) return nullptr;
    if (const Ref<AdNetwork> existing = GetNetwork(networkType)) return existing;
    if (!instance) Create();
    auto& network = static_cast<AdNetwork&>(instance->GetObject().Add(*networkType));
    // Listed before Init, so that a lookup made during initialisation already finds it.
    instance->networks.emplace_back(&network);
    network.Init(key);
    return &network;
}

Ref<AdNetwork> AdNetworkManager::GetNetwork(TypeSerialized netType) {
    if (!instance) return nullptr;
    for (const Ref<AdNetwork>& network : instance->networks) {
        if (network && &Type::Of(*network) == netType) return network;
    }
    return nullptr;
}

void AdNetworkManager::OnCreate() {
    // A second manager leaves before it subscribes, so its ownsSection stays false and its
    // OnDestroy doesn't remove the first one's section.
    if (instance) return DestroyNow();
    instance = this;
    const auto write = [](Player&) -> Value { return MakeShared<JsonObject>(); };
    ownsSection = PlayerData::SerializationSubscribe(AdManagerSection, {this, write}, {});
}

void AdNetworkManager::OnDestroy() {
    if (ownsSection) PlayerData::SerializationUnsubscribe(AdManagerSection);
}

}  // namespace Tolvar::SDK

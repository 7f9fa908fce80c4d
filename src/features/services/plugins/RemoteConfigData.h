#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class Player;

/// Named texts that switch features without a new release. They come from the profile's section "remote"; nothing
/// fetches them from a server.
class RemoteConfigData final : public Component {
public:
    static void Describe(TypeBuilder<RemoteConfigData>& type);
    static void Reset() { RemoteValues.clear(); }

    /// Reserved for a fetch of new values, so it is never raised.
    static StaticEvent<> OnDataLoad;

    /// These return `otherwise` if the key is missing or its text isn't of the requested type.
    static bool GetRemoteBool(std::string_view key, bool otherwise);
    static int32_t GetRemoteInt(std::string_view key, int32_t otherwise);
    static std::string GetRemoteString(std::string_view key, std::string_view otherwise);

    /// Called whenever new values could be fetched. There is no source for them, so it does nothing.
    static void UpdateValues() {}

    void OnCreate() override;
    void OnDestroy() override;

private:
    Value Write(Player& player);
    void Read(Player& player, const Value& section);
    void HandleInitialized();
    void HandlePause(bool isPaused);

    static inline std::vector<std::pair<std::string, std::string>> RemoteValues;

    Subscriptions subscriptions;
    bool ownsSection = false;
};

}  // namespace Tolvar::SDK

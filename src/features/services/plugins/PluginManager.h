#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/config/Bundle.h"
#include "core/config/ScriptablePlugin.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Keeps its child objects and the assets of the folder "Plugins" dormant until a profile has loaded for the first
/// time.
class PluginManager final : public Component {
public:
    static void Describe(TypeBuilder<PluginManager>& type);

    /// Initialises the assets in order, then activates the children from last to first.
    void ActivatePlugins();

    void OnCreate() override;
    void OnDestroy() override;

private:
    void HandleFirstLoad();
    void SetChildrenActive(bool isActive) const;

    std::vector<Ref<ScriptablePlugin>> plugins;
};

/// Removes its object on all platforms but the listed ones. Without a list, the object stays everywhere.
class Plugin final : public Component {
public:
    static void Describe(TypeBuilder<Plugin>& type);

    void OnCreate() override;

private:
    std::optional<std::vector<PlatformType>> platforms;
};

/// Deactivates or destroys its object if a component that the object needs is missing.
class ClassTurner final : public Component {
public:
    static void Describe(TypeBuilder<ClassTurner>& type);

    enum class ActionType : uint8_t { None, Deactivate, Destruy };

    void OnCreate() override;

private:
    Ref<Component> required;
    ActionType actionType = ActionType::None;
};

/// The prompt for a review in the app store. No platform provides one, so `Instance` is never set.
class IAPReview final : public Component {
public:
    static void Describe(TypeBuilder<IAPReview>& type) { type.Base<Component>(); }

    static inline Ref<IAPReview> Instance;

    /// Reports at once that no review was given.
    void Review(const Action<bool>& onComplete) const {
        if (onComplete) onComplete(false);
    }
};

/// The identifiers with which the social network's client library is configured for one build.
class BundleDataFacebook final : public BundleData {
public:
    static void Describe(TypeBuilder<BundleDataFacebook>& type);

    std::string FacebookAppID, ClientToken;
};

}  // namespace Tolvar::SDK

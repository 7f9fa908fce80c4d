/*
 * Holds back plugin assets and child objects until the first profile has loaded, and removes
 * objects that don't belong in this build. PluginManager switches its children off in OnCreate and
 * on again in ActivatePlugins, after the assets have been initialised. Plugin and ClassTurner
 * decide about their own object in their create hooks.
 */
#include "services/plugins/PluginManager.h"

#include <algorithm>

#include "core/config/CurrentBundle.h"
#include "engine/assets/Assets.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// The low orders let these components switch objects off before the create hooks of other components run on them.
void PluginManager::Describe(TypeBuilder<PluginManager>& type) { type.Base<Component>().Order(-3000); }

void Plugin::Describe(TypeBuilder<Plugin>& type) {
    type.Base<Component>().Order(-2000).Field("platforms", &Plugin::platforms);
}

void PluginManager::OnCreate() {
    plugins = Assets::GetAll<ScriptablePlugin>("Plugins");
    SetChildrenActive(false);
    Player::OnAfterLoaded.Add<&PluginManager::HandleFirstLoad>(this);
}

void PluginManager::HandleFirstLoad() {
    // Later loads of a profile must not initialise the plugins again.
    Player::OnAfterLoaded.Remove<&PluginManager::HandleFirstLoad>(this);
    ActivatePlugins();
}

// An exception must not reach the player's load, which would fail and stop all saving.
void PluginManager::ActivatePlugins() {
    for (const Ref<ScriptablePlugin>& plugin : plugins) {
        if (plugin) Guard(plugin.Get(), [&] { plugin->Initialize(); });
    }
    SetChildrenActive(true);
}

void PluginManager::SetChildrenActive(bool isActive) const {
    const auto children = GetObject().Children();
    // Runs over a copy of the list, because activating a child can run hooks such as
    // Plugin::OnCreate, which destroys its object.
    for (const Ref<SceneObject>& child : std::vector<Ref<SceneObject>>(children.rbegin(), children.rend())) {
        if (child) child->SetActive(isActive);
    }
}

void PluginManager::OnDestroy() {
    // The field is emptied before the first Dispose, so a repeated call finds nothing left to
    // dispose or unload.
    for (const Ref<ScriptablePlugin>& plugin : std::exchange(plugins, {})) {
        if (!plugin) continue;
        Guard(plugin.Get(), [&] { plugin->Dispose(); });
        Assets::Unload(std::string(plugin->AssetId()));
    }
}

void Plugin::OnCreate() {
    // An empty list differs from a missing one: it matches no platform, so the object is removed
    // everywhere.
    if (!platforms || std::ranges::count(*platforms, CurrentBundle::platform()) > 0) return;
    GetObject().SetActive(false);
    GetObject().Destroy();
}

void ClassTurner::Describe(TypeBuilder<ClassTurner>& type) {
    type.Base<Component>().Field("_object", &ClassTurner::required).Field("actionType", &ClassTurner::actionType);
}

void ClassTurner::OnCreate() {
    // With ActionType::None, the object stays as it is even if the component is missing.
    if (required) return;
    if (actionType == ActionType::Destruy) GetObject().Destroy();
    if (actionType == ActionType::Deactivate) GetObject().SetActive(false);
}

void BundleDataFacebook::Describe(TypeBuilder<BundleDataFacebook>& type) {
    type.Base<BundleData>()
        .Field("FacebookAppID", &BundleDataFacebook::FacebookAppID)
        .Field("ClientToken", &BundleDataFacebook::ClientToken);
}

}  // namespace Tolvar::SDK

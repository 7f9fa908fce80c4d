/*
 * Turns something the game wants, such as a scene's name, into the key of its content. The
 * start-up hook initializes the resolver asset, which initializes each entry of its list, and
 * Resolve later passes a value along that same list. A SceneKeyResolver answers from a map that
 * its Initialize builds, so it knows no scene before that call.
 */
#include "player/content/DeliverableKeyResolver.h"

#include "engine/assets/Assets.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

namespace {

IDeliverableKeyResolver& AsKeyResolver(const Ref<Asset>& entry) {
    // The list holds plain assets, so only this cast shows whether an entry implements the
    // interface.
    auto* const resolver = dynamic_cast<IDeliverableKeyResolver*>(&*entry);
    if (resolver == nullptr) throw std::runtime_error(entry->AssetId() + " is not a key resolver");
    return *resolver;
}

}  // namespace

void DeliverableKeyResolver::Describe(TypeBuilder<DeliverableKeyResolver>& type) {
    type.Name("Tolvar.SDK.DownloadableContent.DeliverableKeyResolver")
        .Base<Asset>()
        .Field("keyResolvers", &DeliverableKeyResolver::keyResolvers);
}

void DeliverableKeyResolver::InitializeOnLoad() {
    if (const Ref<DeliverableKeyResolver> resolver = Instance()) Guard(resolver.Get(), [&] { resolver->Initialize(); });
}

// It isn't listed in the DataManager, which would load all game data before the boot screen.
Ref<DeliverableKeyResolver> DeliverableKeyResolver::Instance() {
    return Assets::Get<DeliverableKeyResolver>("DeliverableKeyResolver");
}

void DeliverableKeyResolver::Initialize() {
    for (const Ref<Asset>& entry : keyResolvers) AsKeyResolver(entry).Initialize();
}

std::optional<std::string> DeliverableKeyResolver::Resolve(const Value& asset) const {
    for (const Ref<Asset>& entry : keyResolvers) {
        // The first key wins. If the first entry knows nothing and the second returns "b", the
        // result is "b" and a third entry isn't asked.
        if (std::optional<std::string> key = AsKeyResolver(entry).Resolve(asset)) return key;
    }
    return std::nullopt;
}

void SceneKeyResolver::Describe(TypeBuilder<SceneKeyResolver>& type) {
    type.Name("Tolvar.SDK.DownloadableContent.SceneKeyResolver")
        .Base<Asset>()
        .Field("sceneLabels", &SceneKeyResolver::sceneLabels);
}

void SceneKeyResolver::SceneLabel::Describe(TypeBuilder<SceneLabel>& type) {
    type.Field("label", &SceneLabel::Label).Field("scenes", &SceneLabel::Scenes);
}

void SceneKeyResolver::Initialize() {
    // Without this, a second call would meet its own scenes again and throw.
    sceneTolabel.clear();
    for (const SceneLabel& entry : sceneLabels) {
        for (const std::string& scene : entry.Scenes) {
            // With "north" for the scenes a and b, and "south" for b, the third emplace finds b
            // taken and this throws. A scene repeated under one label throws too.
            if (!sceneTolabel.emplace(scene, entry.Label).second) {
                throw std::runtime_error("The scene " + scene + " has two labels");
            }
        }
    }
}

std::optional<std::string> SceneKeyResolver::Resolve(const Value& asset) const {
    const auto found = sceneTolabel.find(asset.Text());
    if (asset.Text().empty() || found == sceneTolabel.end()) return std::nullopt;
    return found->second;
}

}  // namespace Tolvar::SDK

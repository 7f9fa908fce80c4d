#pragma once

#include <map>
#include <optional>

#include "core/Core.h"
#include "engine/assets/Asset.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// Finds the content key for something that game code wants, such as a scene's name.
class IDeliverableKeyResolver {
public:
    virtual ~IDeliverableKeyResolver() = default;
    virtual void Initialize() = 0;
    /// Returns nothing if the value is unknown.
    virtual std::optional<std::string> Resolve(const Value& asset) const = 0;
};

/// Asks a list of resolvers in order. Both operations throw if an entry isn't an IDeliverableKeyResolver.
class DeliverableKeyResolver final : public Asset, public IDeliverableKeyResolver {
public:
    static void Describe(TypeBuilder<DeliverableKeyResolver>& type);
    /// Start-up hook, before the first scene.
    static void InitializeOnLoad();
    /// Returns the asset "DeliverableKeyResolver", or none if the content lacks it.
    static Ref<DeliverableKeyResolver> Instance();

    void Initialize() override;
    std::optional<std::string> Resolve(const Value& asset) const override;

private:
    std::vector<Ref<Asset>> keyResolvers;
};

/// Resolves the names of scenes to labels.
class SceneKeyResolver final : public Asset, public IDeliverableKeyResolver {
public:
    static void Describe(TypeBuilder<SceneKeyResolver>& type);

    struct SceneLabel {
        static void Describe(TypeBuilder<SceneLabel>& type);

        std::string Label;
        std::vector<std::string> Scenes;
    };

    /// Throws if a scene is listed twice.
    void Initialize() override;
    std::optional<std::string> Resolve(const Value& asset) const override;

private:
    std::vector<SceneLabel> sceneLabels;
    std::map<std::string, std::string, std::less<>> sceneTolabel;
};

}  // namespace Tolvar::SDK

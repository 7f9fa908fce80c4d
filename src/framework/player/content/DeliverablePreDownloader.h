#pragma once

#include "core/runtime/Condition.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class Player;

/// Silently downloads groups of content once their conditions hold, before the player needs them. A group that fails
/// is tried again when its condition next becomes true, or after the next profile load.
class DeliverablePreDownloader final : public Component {
public:
    static void Describe(TypeBuilder<DeliverablePreDownloader>& type);

    /// A group of content, and the condition under which it is wanted. A group without a condition is always wanted.
    class Content final : public Counted {
    public:
        static void Describe(TypeBuilder<Content>& type);

        /// Raised when a watched group's condition is or becomes true.
        static StaticEvent<Content&> OnReady;

        /// Returns the labels, or the asset ids if there are no labels.
        const std::vector<std::string>& AssetKeys() const {
            return assetLabels.empty() ? assetReferences : assetLabels;
        }
        /// Starts watching the condition.
        void Init();
        void Deinit();

    private:
        void OnConditionChanged();

        Shared<ICondition> condition;
        std::vector<std::string> assetLabels, assetReferences;
        bool isInitialized = false;
    };

    void Init();
    void Deinit();

    void OnCreate() override;
    void OnDestroy() override;

private:
    using Groups = std::vector<Shared<Content>>;

    void OnPlayerLoaded(Player& player);
    void OnContentReady(Content& content);
    Routine<> DownloadSoon();
    Routine<> Download(Groups groups);

    Groups contents;

    Groups downloaded, downloadQueue;
    RoutineRef<> delay;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK

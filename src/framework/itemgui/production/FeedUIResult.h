#pragma once

#include <map>
#include <optional>

#include "core/runtime/Deadline.h"
#include "entities/production/ItemCraftData.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;

/// Describes the contents of a production panel. Filled in by `UIFeedBase::SetUIInfo`.
struct FeedUIResult {
    /// Overrides for a single item.
    struct CustomSettings {
        std::optional<bool> IsActive;
        std::string CustomInactiveText;
        std::optional<bool> ShowItemCount;  // Show how many the player owns.
        bool ShowRecipeItemCount = false;   // Show how many the recipe needs.
        Deadline Timer;                     // Shows a countdown while it runs.
        int TimerLength = -1;
    };

    Ref<Sprite> HarvestSprite;  // If set, the first card is a basket for collecting.
    bool HarvestActive = true;
    std::vector<Shared<ItemCraftData>> Receipes;
    bool RecipesActive = true;
    bool ShowRecipeItemCount = true;
    bool ShowRecipeComponent = false;                 // Show the first ingredient instead of the product.
    bool HideHighLevelItems = true;                   // The next item to unlock is still shown.
    std::map<int, CustomSettings> CustomSettingList;  // Keyed by item id.
    std::vector<Ref<ComponentJobQueueData>> ProgressbarTargets;
    bool AutoMainTarget = true;  // Show the progress of the target that finishes first.
    bool AutoClose = true;       // Close the panel if it has neither a basket nor recipes.

    CustomSettings& GetSettings(int itemId) { return CustomSettingList[itemId]; }
    CustomSettings ItemFindSettings(int itemId) const {
        const auto found = CustomSettingList.find(itemId);
        return found != CustomSettingList.end() ? found->second : CustomSettings();
    }
};

}  // namespace Tolvar::SDK

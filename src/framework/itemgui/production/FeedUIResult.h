#pragma once

#include <map>
#include <optional>

#include "entities/production/ItemCraftData.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;

/// What a production panel is to show.
struct FeedUIResult {
    /// What is special about one item.
    struct CustomSettings {
        std::optional<bool> IsActive;
        std::string CustomInactiveText;
        std::optional<bool> ShowItemCount;  // how many the player has
        bool ShowRecipeItemCount = false;   // how many it takes
        int64_t Timer = -1;                 // a countdown to this moment of Clocks::time
        int TimerLength = -1;
    };

    Ref<Sprite> HarvestSprite;  // with one, a basket comes first
    bool HarvestActive = true;
    std::vector<Shared<ItemCraftData>> Receipes;
    bool RecipesActive = true;
    bool ShowRecipeItemCount = true;
    bool ShowRecipeComponent = false;                 // the first thing that it takes, in place of the product
    bool HideHighLevelItems = true;                   // but the next one
    std::map<int, CustomSettings> CustomSettingList;  // by the ids of items
    std::vector<Ref<ComponentJobQueueData>> ProgressbarTargets;
    bool AutoMainTarget = true;  // of these, the one that ends first
    bool AutoClose = true;       // without a basket and recipes

    CustomSettings& GetSettings(int itemId) { return CustomSettingList[itemId]; }
    CustomSettings ItemFindSettings(int itemId) const {
        const auto found = CustomSettingList.find(itemId);
        return found != CustomSettingList.end() ? found->second : CustomSettings();
    }
};

}  // namespace Tolvar::SDK

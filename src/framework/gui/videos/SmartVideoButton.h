#pragma once

#include "gui/videos/UIVideoButton.h"
#include "items/stacks/ItemDynamic.h"

namespace Tolvar::SDK {

/// A window or panel with a price, of which a SmartVideoButton offers one item for a video.
class IPriceProvider {
public:
    virtual ~IPriceProvider() = default;

    /// Raised with the provider and its current price.
    Event<IPriceProvider&, const ItemList&> OnPriceUpdate;
    /// Called after the offered video was watched.
    virtual void OnRewarded() = 0;
};

/// A video button that offers the first item of a price for which a video is left. An item without special settings is
/// granted once.
class SmartVideoButton : public UIVideoButton {
public:
    struct AdaptiveRewardSettings {
        static void Describe(TypeBuilder<AdaptiveRewardSettings>& type);

        ItemDynamic reward;         // the formula may use the player's level, L
        bool highPriority = false;  // is preferred to earlier items that have no settings
        bool useUniqueTag = false;
        std::string uniqueTag;
        Ref<SceneObject> counter;  // shown while the price contains this item
    };

    static void Describe(TypeBuilder<SmartVideoButton>& type);

    void Refresh() override;
    void OnCreate() override;

private:
    void OfferFor(IPriceProvider& provider, const ItemList& price);
    const AdaptiveRewardSettings* SettingsOf(int itemId) const;
    const std::string& TagOf(const AdaptiveRewardSettings* settings) const;

    std::vector<AdaptiveRewardSettings> specialSettings;
    Ref<SceneObject> providerObject;
    std::vector<Ref<IPriceProvider>> providers;  // replaced by those of providerObject, if that is set
    std::string defaultId;
};

}  // namespace Tolvar::SDK

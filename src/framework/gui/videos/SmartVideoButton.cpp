/*
 * Turns the price of a window or panel into an offer of one item for a video. Each price update
 * leads to OfferFor, which picks an item and its ad tag and hands them to the base Init. That ends
 * in Refresh, whose override here also hides the offer when there is no reward.
 */
#include "gui/videos/SmartVideoButton.h"

#include <ranges>

#include "core/facades/AdsTolvar.h"
#include "engine/scene/SceneObject.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void SmartVideoButton::AdaptiveRewardSettings::Describe(TypeBuilder<AdaptiveRewardSettings>& type) {
    type.Field("reward", &AdaptiveRewardSettings::reward)
        .Field("highPriority", &AdaptiveRewardSettings::highPriority)
        .Field("useUniqueTag", &AdaptiveRewardSettings::useUniqueTag)
        .Field("uniqueTag", &AdaptiveRewardSettings::uniqueTag)
        .Field("counter", &AdaptiveRewardSettings::counter);
}

void SmartVideoButton::Describe(TypeBuilder<SmartVideoButton>& type) {
    type.Base<UIVideoButton>()
        .Field("specialSettings", &SmartVideoButton::specialSettings)
        .Field("providerObject", &SmartVideoButton::providerObject)
        .Field("providers", &SmartVideoButton::providers);
}

void SmartVideoButton::OnCreate() {
    UIVideoButton::OnCreate();
    SetMode(Modes::HasNotVideo);
    // Kept because Init overwrites the action ID with the tag of an offer, and later offers
    // without a tag of their own need the original.
    defaultId = ActionId();
    if (providerObject) providers = providerObject->FindAll<IPriceProvider>();
    for (const Ref<IPriceProvider>& provider : providers) {
        if (provider) provider->OnPriceUpdate.Add<&SmartVideoButton::OfferFor>(this);
    }
}

void SmartVideoButton::Refresh() {
    UIVideoButton::Refresh();
    // The base class judges by the ads alone and could show a ready button with nothing to give.
    if (Rewards().empty()) SetMode(Modes::HasNotVideo);
}

// Of two entries for the same item, the later one applies.
const SmartVideoButton::AdaptiveRewardSettings* SmartVideoButton::SettingsOf(int itemId) const {
    for (const AdaptiveRewardSettings& settings : specialSettings | std::views::reverse) {
        if (settings.reward.ID() == itemId) return &settings;
    }
    return nullptr;
}

const std::string& SmartVideoButton::TagOf(const AdaptiveRewardSettings* settings) const {
    // Accepts null, which stands for an item without settings.
    return settings != nullptr && settings->useUniqueTag ? settings->uniqueTag : defaultId;
}

void SmartVideoButton::OfferFor(IPriceProvider& provider, const ItemList& price) {
    for (const AdaptiveRewardSettings& settings : specialSettings) {
        const auto isReward = [&](const Shared<Item>& item) { return item->ID() == settings.reward.ID(); };
        // Done before the check for an empty price, so that an empty price hides the counters too.
        if (settings.counter) settings.counter->SetActive(std::ranges::any_of(price, isReward));
    }
    if (price.empty()) return Init(std::make_shared<ItemList>(), {});

    int chosenId = Item::NoID;
    const AdaptiveRewardSettings* chosen = nullptr;
    for (const Shared<Item>& item : price) {
        const AdaptiveRewardSettings* settings = SettingsOf(item->ID());
        if (AdsTolvar::GetPoolSize(TagOf(settings)) < 1) continue;
        // Suppose a video is left for both A, without settings, and B, with settings, in that
        // order. A is taken first, and B replaces it only with highPriority.
        if (chosenId != Item::NoID && (settings == nullptr || !settings->highPriority)) continue;
        chosenId = item->ID();
        chosen = settings;
        // An item with settings is final. One without them is only provisional, so the search goes
        // on.
        if (chosen != nullptr) break;
    }
    if (chosenId == Item::NoID) return Init(Action<>());

    const Expression::Arg level{"L", static_cast<double>(Player::Current()->Level())};
    // The lambda holds a plain reference to the provider. The tracked object passed with it lets
    // the button check with IsLiving before calling.
    const Action<> onRewarded(dynamic_cast<Tracked*>(&provider), [&provider] { provider.OnRewarded(); });
    Init(chosen != nullptr ? chosen->reward.AsItem({&level, 1}) : MakeShared<Item>(chosenId, 1), onRewarded,
         TagOf(chosen));
}

}  // namespace Tolvar::SDK

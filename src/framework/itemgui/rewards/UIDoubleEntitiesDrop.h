#pragma once

#include "core/data/StringHashed.h"
#include "itemgui/rewards/UIDoubleReward.h"

namespace Tolvar::SDK {

struct DropClaim;

/// A UIDoubleReward with presents that open together with the window.
class UIDoubleRewardPresent : public UIDoubleReward {
public:
    static void Describe(TypeBuilder<UIDoubleRewardPresent>& type);

protected:
    void OnOpen() override;

    std::string adTag;  // "{0}" stands for the name of a category

private:
    std::string openAnimation = "open", presentSound = "bigOpen";
    std::vector<Ref<StateAnimator>> presentAnimators;
};

/// Gathers what the player collects from producers of the listed categories, and opens by itself to offer to multiply
/// it as soon as no window is open and a video is ready.
class UIDoubleEntitiesDrop final : public UIDoubleRewardPresent {
public:
    static void Describe(TypeBuilder<UIDoubleEntitiesDrop>& type);

    void OnCreate() override;

private:
    struct CategoryCoefficient {
        static void Describe(TypeBuilder<CategoryCoefficient>& type);

        StringHashed Category;
        float CustomCoefficient = 2;
    };

    void OnClose() override;
    void CountDrop(const DropClaim& claim);
    void Offer();

    std::vector<CategoryCoefficient> categoryCoefficients;

    ItemList collectedItems;
    std::string currentCategory;
    Subscriptions waiting;
};

}  // namespace Tolvar::SDK

/*
 * Collects items that drop from entities of chosen categories and offers to increase them for a
 * video. Every claimed drop raises a global event; CountDrop filters it, adds the item to a list
 * and then refreshes the open window, makes the offer at once or leaves it until a window closes.
 * The list lasts from the first accepted drop until this window closes, so drops claimed in
 * between share one offer.
 */
#include "itemgui/rewards/UIDoubleEntitiesDrop.h"

#include <algorithm>
#include <cctype>

#include "core/facades/AdsTolvar.h"
#include "core/runtime/AudioController.h"
#include "engine/animation/StateAnimator.h"
#include "engine/text/Format.h"
#include "entities/base/EntityBase.h"
#include "entities/base/EntityData.h"
#include "entities/production/ComponentJobQueue.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

void UIDoubleRewardPresent::Describe(TypeBuilder<UIDoubleRewardPresent>& type) {
    type.Name("UIDoubleRewardPresent")
        .Base<UIDoubleReward>()
        .Field("adTag", &UIDoubleRewardPresent::adTag)
        .Field("openAnimation", &UIDoubleRewardPresent::openAnimation)
        .Field("openSound", &UIDoubleRewardPresent::presentSound)
        .Field("presentAnimators", &UIDoubleRewardPresent::presentAnimators);
}

void UIDoubleRewardPresent::OnOpen() {
    UIDoubleReward::OnOpen();
    if (!presentSound.empty()) AudioController::Play(presentSound);
    for (const Ref<StateAnimator>& present : presentAnimators) {
        // Animators that are missing, inactive or disabled are skipped, so one window can list
        // presents that are not all in use.
        if (present && present->IsActiveAndEnabled()) present->Play(openAnimation, 0, 0.5f);
    }
}

void UIDoubleEntitiesDrop::CategoryCoefficient::Describe(TypeBuilder<CategoryCoefficient>& type) {
    type.Field("Category", &CategoryCoefficient::Category)
        .Field("CustomCoefficient", &CategoryCoefficient::CustomCoefficient);
}

void UIDoubleEntitiesDrop::Describe(TypeBuilder<UIDoubleEntitiesDrop>& type) {
    type.Name("UIDoubleEntitiesDrop")
        .Base<UIDoubleRewardPresent>()
        .Field("categoryCoefficients", &UIDoubleEntitiesDrop::categoryCoefficients);
}

void UIDoubleEntitiesDrop::OnCreate() {
    // The subscription is made at creation and not on opening, because drops must be counted while
    // the window is closed; they are what opens it.
    ComponentJobQueueData::OnGlobalDropClaimed.Add<&UIDoubleEntitiesDrop::CountDrop>(this);
}

void UIDoubleEntitiesDrop::OnClose() {
    // Items that have been presented must not return in the next offer. Offer also relies on this,
    // as an empty list makes it do nothing.
    collectedItems.clear();
    UIDoubleRewardPresent::OnClose();
}

void UIDoubleEntitiesDrop::CountDrop(const DropClaim& claim) {
    const int32_t category = claim.jobs.Entity()->EntityData().Category();
    const auto entry = std::ranges::find(categoryCoefficients, category,
                                         [](const CategoryCoefficient& listed) { return listed.Category.Hash(); });
    // A category that isn't listed, a drop that isn't an item and an amount of zero or less all
    // leave the current offer untouched, which is why this test precedes the assignments.
    if (entry == categoryCoefficients.end() || !claim.drop.AsItem() || claim.amount <= 0) return;
    // Coefficient and category belong to the whole offer, not to single items, so the latest
    // accepted drop decides both for everything collected so far.
    increaseCoefficient = entry->CustomCoefficient;
    currentCategory = EntityDatabase::Instance()->GetCategoryName(category);
    // The name goes into the ad tag in lower case: "Farm" is inserted as "farm".
    for (char& letter : currentCategory) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    AddItemsToListWithoutDuplicates(Item(claim.drop.id, claim.amount), collectedItems);
    waiting.Add<&UIDoubleEntitiesDrop::Offer>(OnClosed, this);
    // An open window is simply shown again with the longer list, without asking anew whether a
    // video is ready. With some other window open, neither branch runs and the offer waits for
    // OnClosed.
    if (IsOpened()) return Show(collectedItems, Format(adTag, {currentCategory}), "Default");
    if (!GUIManager::AnyWindowsOpened()) Offer();
}

// If the offer can't be made now, its items join those of the next drop.
void UIDoubleEntitiesDrop::Offer() {
    // The wait is over after one attempt, whether or not it succeeds; only the next accepted drop
    // subscribes again.
    waiting.Clear();
    if (collectedItems.empty() || GUIManager::AnyWindowsOpened()) return;
    const std::string tag = Format(adTag, {currentCategory});
    // The window appears only if a video is ready for this category's tag. If not, the list is
    // kept, since only OnClose empties it.
    if (AdsTolvar::RewardVideoReady(tag)) Show(collectedItems, tag, "Default");
}

}  // namespace Tolvar::SDK

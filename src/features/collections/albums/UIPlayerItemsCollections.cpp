/*
 * Shows the collections and presents rewards through three windows. The main one groups the
 * progress records by category on opening, refreshes its page on the entity's events and, in
 * CollectBonusReward, pays a bonus and then releases the completion that was held back for it.
 * That release raises OnCollectionCompleted, which opens UICollectionsReward. The notification
 * queues itself when a collection can be completed and closes after a time. The last two subscribe
 * in OnCreate, because the events are what opens them.
 */
#include "collections/albums/UIPlayerItemsCollections.h"

#include <algorithm>
#include <functional>
#include <ranges>

#include "core/localisation/Language.h"
#include "engine/canvas/widgets/ScrollView.h"
#include "itemgui/lootboxes/UIBoxReward.h"
#include "player/profile/Player.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

// UIPlayerItemsCollections --------------------------------------------------------------------------------------------

void UIPlayerItemsCollections::Describe(TypeBuilder<UIPlayerItemsCollections>& type) {
    using Self = UIPlayerItemsCollections;
    type.Name("Tolvar.SDK.Collections.UIPlayerItemsCollections")
        .Base<EntityWindowBase>()
        .Field("boxReward", &Self::boxReward)
        .Field("scroll", &Self::scroll)
        .Property("Collections", &Self::Collections)
        .Property("Gifts", &Self::Gifts)
        .Property("GiftsSlider", &Self::GiftsSlider)
        .Property("GiftsMax", &Self::GiftsMax)
        .Property("GiftsCountStaged", &Self::GiftsCountStaged)
        .Property("Lootboxes", &Self::Lootboxes)
        .Property("State", &Self::State)
        .Property("CategoryShowMode", &Self::CategoryShowMode)
        .Property("GoNextCategory", &Self::GoNextCategory)
        .Property("GoPrevCategory", &Self::GoPrevCategory)
        .Property("CurrentFolderName", &Self::CurrentFolderName);
}

void UIPlayerItemsCollections::OnOpen() {
    EntityWindowBase::OnOpen();
    entity = EntityCollections::Current();
    // Cleared even when there is no entity, or the window would show the records of its last
    // opening.
    collectionsCached.clear();
    if (entity) collectionsCached = CollectionDatabase::GetGroupedCollections(entity->Collections());
    State.SetValue(WindowState::Default);
    // Without groups there is no first category to select. RefreshViews then just empties the
    // lists, and this opening adds no subscriptions.
    if (collectionsCached.empty()) return RefreshViews();
    currentCategoryId = UniqueCategories().front();

    for (auto* event : {&EntityCollections::OnCollectionCompleted, &EntityCollections::OnCollectionEnabled,
                        &EntityCollections::OnCollectionDisabled, &EntityCollections::OnCollectionCanCompleted}) {
        subscriptions.Add<&UIPlayerItemsCollections::RefreshViews>(*event, this);
    }
    GoNextCategory.SetValue(Bind<&UIPlayerItemsCollections::NextCategory>(this));
    GoPrevCategory.SetValue(Bind<&UIPlayerItemsCollections::PrevCategory>(this));
    // Comes before the refresh, so that the page is filled after the new pieces have become known.
    entity->FlushPendingItems();
    // Offers a due bonus of the first page, for example one whose presentation was cut off when
    // the window closed: with a box panel, it is marked as taken only in the callback.
    entity->CheckBonusRewards(currentCategoryId);
    RefreshViews();
    if (scroll) scroll->SetPosition({0, 1});
}

std::vector<Shared<ItemCollections>> UIPlayerItemsCollections::CurrentPageCollections() const {
    for (const auto& group : collectionsCached) {
        if (group.category == currentCategoryId) return group.members;
    }
    return {};
}

std::vector<int> UIPlayerItemsCollections::UniqueCategories() const {
    std::vector<int> categories;
    for (const auto& group : collectionsCached) categories.push_back(group.category);
    // NextCategory and PrevCategory use binary searches, which need ascending order.
    std::ranges::sort(categories);
    return categories;
}

void UIPlayerItemsCollections::NextCategory() {
    const std::vector<int> categories = UniqueCategories();
    if (categories.empty()) return;
    // With pages 3, 7 and 9, going on from 7 gives 9; from 9 there is nothing larger, so it wraps
    // to 3.
    const auto next = std::ranges::upper_bound(categories, currentCategoryId);
    currentCategoryId = next != categories.end() && *next != 0 ? *next : categories.front();
    RefreshViews();
}

void UIPlayerItemsCollections::PrevCategory() {
    const std::vector<int> categories = UniqueCategories();
    if (categories.empty()) return;
    // lower_bound finds the shown page itself, so the entry before it is the previous page: with
    // 3, 7 and 9, 7 leads to 3, and 3 wraps to 9.
    const auto shown = std::ranges::lower_bound(categories, currentCategoryId);
    currentCategoryId = shown != categories.begin() && shown[-1] != 0 ? shown[-1] : categories.back();
    RefreshViews();
}

void UIPlayerItemsCollections::RefreshViews() {
    std::vector<Shared<ItemCollections>> page = CurrentPageCollections();
    // The code below needs both: page.front() requires a member, and ShowBonusTrack uses the
    // entity without a check.
    if (page.empty() || !entity) {
        Collections.Clear();
        Gifts.Clear();
        return;
    }
    using enum CollectionCategoryMode;
    CategoryShowMode.SetValue(collectionsCached.size() > 1 ? Available : NotAvailable);
    CurrentFolderName.SetValue(Language::Get(page.front()->Data().Settings().CategoryName()));
    // The key is the number of goals still lacking: 3 of 5 held gives 2 and comes before 1 of 5,
    // which gives 4. An inactive collection has progress 0, so all its goals count as lacking.
    // Ties keep the cached order.
    std::ranges::stable_sort(page, {}, [](const Shared<ItemCollections>& collection) {
        return std::ssize(collection->Data().Requests()) - collection->CurrentProgress();
    });
    Collections.Replace(std::move(page));
    ShowBonusTrack();
}

void UIPlayerItemsCollections::ShowBonusTrack() {
    CollectionBonuses gifts = entity->CurrentRewardsByCategory(currentCategoryId);
    std::ranges::stable_sort(gifts, std::greater(), &CollectionsRewardData::RequireCompleted);
    Gifts.Replace(gifts);
    if (gifts.empty()) return;

    // Each bonus owns an equal share of the bar, which fills between the previous threshold and its own.
    const int length = BonusTrackLength(gifts);
    double value = 0;
    if (length > 0) {
        const int place = BonusTrackPlace(entity->GlobalCompletedCount(currentCategoryId), length);
        // With thresholds 2, 5 and 10, each share is 10 / 3. Place 3 is past the first threshold,
        // which adds 3.33, and a third of the way from 2 to 5, which adds 1.11, so the bar stands
        // at 4.44 of 10.
        const double share = static_cast<double>(length) / static_cast<double>(gifts.size());
        int previous = 0;
        for (const Shared<CollectionsRewardData>& gift : std::views::reverse(gifts)) {
            const int threshold = gift->RequireCompleted();
            // Passed thresholds have moved `previous` up to at most `place`, so a threshold above
            // `place` is also above `previous`. The divisor is therefore positive even if two
            // bonuses share a threshold.
            if (place < threshold) {
                value += share * (place - previous) / (threshold - previous);
                break;
            }
            value += share;
            previous = threshold;
        }
    }
    // A maximum of at least 1 keeps the bar from having an empty range when the track has no
    // length.
    const std::array<double, 2> bar{value, static_cast<double>(std::max(length, 1))};
    GiftsSlider.SetValue(MakeShared<ValueList>(bar.begin(), bar.end()));
    GiftsMax.SetValue(bar[1]);
    GiftsCountStaged.SetValue(value);
}

void UIPlayerItemsCollections::CollectBonusReward(CollectionsRewardData& bonus) {
    if (!boxReward) {
        bonus.Collect();
        if (entity) entity->CallOnCollectionCompleted();
        return;
    }
    // The callback runs after the presentation, so it checks again that the bonus and the entity
    // exist and that the bonus is still unpaid. A repeated call therefore doesn't pay twice.
    const auto take = [this, shown = Ref(&bonus)] {
        if (shown && entity && !shown->IsTaken()) shown->Collect();
        State.SetValue(WindowState::Default);
        // Follows the payment, so the window with the collection's own rewards opens after the
        // bonus has been handed over.
        if (entity) entity->CallOnCollectionCompleted();
        Close();
    };
    State.SetValue(WindowState::Reward);
    boxReward->Init(bonus.Rewards(), Action<>(this, take));
}

// UICollectionsReward -------------------------------------------------------------------------------------------------

void UICollectionsReward::Describe(TypeBuilder<UICollectionsReward>& type) {
    type.Name("Tolvar.SDK.Collections.UICollectionsReward")
        .Base<WindowBase>()
        .Property("RewardsList", &UICollectionsReward::RewardsList)
        .Property("RewardCanBeDoubled", &UICollectionsReward::RewardCanBeDoubled);
}

void UICollectionsReward::OnCreate() {
    EntityCollections::OnCollectionCompleted.Add<&UICollectionsReward::OnTakeReward>(this);
}

void UICollectionsReward::OnTakeReward(ItemCollections& collection) {
    OpenForced();
    RewardsList.Replace(ItemLight::AsItems(collection.Data().Rewards()));
    RewardCanBeDoubled.SetValue(collection.Data().RewardCanBeDoubled() ? CanBeDoubled::Yes : CanBeDoubled::No);
}

// UIPlayerCollectionsNotification -------------------------------------------------------------------------------------

void UIPlayerCollectionsNotification::Describe(TypeBuilder<UIPlayerCollectionsNotification>& type) {
    using Self = UIPlayerCollectionsNotification;
    type.Name("Tolvar.SDK.Collections.UIPlayerCollectionsNotification")
        .Base<WindowBase>()
        .Field("checkAfterLoad", &Self::checkAfterLoad)
        .Field("checkCountForComplete", &Self::checkCountForComplete)
        .Field("showIfCountMoreThatOne", &Self::showIfCountMoreThatOne)
        .Field("useUniqueDescription", &Self::useUniqueDescription)
        .Field("collectionDescription", &Self::collectionDescription)
        .Field("showWindowTime", &Self::showWindowTime)
        .Field("waitOtherWindows", &Self::waitOtherWindows)
        .Field("openDelay", &Self::openDelay)
        .Property("CollectionImage", &Self::CollectionImage)
        .Property("CollectionIconMode", &Self::CollectionIconMode)
        .Property("CollectionDescription", &Self::CollectionDescription)
        .Property("CollectionsToComplete", &Self::CollectionsToComplete)
        .Property("CollectionsToCompleteMode", &Self::CollectionsToCompleteMode);
}

void UIPlayerCollectionsNotification::OnCreate() {
    EntityCollections::OnCollectionCanCompleted.Add<&UIPlayerCollectionsNotification::OnCanComplete>(this);
    // Loading restores progress without going through CheckItems, so it raises no
    // OnCollectionCanCompleted for sets that are already complete. This scan makes up for that.
    Player::OnLoadFinished.Add(this, [this](Player& player) {
        if (checkAfterLoad && player.IsCurrent()) CheckForComplete();
    });
}

void UIPlayerCollectionsNotification::CheckForComplete() {
    const Ref<EntityCollections> entity = EntityCollections::Current();
    if (!entity) return;
    for (const Shared<ItemCollections>& collection : entity->Collections()) {
        if (collection->CanComplete()) OnCanComplete(*collection);
    }
}

int UIPlayerCollectionsNotification::CheckForCompleteCount() {
    const Ref<EntityCollections> entity = EntityCollections::Current();
    return entity ? static_cast<int>(std::ranges::count_if(entity->Collections(), &ItemCollections::CanComplete)) : 0;
}

void UIPlayerCollectionsNotification::OnCanComplete(ItemCollections& collection) {
    const Ref<Sprite>& icon = collection.Data().Icon();
    // Without an icon the previous sprite stays in CollectionImage, and the mode set below tells
    // the view that it doesn't apply.
    if (icon) CollectionImage.SetValue(icon);
    CollectionIconMode.SetValue(icon ? CollectionIconStatus::Available : CollectionIconStatus::NotAvailable);
    CollectionDescription.SetValue(useUniqueDescription ? collectionDescription : collection.Data().Name());

    // The player may hand the set in while the notice waits.
    const auto open = [this] {
        if (CheckForCompleteCount() > 0) Open();
    };
    const QueueConditions awaited = waitOtherWindows ? QueueConditions::Windows : QueueConditions::None;
    Delay::CallInQueueLate(Action<>(this, open), this, openDelay, ExQueueConditions::GetElements(awaited));
}

void UIPlayerCollectionsNotification::OnOpen() {
    if (checkCountForComplete) {
        // Counted on opening, because the inventory may have changed while the notice was queued.
        // With showIfCountMoreThatOne set, a count of 1 gives NotAvailable and a count of 3 gives
        // Available.
        const int count = CheckForCompleteCount();
        const bool isShown = showIfCountMoreThatOne && count > 1;
        CollectionsToCompleteMode.SetValue(isShown ? CollectionIconStatus::Available
                                                   : CollectionIconStatus::NotAvailable);
        CollectionsToComplete.SetValue(count);
    }
    // Going through `closing` lets a new opening restart the countdown, so that an older one
    // doesn't close the notice early.
    Restart(closing, CloseByTimeout());
}

// This is a coroutine: the wait suspends it without blocking the caller, and Close runs
// showWindowTime seconds later.
Routine<> UIPlayerCollectionsNotification::CloseByTimeout() {
    co_await Seconds(showWindowTime);
    Close();
}

}  // namespace Tolvar::SDK

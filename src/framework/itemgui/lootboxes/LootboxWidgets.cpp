/*
 * Fills the lootbox reward window with items that appear one after another and with buttons that
 * sell a further box. UILootboxRerollOptions picks the offers that follow the shown lootbox and
 * sets up one buy button for each. A button takes a payment or plays a video, opens the new box
 * through LootboxBuilder and has the reward window collect and close. Reward items can also be
 * moved towards their parent's origin and back, for animations that let them fly out.
 */
#include "itemgui/lootboxes/LootboxWidgets.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/animation/StateAnimator.h"
#include "engine/log/Log.h"
#include "gui/lists/GUIItemAnimDelay.h"
#include "gui/videos/WatchVideo.h"
#include "gui/windows/GUIManager.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

// UILootboxRewardItem -------------------------------------------------------------------------------------------------

void UILootboxRewardItem::Describe(TypeBuilder<UILootboxRewardItem>& type) {
    type.Name("Tolvar.SDK.Collections.Lootbox.UILootboxRewardItem")
        .Base<GUIItem>()
        .Field("animator", &UILootboxRewardItem::animator)
        .Property("Item", &UILootboxRewardItem::Item)
        .Property("Mode", &UILootboxRewardItem::Mode)
        .Property("AnimationFinished", &UILootboxRewardItem::animationFinished)
        .Operation("SetPositionToOrigin", &UILootboxRewardItem::SetPositionToOrigin)
        .Operation("SetPositionToLayout", &UILootboxRewardItem::SetPositionToLayout)
        .Operation("AnimationFinish", &UILootboxRewardItem::AnimationFinish);
}

void UILootboxRewardItem::Init(const Shared<SDK::Item>& item, const std::optional<std::string>& mode) {
    // A position saved for an earlier item must not be restored for this one.
    layoutPosition.reset();
    if (animator) isInitialized = true;  // The sound is played when the widget's turn comes.
    GUIItem::Init();
    dataContext = BoxData(item);
    animationFinished.SetValue(false);
    Item.SetValue(item);
    // An explicit mode wins, then the rarity of the item's record. An item without a record gets
    // an empty mode.
    Mode.SetValue(mode ? *mode : item->Data() ? item->Data()->GetRarity().RarityName() : "");
    if (animator) Start(WaitForTurn());
}

Routine<> UILootboxRewardItem::WaitForTurn() {
    // Speed 0 holds the animation until this item's turn. The delay depends on the index, which
    // makes the items appear in sequence.
    animator->SetSpeed(0);
    co_await Seconds(GUIItemAnimDelay::GetDelayForIndex(index));
    animator->SetSpeed(1);
    PlaySoundOnAppear();
}

void UILootboxRewardItem::SetDataContext(const Value& data) {
    // Data that isn't an item is ignored, and the widget keeps its previous content.
    if (auto* item = dynamic_cast<SDK::Item*>(data.Target())) Init(Shared(item));
}

void UILootboxRewardItem::SetPositionToOrigin() {
    SceneObject& object = GetObject();
    const Vec3 inLayout = GUIManager::PositionConvert(&object, CoordSpace::ScreenSpace);
    // Saved before the move so that SetPositionToLayout can undo it. Call that method before
    // calling this one again, or the moved position is saved as the layout's.
    layoutPosition = object.LocalPosition();
    // Moves the item to a quarter of its distance from the parent's origin: (400, 200) becomes
    // (100, 50).
    object.SetLocalPosition(*layoutPosition * 0.25f);
    const Vec3 atOrigin = GUIManager::PositionConvert(&object, CoordSpace::ScreenSpace);
    // Tilts the item towards its place in the layout. If that place is 200 to the right of the
    // moved position and at a height of 100, atan2(100, 100) is 45 degrees, and the minus sign
    // makes the rotation -45.
    const float radians = -std::atan2((inLayout.x - atOrigin.x) / 2, inLayout.y);
    object.SetLocalRotation(Quaternion::Euler({0, 0, radians * 180 / std::numbers::pi_v<float>}));
}

void UILootboxRewardItem::SetPositionToLayout() {
    // Nothing to restore unless SetPositionToOrigin has run since the last Init.
    if (!layoutPosition) return;
    GetObject().SetLocalPosition(*layoutPosition);
    GetObject().SetLocalRotation({});
}

// UILootboxBuyButton --------------------------------------------------------------------------------------------------

void UILootboxBuyButton::Describe(TypeBuilder<UILootboxBuyButton>& type) {
    type.Name("Tolvar.SDK.Collections.Lootbox.UILootboxBuyButton")
        .Base<GUIItem>()
        .Field("buyAnotherLocale", &UILootboxBuyButton::buyAnotherLocale)
        .Property("Price", &UILootboxBuyButton::Price)
        .Property("ReRollPrice", &UILootboxBuyButton::ReRollPrice)
        .Property("MainLootbox", &UILootboxBuyButton::MainLootbox)
        .Property("Description", &UILootboxBuyButton::Description)
        .Property("PriceMode", &UILootboxBuyButton::PriceMode)
        .Operation("PricedReRoll", &UILootboxBuyButton::PricedReRoll);
}

void UILootboxBuyButton::Init(const Shared<ICollectionLootbox>& item, const Ref<UILootboxReward>& window, Offer offer) {
    using OnOff = UILootboxReward::OnOff;
    GUIItem::Init();
    current = item;
    parent = window;
    const Shared<Item> reRollPrice = item->PriceReRoll();
    // The reroll price applies only to the box that has just been opened, and only if that price
    // has an item record. Other boxes cost their normal price.
    const bool isReRoll = offer.thisChest && reRollPrice && reRollPrice->Data();
    // PricedReRoll takes a null price as the sign that the box is paid for with a video.
    price = item->IsAds() ? nullptr : isReRoll ? reRollPrice : item->Price();
    Price.SetValue(item->Price());
    ReRollPrice.SetValue(reRollPrice);
    PriceMode.SetValue(item->IsAds() ? OnOff::Ads : isReRoll ? OnOff::NewPrice : OnOff::On);
    MainLootbox.SetValue(item->Icon());
    Description.SetValue(offer.description ? buyAnotherLocale : item->Description());
}

// The callbacks don't use the button, which the list may have reused by the time they run.
void UILootboxBuyButton::PricedReRoll() {
    // A button that was set up without a reward window does nothing when pressed.
    if (!current || !parent) return;
    const auto openBox = [id = current->LootboxId()] { LootboxBuilder(id).SetOwnerId(id).TryOpen(); };
    if (price) {
        // The old window is collected and closed before the new box opens. Both happen only in the
        // callback handed to the payment.
        const auto reopen = [openBox, window = parent] {
            window->CollectAndClose();
            openBox();
        };
        Payment::Pay(*price, Action<>(parent.Get(), reopen), {}, "collection_lootbox_reroll");
    } else {
        // Here the new box opens first and the old window closes after it, the reverse of the paid
        // path.
        const auto showNext = [openBox, window = parent] {
            openBox();
            window->CollectAndClose();
        };
        WatchVideo(current->AdsTag(), Action<>(parent.Get(), showNext));
    }
}

// UILootboxRerollOptions ----------------------------------------------------------------------------------------------

void UILootboxRerollOptions::Describe(TypeBuilder<UILootboxRerollOptions>& type) {
    type.Name("Tolvar.SDK.Collections.Lootbox.UILootboxRerollOptions")
        .Base<BindLabel>()
        .Property("GotMultiple", &UILootboxRerollOptions::GotMultiple);
}

void UILootboxRerollOptions::OnCreate() {
    BindLabel::OnCreate();
    mainWindow = GetObject().FindAbove<UILootboxReward>(Search::All);
    // The offers are still listed without the window, but their buttons don't react, because
    // PricedReRoll needs it.
    if (!mainWindow) Log::Warning("UILootboxReward was not found in parents.");
}

ICollectionLootbox::List UILootboxRerollOptions::FindRerollOptions(const Shared<ICollectionLootbox>& lootbox) {
    if (!lootbox) return {};
    const std::vector<int> ids = lootbox->RerollsID();
    ICollectionLootbox::List options = ICollectionLootbox::All();
    // The offers keep the order of All(), not that of the ids, and an id that isn't on offer is
    // left out.
    std::erase_if(options, [&](const auto& option) { return std::ranges::count(ids, option->LootboxId()) == 0; });
    return options;
}

void UILootboxRerollOptions::Render() {
    if (!Player::Current() || !Player::Current()->IsLoaded()) return;
    const Shared<ICollectionLootbox> shown = Value();
    const ICollectionLootbox::List options = FindRerollOptions(shown);
    // Render may run again for another lootbox, so the buttons of the previous one are removed
    // first.
    target->Clear();
    for (const Shared<ICollectionLootbox>& option : options) {
        // A lone offer shows the button's `buyAnotherLocale` text. With two or more, each shows
        // its own description so that they can be told apart.
        target->GetItem<UILootboxBuyButton>()->Init(option, mainWindow,
                                                    {.thisChest = option == shown, .description = options.size() < 2});
    }
    GotMultiple.SetValue(options.size() > 1);
}

// UILootboxView -------------------------------------------------------------------------------------------------------

void UILootboxView::OnCreate() { modeSwitcher = Find<ModeSwitcher>(); }

void UILootboxView::Init(UILootboxReward::LootboxRewardViewType viewType) {
    GUIItem::Init();
    // The enum value is used as the mode index, so the switcher's modes must follow the order of
    // LootboxRewardViewType.
    if (modeSwitcher) modeSwitcher->SetMode(viewType);
}

}  // namespace Tolvar::SDK

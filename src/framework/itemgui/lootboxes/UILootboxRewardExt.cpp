/*
 * Runs the lootbox window on top of the steps that UILootboxReward supplies. ShowNextLootbox lets
 * the base pick a box, then adds two characters, a caption and, unless it is a collection lootbox,
 * a present that opens by itself after half a second. PlayOpening and PlayComplete add the
 * present's animation and the doubling offer. These steps share activeElement, which may be empty
 * and is tested first, and presentAnimator, which is set by ShowPresent and reset by
 * RemoveFigures.
 */
#include "itemgui/lootboxes/UILootboxRewardExt.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "engine/animation/StateAnimator.h"
#include "engine/assets/Template.h"
#include "engine/canvas/Label.h"
#include "entities/base/EntityData.h"
#include "gui/videos/UIVideoButton.h"
#include "items/inventory/PlayerItems.h"
#include "units/appearance/MobPrefabPool.h"

namespace Tolvar::SDK {

namespace {

void ShowLootboxFigure(const Ref<MobPrefabPool>& pool, const LootboxFigure& figure) {
    if (!pool || !figure.Entity) return;
    pool->GetObject().SetActive(true);
    pool->Init(figure.GetPrefab(), figure.Animation, MobPrefabPool::Playback::Loop);
}

}  // namespace

void UILootboxRewardExt::LootboxShowDelay::Describe(TypeBuilder<LootboxShowDelay>& type) {
    type.Field("LootboxId", &LootboxShowDelay::LootboxId).Field("DropShowDelay", &LootboxShowDelay::DropShowDelay);
}

void UILootboxRewardExt::Describe(TypeBuilder<UILootboxRewardExt>& type) {
    type.Name("UILootboxRewardExt")
        .Base<UILootboxReward>()
        .Field("doubleRewardButton", &UILootboxRewardExt::doubleRewardButton)
        .Field("majorCharacter", &UILootboxRewardExt::majorCharacter)
        .Field("minorCharacter", &UILootboxRewardExt::minorCharacter)
        .Field("presentPool", &UILootboxRewardExt::presentPool)
        .Field("characterText", &UILootboxRewardExt::characterText)
        .Field("idleAnimationName", &UILootboxRewardExt::idleAnimationName)
        .Field("openAnimationName", &UILootboxRewardExt::openAnimationName)
        .Field("UniqueOpeningDelay", &UILootboxRewardExt::uniqueOpeningDelay)
        .Field("presentTypes", &UILootboxRewardExt::presentTypes)
        .Property("AdditionalChest", &UILootboxRewardExt::AdditionalChest);
}

void UILootboxRewardExt::ShowNextLootbox() {
    // The old figures go before the base picks a box, so none stay behind if there is no next box
    // or it has no characters.
    RemoveFigures();
    UILootboxReward::ShowNextLootbox();
    if (!activeElement) return;
    OfferDoubling();
    ShowLootboxFigure(majorCharacter, activeElement->lootbox->MajorCharacter);
    ShowLootboxFigure(minorCharacter, activeElement->lootbox->MinorCharacter);
    if (characterText) characterText->SetText(Language::Get(activeElement->lootbox->CharacterTag));
    if (activeElement->cLootbox) return;
    ShowPresent(activeElement->lootbox->Level);
    // If the rewards are already revealed at this point, the timer would play the opening over
    // them.
    if (!IsRevealed()) Start(OpenSoon());
}

void UILootboxRewardExt::ShowPresent(LootboxLevel level) {
    if (!presentPool || presentTypes.empty()) return;
    // A level past the end of the list uses the last template: with three templates, level 5 gives
    // min(5, 2) = 2.
    const size_t index = std::min(static_cast<size_t>(level), presentTypes.size() - 1);
    const Ref<SceneObject> present = presentPool->Init(presentTypes[index], idleAnimationName);
    presentAnimator = present ? present->FindBelow<StateAnimator>() : nullptr;
    if (presentAnimator) presentAnimator->Play(idleAnimationName);
}

Routine<> UILootboxRewardExt::OpenSoon() {
    co_await Seconds(0.5);
    PlayOpening();
}

void UILootboxRewardExt::PlayOpening() {
    if (activeElement && activeElement->cLootbox) {
        // A collection lootbox without an entry in the list opens with a delay of 0 seconds.
        const auto delay =
            std::ranges::find(uniqueOpeningDelay, activeElement->cLootbox->LootboxId(), &LootboxShowDelay::LootboxId);
        return OpenFor(delay != uniqueOpeningDelay.end() ? delay->DropShowDelay : 0);
    }
    if (presentAnimator) presentAnimator->Fade(openAnimationName, 0.2f);
    UILootboxReward::PlayOpening();
}

void UILootboxRewardExt::PlayComplete() {
    UILootboxReward::PlayComplete();
    if (activeElement) OfferDoubling();  // A re-roll may have replaced the box.
}

// The callers make sure that activeElement is set. The button's callback holds its own reference
// to the box, so a video that ends after the window has moved on still doubles the box it was
// offered for.
void UILootboxRewardExt::OfferDoubling() {
    const Shared<SDK::Lootbox> box = activeElement->lootbox;
    const bool isOffered = !box->DoubleRewardTag.empty();
    AdditionalChest.SetValue(isOffered ? AdditionalChestMode::Unavailable : AdditionalChestMode::Available);
    if (!doubleRewardButton) return;
    doubleRewardButton->GetObject().SetActive(isOffered);
    doubleRewardButton->Init(Action<>(this, [this, box] { Double(box); }), box->DoubleRewardTag);
}

void UILootboxRewardExt::Double(const Shared<SDK::Lootbox>& doubled) {
    if (std::exchange(doubled->DoubleRewardTag, {}).empty()) return;  // Each box is doubled only once.
    // The extra items are added before the counts change. For a reward of 5, AddItems gets 5 and
    // the item then counts 10; in the other order it would get 10.
    PlayerItems::Current()->AddItems(doubled->Reward, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
    for (const Shared<Item>& item : doubled->Reward) item->SetCount(item->Count() * 2);
    if (activeElement && activeElement->lootbox == doubled) CollectAndClose();
}

// Collection lootboxes follow the window's setting; all others always drop their items.
void UILootboxRewardExt::CollectActive() {
    // The flag is raised only around the base call. If it weren't put back, one ordinary box would
    // turn the animation on for later collection lootboxes too.
    const bool setting = showDropAnimation;
    if (activeElement && !activeElement->cLootbox) showDropAnimation = true;
    UILootboxReward::CollectActive();
    showDropAnimation = setting;
}

bool UILootboxRewardExt::TryClose() {
    if (IsRevealed()) RemoveFigures();
    return UILootboxReward::TryClose();
}

void UILootboxRewardExt::RemoveFigures() {
    // The animator belongs to the present that is released next, so PlayOpening must not find it
    // afterwards.
    presentAnimator = nullptr;
    if (presentPool) presentPool->Deinit();
    for (const Ref<MobPrefabPool>& pool : {majorCharacter, minorCharacter}) {
        if (!pool) continue;
        pool->Deinit();
        pool->GetObject().SetActive(false);
    }
}

}  // namespace Tolvar::SDK

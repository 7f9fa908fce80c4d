/*
 * Runs the window that shows the items a character asks for and lets the player hand them over,
 * refuse the quest or step to another character. Open turns away characters without a request, and
 * Init fills the window and points the camera at the one shown. A finished drag leads to TrySell,
 * which takes payment and continues in FinishSale. The character stands still while shown, and
 * DeselectMob sends it on its way unless it was just served.
 */
#include "characters/people/UIMobsInterface.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/windows/EntityGUIManager.h"
#include "gui/lists/GUIList.h"
#include "gui/pointers/FloatingGUI.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "world/camera/GameCamera.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

namespace {

bool AsksForItems(const EntityNPC& npc) { return npc.Quest() && !npc.Quest()->Tasks.empty(); }

// A buyable quest may be submitted while items are still missing, and the payment then deals with
// them. Others must be ready.
bool CanBeSold(const QuestInfo& quest) { return quest.IsBuyable || quest.Ready(); }

}  // namespace

constinit StaticEvent<const Ref<EntityNPC>&, int> UIMobsInterface::OnRecipeDragStart;
constinit StaticEvent<const UIMobsInterface::RecipeDrag&> UIMobsInterface::OnRecipeDragEnd;

void UIMobsInterface::Describe(TypeBuilder<UIMobsInterface>& type) {
    type.Name("UIMobsInterface")
        .Base<EntityWindowBase>()
        .Field("taskItems", &UIMobsInterface::taskItems)
        .Field("rewardItems", &UIMobsInterface::rewardItems)
        .Field("allowOnlyQuestEntities", &UIMobsInterface::allowOnlyQuestEntities)
        .Field("waitButton", &UIMobsInterface::waitButton)
        .Field("noButton", &UIMobsInterface::noButton)
        .Field("needs", &UIMobsInterface::needs)
        .Field("MobNameText", &UIMobsInterface::mobNameText)
        .Field("mobIcon", &UIMobsInterface::mobIcon)
        .Field("nextMobButton", &UIMobsInterface::nextMobButton)
        .Field("prevMobButton", &UIMobsInterface::prevMobButton)
        .Operation("TrySell", &UIMobsInterface::TrySell)
        .Operation("OnRecieptEnter", &UIMobsInterface::OnRecieptEnter);
}

// Opening and closing -------------------------------------------------------------------------------------------------

bool UIMobsInterface::Open(const Ref<EntityBase>& entity) {
    auto* const npc = dynamic_cast<EntityNPC*>(entity.Get());
    if (npc == nullptr) return false;
    // A character that asks for nothing only greets the player, and no window opens.
    if (!AsksForItems(*npc)) {
        npc->PlayHello();
        return false;
    }
    if (!EntityWindowBase::Open(entity)) return false;
    // The zoom must be noted before Init, which moves the camera close. OnClose returns to this
    // value.
    if (GameCamera::Instance()) sourceZoom = GameCamera::Instance()->ZoomTarget();
    Init(*npc);
    return true;
}

void UIMobsInterface::OnOpen() {
    EntityWindowBase::OnOpen();
    didSell = false;
    // The list is taken once per opening and holds the characters that the arrow buttons step
    // through. It includes only those whose linked window is of this type.
    activeMobs = PlayerEntities::Current()->FindAll<EntityNPC>([this](const EntityNPC& npc) {
        return AsksForItems(npc) && EntityGUIManager::GetEntityLinkedInterface(npc) == &Type::Of(*this) &&
               (!allowOnlyQuestEntities || npc.CurrentEntityState() == EntityState::QUEST);
    });

    subscriptions.Add<&UIMobsInterface::RecipeDragStart>(DragItemPrefab::OnDragStart, this);
    subscriptions.Add<&UIMobsInterface::RecipeeDragEnd>(DragItemPrefab::OnDragEnd, this);
    subscriptions.Add(waitButton->OnClick, this, [this] { Close(); });
    subscriptions.Add<&UIMobsInterface::CancelQuest>(noButton->OnClick, this);
    subscriptions.Add<&UIMobsInterface::NextMob>(nextMobButton->OnClick, this);
    nextMobButton->GetObject().SetActive(activeMobs.size() > 1);
    // The button for the previous character is optional. The other three are used without a test
    // and must be set.
    if (!prevMobButton) return;
    subscriptions.Add<&UIMobsInterface::LastMob>(prevMobButton->OnClick, this);
    prevMobButton->GetObject().SetActive(activeMobs.size() > 1);
}

void UIMobsInterface::OnClose() {
    DeselectMob();
    FloatingGUI::Hide(this);
    if (sourceZoom > 0 && GameCamera::Instance()) GameCamera::Instance()->Zoom(sourceZoom);
    // A negative value means that no zoom is noted, so a second close leaves the camera alone.
    sourceZoom = -1;
}

// The character shown -------------------------------------------------------------------------------------------------

void UIMobsInterface::Init(EntityNPC& npc) {
    customer = &npc;
    ShowTask(npc.Quest());
    if (needs) needs->SetActive(true);
    mobNameText->SetText(Language::Get(npc.EntityData().Title()));
    if (mobIcon) mobIcon->SetSprite(npc.EntityData().IconGUI());
    ShowEntity(npc);
}

void UIMobsInterface::ShowTask(const Shared<QuestInfo>& quest) const {
    // Both lists are cleared first, so a null quest leaves them empty, with the rewards and the
    // refusal button hidden.
    taskItems->Clear();
    rewardItems->Clear();
    rewardItems->GetObject().SetActive(quest && !quest->Rewards.empty());
    noButton->GetObject().SetActive(quest && quest->IsSkipable);
    if (!quest) return;
    for (const Shared<Item>& item : quest->TaskItems()) {
        const Ref<DragItemPrefab> card = taskItems->GetItem<DragItemPrefab>();
        card->Init(item, ItemPrefab::Counts::OfNeeded);
        // Cards are active only while TrySell would accept the quest. Both use the same test.
        card->SetActive(CanBeSold(*quest));
    }
    for (const Shared<QuestReward>& reward : quest->Rewards) {
        if (!reward || reward->Visibility != QuestRewardVisibility::Normal) continue;
        rewardItems->GetItem<ItemPrefab>()->Init(reward->Data(), reward->Count());
    }
}

void UIMobsInterface::ShowEntity(EntityNPC& npc) {
    // This comes before the camera test because the character must stop even if there is no
    // camera.
    npc.StopMoving();
    const Ref<GameCamera>& camera = GameCamera::Instance();
    if (!camera) return;
    camera->Show(npc.Position());
    camera->Zoom(ZoomLevel::Close);
}

void UIMobsInterface::SelectMob(int step) {
    // Destroyed characters go first, so that the step below can't land on one. If nobody is left,
    // the window stays as it is.
    std::erase_if(activeMobs, [](const Ref<EntityNPC>& npc) { return !npc || npc->IsDestroyed(); });
    if (activeMobs.empty()) return;
    // This must come before Init, which overwrites `customer`, or the previous character would be
    // left standing.
    DeselectMob();
    // Adding the count keeps a step of -1 from going negative: with 3 characters, position 0 leads
    // to (0 - 1 + 3) % 3 = 2. If the customer was just removed, its position is 3, and a step of 1
    // leads to 7 % 3 = 1, which is still in range.
    const auto count = std::ssize(activeMobs), position = std::ranges::find(activeMobs, customer) - activeMobs.begin();
    EntityNPC& next = *activeMobs[static_cast<size_t>((position + step + count) % count)];
    SetCurrentEntity(&next);
    Init(next);
    SelectionHighlight::Mark(next.ViewGameObject());
}

void UIMobsInterface::DeselectMob() {
    // Only a character still in the quest state is sent on. After a sale, this window leaves its
    // next move to others.
    if (customer && !didSell && customer->CurrentEntityState() == EntityState::QUEST) customer->StartMoving();
}

// Selling -------------------------------------------------------------------------------------------------------------

void UIMobsInterface::TrySell() {
    const Shared<QuestInfo> quest = customer ? customer->Quest() : nullptr;
    if (!quest || !CanBeSold(*quest)) return;
    // The buyer and the quest are captured now, because the window may show another character by
    // the time the payment is accepted.
    const Action<> accepted(this, [this, buyer = customer, quest] { FinishSale(buyer, quest); });
    Payment::Pay(quest->TaskItems(), accepted, {}, customer->EntityData().Settings().PaymentTag,
                 customer->ViewGameObject().Get());
}

// The task may have ended while the purchase dialog was open. The player then gets the items back.
void UIMobsInterface::FinishSale(const Ref<EntityNPC>& buyer, const Shared<QuestInfo>& quest) {
    // The order matters: the buyer must exist before its quest is compared, and completing comes
    // last because it pays the rewards. Comparing the quest ensures that the payment doesn't
    // complete a different one.
    didSell = buyer && !buyer->IsDestroyed() && buyer->Quest() == quest && buyer->TryCompleteQuest();
    if (didSell) return Close();
    PlayerItems::Current()->AddItems(quest->TaskItems(), nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
}

void UIMobsInterface::CancelQuest() {
    if (customer) customer->TryRejectQuest();
    // `didSell` is still false here, so closing sends the character on if it remains in the quest
    // state.
    Close();
}

void UIMobsInterface::RecipeeDragEnd(int itemId, bool isCanceled) {
    // Dropping one item offers the whole quest, whichever item it was. Listeners hear of the drag
    // only after the attempt to sell.
    if (!isCanceled) TrySell();
    OnRecipeDragEnd.Raise({customer, itemId, isCanceled});
}

}  // namespace Tolvar::SDK

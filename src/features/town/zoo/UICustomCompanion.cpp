/*
 * Runs the panel in which the player feeds a pet by dragging food onto it. Opening takes two
 * steps: OnOpen fills in the name and the presents at once, and OpenPanel opens the base class
 * through a delayed call. A dropped item goes from OnRecipeDragEnd through TryAddItem into the
 * needs held by the state, and UpdateUI then redraws indicators, progress and food. isPanelOpen
 * pairs the opening of the base class with its closing, and isEnding stops feeding once closing
 * has begun. The present slider and its animators are driven only for a pet that is an
 * EntityZooCompanion.
 */
#include "town/zoo/UICustomCompanion.h"

#include <algorithm>

#include "characters/pets/MetricIndicator.h"
#include "characters/pets/MetricsViewController.h"
#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Label.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/windows/EntityGUIManager.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/Slider.h"
#include "gui/toasts/SoaringText.h"
#include "itemgui/production/FeedUIResult.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "town/zoo/EntityZooCompanion.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void UICustomCompanion::Describe(TypeBuilder<UICustomCompanion>& type) {
    type.Name("Tolvar.SDK.GUI.Companion.UICustomCompanion")
        .Base<CompanionWindowBase<MetricsState, UIFeedBase>>()
        .Field("metricsList", &UICustomCompanion::metricsList)
        .Field("icons", &UICustomCompanion::icons)
        .Field("presentSlider", &UICustomCompanion::presentSlider)
        .Field("presentList", &UICustomCompanion::presentList)
        .Field("nameText", &UICustomCompanion::nameText);
}

// Opening and closing -------------------------------------------------------------------------------------------------

bool UICustomCompanion::Open(const Ref<EntityBase>& entity) {
    // A null pointer or another kind of entity casts to null, and the window then refuses to open.
    auto* const pet = dynamic_cast<EntityCompanion*>(entity.Get());
    return pet != nullptr && Open(*pet);
}

// The panel closes on a tap on the map, so it must not start listening during the tap that opens it.
void UICustomCompanion::OnOpen() {
    // PreClose and OnClose leave this set, and a window opened again with it would take no food.
    isEnding = false;
    nameText->SetText(Language::Get(companion->Name()));
    // The slider is set without animation, so AnimateProgress later shows just the growth since
    // opening.
    if (const Ref<EntityZooCompanion> pet = ZooCompanion()) presentSlider->SetValue(pet->GetPresentProgress());
    ShowPresents();
    Delay::Call(Bind<&UICustomCompanion::OpenPanel>(this));
}

void UICustomCompanion::OpenPanel() {
    // The window may have closed or lost its companion since the call was queued, so both are
    // tested first. The exchange stands last: it sets the flag only if the base class really
    // opens, and a second call finds it true and does nothing.
    if (IsOpened() && companion && !std::exchange(isPanelOpen, true)) UIFeedBase::OnOpen();
}

void UICustomCompanion::PreClose(float) {
    // Set before the drags are cancelled, so a drag that ends from here on feeds nothing.
    isEnding = true;
    for (const Ref<DragItemPrefab>& card : RecipeItems()->Items<DragItemPrefab>()) card->CancelDrag();
    HidePanelAndItems();
}

void UICustomCompanion::OnClose() {
    isEnding = true;
    // If the window closes before OpenPanel has run, the flag is still false and the unopened base
    // class is left alone.
    if (std::exchange(isPanelOpen, false)) UIFeedBase::OnClose();
}

void UICustomCompanion::OnUpdate() {
    const Ref<SceneObject> view = companion ? companion->ViewGameObject() : nullptr;
    if (!view) return;
    if (Input::WentDown()) {
        if (const auto controller = view->FindBelow<MetricsViewController>(Search::All)) controller->MoveStop();
    }
    if (Input::WentUp() && GameCamera::Instance()) GameCamera::Instance()->Follow(*view);
}

// Display -------------------------------------------------------------------------------------------------------------

void UICustomCompanion::UpdateUI() {
    metricsList->Clear();
    if (!state) return Log::Error("[UICustomCompanion] state == null");
    // A need with an unset item type ends the update here, before the food list, whose entries
    // SetUIInfo builds from these types.
    if (!ShowMetrics()) return;
    AnimateProgress();
    if (isEnding) return RecipeItems()->Clear();
    UIFeedBase::UpdateUI();
}

bool UICustomCompanion::ShowMetrics() {
    for (size_t i = 0; const Shared<MetricSettings>& need : state->Metrics()) {
        const Ref<MetricIndicator> indicator = metricsList->GetItem<MetricIndicator>();
        // Icons are matched by position. With three needs and two icons, the third indicator gets
        // null.
        indicator->Init(*need, i < icons.size() ? icons[i] : nullptr, {});
        indicator->SetActive();
        ++i;
        if (std::ranges::any_of(need->Items(), [](const auto& food) { return !food.itemType; })) {
            Log::Error("[UICustomCompanion] itemSettings == null");
            return false;
        }
    }
    return true;
}

void UICustomCompanion::SetUIInfo(FeedUIResult& info) {
    info.AutoClose = false;
    for (const Shared<MetricSettings>& need : state->Metrics()) {
        for (const MetricSettings::ItemSettings& food : need->Items()) {
            info.Receipes.push_back(MakeShared<ItemCraftData>(Item(food.itemType, 1)));
            // These are the same two limits that TryAddItem checks on a drop: the food itself and
            // its whole need.
            if (food.IsFull() || need->IsFull()) info.GetSettings(food.ID()).IsActive = false;
        }
    }
}

Ref<EntityZooCompanion> UICustomCompanion::ZooCompanion() const {
    return dynamic_cast<EntityZooCompanion*>(companion.Get());
}

void UICustomCompanion::AnimateProgress() {
    constexpr float Duration = 0.3f;
    const Ref<EntityZooCompanion> pet = ZooCompanion();
    // The slider only moves upwards. From 0.4 it runs to a progress of 0.6, but an equal or lower
    // progress changes nothing.
    if (!pet || pet->GetPresentProgress() <= presentSlider->Value()) return;
    presentSlider->SetAnimated(pet->GetPresentProgress(), Duration);
    // The wait equals the length of the slide, so a present lights up when the slider arrives and
    // not before.
    Delay::CallIn(Bind<&UICustomCompanion::ShowPresents>(this), Duration);
}

void UICustomCompanion::ShowPresents() const {
    const Ref<EntityZooCompanion> pet = ZooCompanion();
    if (!pet) return;
    // The shorter list sets the limit. With rewards at 5 and 10 and a current progress of 7, the
    // first animator becomes active and the second does not.
    for (size_t i = 0; i < std::min(presentList.size(), pet->PresentRewards().size()); ++i) {
        presentList[i]->SetBool("active", pet->PresentProgressCurrent >= pet->PresentRewards()[i].progress);
    }
}

// Feeding -------------------------------------------------------------------------------------------------------------

bool UICustomCompanion::DragHandle(SceneObject& object, int) {
    return !companion || companion->ViewGameObject() == &object;
}

void UICustomCompanion::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    // IsOpened is read after feeding, since the window may have closed by then. A purchase returns
    // false here and refreshes the window by opening it again.
    if (!isCanceled && !isEnding && TryAddItem(state, recipeId) && IsOpened()) UpdateUI();
}

bool UICustomCompanion::TryAddItem(const Ref<MetricsState>& needs, int itemId) {
    constexpr float SecondsOfToast = 2.5f;
    if (!needs) return false;
    const auto takesItem = [itemId](const Shared<MetricSettings>& need) {
        const MetricSettings::ItemSettings* const food = need->FindItem(itemId);
        return food != nullptr && !food->IsFull() && !need->IsFull();
    };
    // This comes before both AddItem and the payment, so the player is not charged for food that
    // no need can take.
    if (std::ranges::none_of(needs->Metrics(), takesItem)) {
        SoaringText::Show(Language::Get("stop_eating"), SecondsOfToast);
        return false;
    }
    if (needs->AddItem(itemId)) return true;

    // Holding the state does not prove that the pet is still in it, so it is compared with the
    // owner's active state.
    const auto isHungry = [needs] { return needs && needs->Owner()->ActiveState() == needs; };
    // The payment takes the item, so it is put back to be fed. The player keeps it if the pet has left meanwhile.
    const auto feed = [needs, itemId, isHungry] {
        PlayerItems::Current()->AddItem(itemId, 1, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
        if (isHungry()) needs->AddItem(itemId);
        // Tested again because feeding comes in between, and the window should open only if the
        // state is still active.
        if (isHungry()) EntityGUIManager::OpenEntityInterface(*needs->Owner());
    };
    const EntityCompanion& pet = *needs->Owner();
    Payment::Pay(Item(itemId, 1), Action<>(PlayerItems::Current().Get(), feed), {},
                 pet.EntityData().Settings().PaymentTag, pet.ViewGameObject().Get());
    return false;
}

}  // namespace Tolvar::SDK

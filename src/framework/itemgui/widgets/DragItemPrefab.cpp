/*
 * Takes a card through display, drag and countdown. The Init that takes a label first returns the
 * card to its resting state, so recipes, modes, timers and live counts have to be applied after
 * it. A drag moves clickTarget under dragParent and ends in EndDrag, which puts the object back
 * before it raises the end events; disabling or reinitialising the card ends a drag the same way.
 * StartTimer and OnEnable hook Tick to the clock, and StopTimer and OnDisable unhook it.
 */
#include "itemgui/widgets/DragItemPrefab.h"

#include "core/data/NumberShortener.h"
#include "core/runtime/Clocks.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Label.h"
#include "engine/scene/SceneObject.h"
#include "entities/production/EntityFarm.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/sliders/UIValueSlider.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/WindowBase.h"
#include "items/inventory/PlayerItems.h"
#include "items/regeneration/ItemRegenerators.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

constinit StaticEvent<int> DragItemPrefab::OnDragStart;
constinit StaticEvent<int, bool> DragItemPrefab::OnDragEnd, DragItemPrefab::OnAfterDragEnd;

void DragItemPrefab::Describe(TypeBuilder<DragItemPrefab>& type) {
    type.Name("DragItemPrefab")
        .Base<ItemPrefab>()
        .Field("BG", &DragItemPrefab::background)
        .Field("DragParent", &DragItemPrefab::dragParent)
        .Field("NeedLevelText", &DragItemPrefab::needLevelText)
        .Field("NeedLevelStar", &DragItemPrefab::needLevelStar)
        .Field("DragAnim", &DragItemPrefab::dragAnim)
        .Field("ProgressPanel", &DragItemPrefab::progressPanel)
        .Field("Progress", &DragItemPrefab::progress)
        .Field("DefaultTextColor", &DragItemPrefab::defaultTextColor)
        .Field("appearAnimationName", &DragItemPrefab::appearAnimationName)
        .Field("stopAppearAnimationName", &DragItemPrefab::stopAppearAnimationName)
        .Field("freeSeedsEffect", &DragItemPrefab::freeSeedsEffect)
        .Field("tagFreeSeed", &DragItemPrefab::tagFreeSeed)
        .Field("modes", &DragItemPrefab::modes);
}

void DragItemPrefab::OnCreate() {
    ItemPrefab::OnCreate();
    rest = {clickTarget->Parent(), clickTarget->SiblingIndex(), clickTarget->LocalPosition(),
            clickTarget->LocalScale()};
    // By default the dragged object is moved to the window's root, so that it is drawn above its neighbours.
    if (const auto window = GetObject().FindAbove<WindowBase>(Search::All); !dragParent && window) {
        dragParent = &window->GetObject();
    }
    // The order of choice is a parent that is already set, then the window's root, then the
    // object's own parent.
    if (!dragParent) dragParent = rest.parent;
    // With this fallback, code that has checked progress can use progressPanel without another
    // check, as StartTimer and SetProgress do.
    if (!progressPanel && progress) progressPanel = &progress->GetObject();
}

void DragItemPrefab::OnEnable() {
    ItemPrefab::OnEnable();
    // OnDisable unhooks Tick but keeps timerNext, so a countdown that was under way resumes here.
    // If it ran out in the meantime, the next Tick ends it.
    if (timerNext.IsSet()) Clocks::OnTick.Add<&DragItemPrefab::Tick>(this);
    PlayerEffects::OnEffectStart.Add<&DragItemPrefab::RefreshCount>(this);
    PlayerEffects::OnEffectFinish.Add<&DragItemPrefab::RefreshCount>(this);
}

// Ensures that the end events are raised even if the panel closes during a drag.
void DragItemPrefab::OnDisable() {
    CancelDrag();
    Clocks::OnTick.Remove<&DragItemPrefab::Tick>(this);
    PlayerEffects::OnEffectStart.Remove<&DragItemPrefab::RefreshCount>(this);
    PlayerEffects::OnEffectFinish.Remove<&DragItemPrefab::RefreshCount>(this);
    ItemPrefab::OnDisable();
}

void DragItemPrefab::Deinit() {
    StopTimer();
    ItemPrefab::Deinit();
}

void DragItemPrefab::SetAnimSpeed(float speed) {
    ItemPrefab::SetAnimSpeed(speed);
    if (dragAnim) dragAnim->SetSpeed(speed);
}

// Display -------------------------------------------------------------------------------------------------------------

void DragItemPrefab::Init(const Ref<ItemCraftData>& newRecipe, const RecipeLook& look) {
    if (!newRecipe) return Init(Ref<DatabaseEntry>());
    const bool isUnlocked = look.forced || Player::Current()->Level() >= newRecipe->Level;
    // This call clears recipe and itemShown, so both are set after it. The "?" is a placeholder
    // that UpdateTextOnDrag replaces below.
    Init(newRecipe->Item.data, isUnlocked && look.showCount ? "?" : "", defaultTextColor);
    recipe = Shared(newRecipe.Get());
    // The default -1 becomes the largest size_t, so it fails the range check and selects the
    // product. With two components, 1 selects the second one and 2 falls back to the product.
    const auto component = static_cast<size_t>(look.component);
    itemShown = (component < recipe->Components.size() ? recipe->Components[component] : recipe->Item).AsItem();
    SetImage(itemShown->Icon());
    if (isUnlocked) {
        if (look.showCount) UpdateTextOnDrag();
    } else {
        SetInactiveText(std::to_string(recipe->Level));
        if (needLevelStar) needLevelStar->SetActive(true);
        SetActive(false);
    }
}

void DragItemPrefab::InitBasket(const Ref<Sprite>& basket) {
    Init(Ref<DatabaseEntry>(), "", defaultTextColor);
    SetImage(basket);
}

void DragItemPrefab::Init(const Ref<DatabaseEntry>& newEntry, const std::string& label,
                          std::optional<Color> textColor) {
    // Must run while the card still holds the old entry, so that the end events carry the id of
    // the item that was dragged.
    CancelDrag();
    StopTimer();
    countsOnDrag = false;
    recipe = {};
    itemShown = {};
    // needLevelText may be the same label as text. Hiding it then would hide the label that the
    // base Init is about to fill.
    if (needLevelText && needLevelText != text) needLevelText->GetObject().SetActive(false);
    if (needLevelStar) needLevelStar->SetActive(false);
    SetMode(ItemMode::NotEnough);
    Rest();
    ItemPrefab::Init(newEntry, label, textColor);
}

void DragItemPrefab::Init(const Ref<DatabaseEntry>& newEntry, double needed, double owned) {
    ItemPrefab::Init(newEntry, needed, owned);
    SetMode(needed <= owned ? ItemMode::Enough : ItemMode::NotEnough);
}

DragItemPrefab::ItemMode DragItemPrefab::Mode() const {
    // The mode is stored only in the switcher. Without one, SetMode has no effect and this returns
    // Enough, even after SetInactiveText.
    return modes ? static_cast<ItemMode>(modes->Mode()) : ItemMode::Enough;
}

void DragItemPrefab::SetMode(ItemMode mode) {
    if (modes) modes->SetMode(mode);
}

void DragItemPrefab::SetInactiveText(const std::string& reason) {
    SetMode(ItemMode::Inactive);
    if (!needLevelText) return;
    needLevelText->SetText(reason);
    needLevelText->GetObject().SetActive(true);
}

void DragItemPrefab::ShowBG(bool isShown) const {
    if (background) background->SetActive(isShown);
}

// Counts --------------------------------------------------------------------------------------------------------------

void DragItemPrefab::UpdateTextOnDrag() {
    countsOnDrag = true;
    RefreshCount();
}

void DragItemPrefab::RefreshCount() {
    if (!countsOnDrag || !text) return;
    const Ref<ItemData> shown = itemShown ? itemShown->Data() : EntryItem();
    const double owned = shown ? PlayerItems::Current()->ItemCount(shown->ID()) : 0;
    std::string label = ToStringShortened(owned);
    Color color = defaultTextColor;
    const bool hasFreeSeeds = freeSeedsEffect && freeSeedsEffect->IsActive();
    // Seed crafts get the warning colour while seeds are free or once all are spent. The label
    // becomes "1" only in the second case, and the mode is left as it was in both.
    if (recipe && EntityFarm::IsSeedCraft(*recipe) && (hasFreeSeeds || EntityFarm::IsAllSpent(shown))) {
        color = FontColorSettings::WarningColor();
        if (!hasFreeSeeds) label = "1";
    } else if (recipe && shown != Entry()) {
        // Reached when the icon shows an ingredient instead of the product. With 3 owned and a
        // count of 5, the label stays "3" but takes the bad colour, and the mode becomes
        // NotEnough.
        const bool isEnough = owned >= itemShown->Count();
        if (!isEnough) color = FontColorSettings::BadColor();
        SetMode(isEnough ? ItemMode::Enough : ItemMode::NotEnough);
    }
    text->SetText(label);
    ExtendedChangeColor(color, *text);
}

// Dragging ------------------------------------------------------------------------------------------------------------

void DragItemPrefab::OnBeginDrag(PointerEvent&) {
    if (!IsActive() || !Draggable) return;
    HideHint();
    // Set before the event is raised, so that IsDragging is true for listeners and a CancelDrag
    // from one of them takes effect.
    isDragging = true;
    clickTarget->SetParent(dragParent.Get());
    OnDragStart.Raise(EntryID());
    if (dragAnim) dragAnim->Play(stopAppearAnimationName);
}

void DragItemPrefab::OnDrag(PointerEvent& event) {
    if (!isDragging) return;
    const Vec2 point = event.PositionOn(*clickTarget->Parent());
    clickTarget->SetLocalPosition({point.x, point.y, 0});
    RefreshCount();
}

void DragItemPrefab::OnEndDrag(PointerEvent* event) {
    constexpr float ShortestWay = 64;  // pixels
    // Measures the straight line from press to release, so a long loop back to the start is
    // cancelled too. An offset of (30, 40) is 50 long and cancels; (60, 80) is 100 long and
    // counts.
    EndDrag(event == nullptr || (event->position - event->pressPosition).Length() < ShortestWay);
}

void DragItemPrefab::EndDrag(bool isCancelled) {
    // Clearing the flag first makes each drag raise its end events once: if a listener
    // reinitialises the card, the nested CancelDrag returns here.
    if (!std::exchange(isDragging, false)) return;
    Rest();
    const int id = EntryID();  // Listeners may reinitialise this card.
    OnDragEnd.Raise(id, isCancelled);
    OnAfterDragEnd.Raise(id, isCancelled);
}

void DragItemPrefab::Rest() {
    // The parent comes first because the sibling index and the local values below are relative to
    // it.
    clickTarget->SetParent(rest.parent.Get(), SceneObject::Keep::LocalPlace);
    clickTarget->SetSiblingIndex(rest.siblingIndex);
    clickTarget->SetLocalPosition(rest.position);
    clickTarget->SetLocalRotation({});
    clickTarget->SetLocalScale(rest.scale);
    ShowBG(true);
    for (const Ref<StateAnimator>& animator : {dragAnim, itemAnim}) {
        if (animator) animator->Play(appearAnimationName, 0, 0);
    }
}

// Countdown -----------------------------------------------------------------------------------------------------------

void DragItemPrefab::StartTimer(const Deadline& nextTimer, int duration, Action<> onEnd) {
    StopTimer();
    // Without a bar no countdown runs, and onEnd is not called.
    if (!progress) return;
    timerNext = nextTimer;
    timerDuration = duration;
    onTimerEnd = std::move(onEnd);
    progressPanel->SetActive(true);
    Clocks::OnTick.Add<&DragItemPrefab::Tick>(this);
}

void DragItemPrefab::StopTimer() {
    timerNext = {};
    onTimerEnd = {};
    if (progressPanel) progressPanel->SetActive(false);
    Clocks::OnTick.Remove<&DragItemPrefab::Tick>(this);
}

void DragItemPrefab::Tick() {
    if (timerNext.IsRunning()) return progress->Set(timerNext.SecondsLeft(), timerDuration);
    // StopTimer clears onTimerEnd, so the callback is copied first. It is called last so that it
    // can start a new timer, which StopTimer would otherwise wipe out.
    const Action<> onEnd = onTimerEnd;
    StopTimer();
    if (onEnd) onEnd();
}

void DragItemPrefab::SetProgress(double share) {
    if (!progress) return;
    // Values outside the range are limited: 1.3 fills the bar and -0.2 hides it. A running
    // countdown is not stopped, and its next Tick sets the bar again.
    progressPanel->SetActive(share > 0);
    progress->Set(std::clamp(share, 0.0, 1.0), 1);
}

// Hints ---------------------------------------------------------------------------------------------------------------

void DragItemPrefab::OnPointerDown(PointerEvent&) {
    if (!OnTapCustom && showHint) ShowHint();
}

void DragItemPrefab::OnPointerClick(PointerEvent& event) {
    if (OnTapCustom) ItemPrefab::OnPointerClick(event);
}

void DragItemPrefab::ShowHint() {
    if (!recipe) {
        ShowToolHint();
    } else if (recipe->Item.count > 0) {
        ShowRecipeHint();
    }
}

// Shows the hint for the product with its ingredients, or for the displayed ingredient.
void DragItemPrefab::ShowRecipeHint() {
    const Ref<ItemData>& shown = itemShown->Data();
    const ExItemDescription::Text info = ExItemDescription::GetDecription(*shown, ItemDescription::Type::info);
    // The timer returns the recipe's duration. The lambda holds a copy, so a later Init of the
    // card cannot change it while the hint is open.
    HintData hint{.title = shown->Name(),
                  .description = info.text,
                  .flags = {HintFlags::CleanDescription, HintFlags::TimerStopped},
                  .timer = Action<int64_t()>(this, [seconds = recipe->Time] { return int64_t{seconds}; })};
    if (shown == Entry()) {
        hint.items = recipe->Price();
        if (shown->GotTag(tagFreeSeed)) hint.flags.push_back(HintFlags::Bonus);
    } else {
        hint.icon = info.icon;
        AddShowButton(hint, shown);
    }
    GUIController::ShowHint(&GetObject(), hint);
}

// For a tool that regenerates, the hint includes the time until the next one.
void DragItemPrefab::ShowToolHint() {
    const Ref<ItemData> tool = EntryItem();
    if (!tool) return;
    // The qualified call bypasses the override. A plain ShowHint() would come back here and
    // recurse without end.
    if (!ItemRegenerators::Current()->GetDataForItem(tool).IsActive) return ItemPrefab::ShowHint();
    HintData hint{.title = tool->Name(),
                  .description = ExItemDescription::GetDecription(*tool, ItemDescription::Type::info).text,
                  .flags = {HintFlags::CleanDescription}};
    // Returns a moment, not a duration, and reads the regenerator anew on each call, so the hint
    // does not keep an outdated time.
    const auto nextAt = [tool] {
        return Deadline::In(ItemRegenerators::Current()->GetDataForItem(tool).SecondsTill).End();
    };
    if (Deadline(nextAt()).IsRunning()) hint.timer = Action<int64_t()>(this, nextAt);
    GUIController::ShowHint(&GetObject(), hint);
}

}  // namespace Tolvar::SDK

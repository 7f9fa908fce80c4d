/*
 * Blocks, opens, closes and waits for windows. Actions finish inside Begin. Conditions either
 * complete at once, listen to GUIManager's events, or wait in the queue through CompleteInQueue.
 * WindowOf looks up the window for the stages, and its null result stands for both no class and no
 * such window. The block is static state shared by all TutorialActionBlockWindow stages, with
 * BlockOwner telling whose it is.
 */
#include "tutorial/stages/WindowStages.h"

#include "entities/base/EntityBase.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/toasts/SoaringText.h"
#include "gui/windows/GUIManager.h"
#include "progression/stages/Tutorial.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

namespace {

Ref<WindowBase> WindowOf(TypeSerialized type) { return type != nullptr ? GUIManager::GetWindow(*type) : nullptr; }

/// Completes the stage once `conditions` hold, unless it has ended or was destroyed by then.
void CompleteInQueue(TutorialStage& stage, QueueConditions conditions) {
    // The Ref lets the callback notice that the stage was destroyed, and IsPlaying that it ended
    // in another way. Completing it in either case would be wrong.
    const auto check = [waiting = Ref(&stage), conditions] {
        if (!waiting || !waiting->IsPlaying()) return;
        if (ExQueueConditions::CheckQueueValid(conditions)) return waiting->Complete();
        // An earlier call in the same pass has broken a condition again.
        Delay::Call(Action<>(waiting.Get(), [waiting, conditions] {
            // Queues the wait afresh instead of completing. If the stage has ended meanwhile, the
            // check above drops it on the next call.
            if (waiting) CompleteInQueue(*waiting, conditions);
        }));
    };
    ExQueueConditions::CallInQueue(Action<>(&stage, check), conditions, &stage);
}

}  // namespace

void TutorialActionBlockWindow::Describe(TypeBuilder<TutorialActionBlockWindow>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Windows/Block")
        .Field("Types", &TutorialActionBlockWindow::Types)
        .Field("BlockText", &TutorialActionBlockWindow::BlockText);
}

void TutorialActionBlockWindow::Reset() {
    vetoes.Clear();
    BlockOwner = {};
}

void TutorialActionBlockWindow::Begin() {
    // Clearing first keeps blocks from piling up. With empty `Types` the loop below adds nothing,
    // so this call alone lifts the block.
    Reset();
    Component& root = RootComponent(*this);
    BlockOwner = &root;
    for (const TypeSerialized windowType : Types) {
        const Ref<WindowBase> window = WindowOf(windowType);
        if (!window) continue;
        // Returning false refuses the opening. The text is captured by value, so the veto doesn't
        // depend on this stage's lifetime.
        vetoes.Add(window->CanOpen, window.Get(), [message = BlockText] {
            if (message.IsAssigned()) SoaringText::Show(message.Text(), 2.5f);
            return false;
        });
    }
    if (dynamic_cast<Tutorial*>(&root) != nullptr) {
        RootRun().AtEnd(this, [key = BlockOwner] {
            // Another root may have replaced the block by now. If tutorial A blocks and quest act
            // B then blocks, BlockOwner is B, so the end of A leaves B's block alone.
            if (BlockOwner == key) Reset();
        });
    }
    Complete();
}

void TutorialActionUIClose::Describe(TypeBuilder<TutorialActionUIClose>& type) {
    type.Base<TutorialAction>().Constant("Name", "Windows/CloseWindow").Field("Target", &TutorialActionUIClose::Target);
}

void TutorialActionUIClose::Begin() {
    // With no class, WindowOf returns null below, so nothing is closed twice.
    if (Target == nullptr) GUIManager::CloseAllWindows(true);
    if (const Ref<WindowBase> window = WindowOf(Target)) window->Close();
    Complete();
}

void TutorialActionUIOpen::Describe(TypeBuilder<TutorialActionUIOpen>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Windows/OpenWindow")
        .Field("Target", &TutorialActionUIOpen::Target)
        .Field("OpenForTarget", &TutorialActionUIOpen::OpenForTarget);
}

void TutorialActionUIOpen::Begin() {
    const Ref<WindowBase> window = WindowOf(Target);
    // The cast gives null for a missing window and for one that isn't an entity window. The latter
    // opens normally below, even with `OpenForTarget`.
    if (auto* entityWindow = dynamic_cast<EntityWindowBase*>(window.Get()); entityWindow != nullptr && OpenForTarget) {
        entityWindow->Open(GetTarget());
    } else if (window) {
        window->Open();
    }
    Complete();
}

void TutorialConditionNoWindows::Describe(TypeBuilder<TutorialConditionNoWindows>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/NoWindowsOpened")
        .Field("IgnoreDrag", &TutorialConditionNoWindows::IgnoreDrag)
        .Field("IgnoreRestrictions", &TutorialConditionNoWindows::IgnoreRestrictions)
        .Field("IgnoreWindows", &TutorialConditionNoWindows::IgnoreWindows);
}

void TutorialConditionNoWindows::Begin() {
    // Each ignore flag that is off adds one requirement. The defaults ignore dragging and
    // restrictions but not windows, which leaves QueueConditions::Windows alone.
    QueueConditions mergedCondition = QueueConditions::None;
    if (!IgnoreDrag) mergedCondition = mergedCondition | QueueConditions::NoDragging;
    if (!IgnoreWindows) mergedCondition = mergedCondition | QueueConditions::Windows;
    if (!IgnoreRestrictions) mergedCondition = mergedCondition | QueueConditions::UIClickable;
    CompleteInQueue(*this, mergedCondition);
}

void TutorialConditionWindowClosed::Describe(TypeBuilder<TutorialConditionWindowClosed>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/WindowClosed")
        .Field("WindowType", &TutorialConditionWindowClosed::WindowType);
}

std::string TutorialConditionWindowClosed::Autoname() const {
    return fmt::format(": {}", WindowType != nullptr ? WindowType->ShortName() : "None");
}

void TutorialConditionWindowClosed::Begin() {
    if (WindowType == nullptr) return CompleteInQueue(*this, QueueConditions::Windows);
    const Ref<WindowBase> window = WindowOf(WindowType);
    // No close event can be relied on in these cases, so waiting could hang the lesson. A closing
    // window already counts as closed.
    if (!window || !window->IsOpened() || window->IsClosing()) return Complete();
    Listen(GUIManager::OnWindowClosed, [this, window](WindowBase& closed) {
        if (window == &closed) Complete();
    });
}

void TutorialConditionWindowOpened::Describe(TypeBuilder<TutorialConditionWindowOpened>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/WindowOpen")
        .Field("WindowType", &TutorialConditionWindowOpened::WindowType)
        .Field("exclude", &TutorialConditionWindowOpened::exclude);
}

std::string TutorialConditionWindowOpened::Autoname() const {
    // `exclude` means nothing without a class, so the name is then ": Any" either way.
    return validType() ? fmt::format(": {}{}", exclude ? "Any but " : "", WindowType->ShortName()) : ": Any";
}

void TutorialConditionWindowOpened::Begin() {
    const bool wantsType = validType() && !exclude;
    // Only a wanted class can be met by a window that is already open. In the other modes the
    // stage waits for the next opening.
    const Ref<WindowBase> open = wantsType ? GUIManager::GetOpened({WindowType}) : nullptr;
    if (open && !open->IsClosing()) return Complete();
    Listen(GUIManager::OnWindowOpened, [this, wantsType](WindowBase& window) {
        constexpr int PopupFlags = static_cast<int>(WindowSettings::Popup);
        // Compares with the whole mask, so a window that has just some of the bits in Popup isn't
        // taken for a popup.
        const bool isPopup = (static_cast<int>(window.Settings()) & PopupFlags) == PopupFlags;
        const bool isOfType = &window.GetType() == WindowType;
        // A wanted class counts even if it is a popup. Without a class, `isOfType` is false for
        // every window, so any opening but a popup completes the stage.
        if (wantsType ? isOfType : !isOfType && !isPopup) Complete();
    });
}

}  // namespace Tolvar::SDK

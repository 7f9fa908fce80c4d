#pragma once

#include "core/data/TypeSerialized.h"
#include "core/localisation/StringLocale.h"
#include "progression/stages/TutorialStage.h"
#include "world/queue/ExQueueConditions.h"

// Stages that block, open, close or wait for windows. A window that the scene lacks counts as closed.

namespace Tolvar::SDK {

/// Keeps windows from opening. There is one block at a time, which this stage replaces, or lifts if `Types` is empty.
/// A tutorial's block is also lifted when its run ends; a quest act's is not.
class TutorialActionBlockWindow final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionBlockWindow>& type);

    std::vector<TypeSerialized> Types;
    /// The toast that is shown when a window is refused.
    StringLocale BlockText;

    /// Lifts the block.
    static void Reset();

private:
    void Begin() override;

    static inline Subscriptions vetoes;
    static inline OwnerKey BlockOwner;
};

/// Closes the window of a class. Without a class, it closes all windows, even those that are ManualCloseOnly.
class TutorialActionUIClose final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionUIClose>& type);

    TypeSerialized Target = nullptr;

private:
    void Begin() override;
};

class TutorialActionUIOpen final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionUIOpen>& type);

    TypeSerialized Target = nullptr;
    /// Opens an entity window for the first entity target.
    bool OpenForTarget = false;

private:
    void Begin() override;
};

/// Waits until no window is open, and optionally until nothing is dragged and the interface is unrestricted.
class TutorialConditionNoWindows final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionNoWindows>& type);

    bool IgnoreDrag = true;
    bool IgnoreRestrictions = true;
    bool IgnoreWindows = false;

private:
    void Begin() override;
};

/// Waits until the window of a class is closed or closing. Without a class, it waits until no window is open.
class TutorialConditionWindowClosed final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionWindowClosed>& type);

    TypeSerialized WindowType = nullptr;

    std::string Autoname() const override;

private:
    void Begin() override;
};

/// Waits until the window of a class is open. Without a class, it waits until any window but a popup opens.
class TutorialConditionWindowOpened final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionWindowOpened>& type);

    TypeSerialized WindowType = nullptr;
    /// Waits until any window opens that is neither of this class nor a popup.
    bool exclude = false;

    std::string Autoname() const override;
    bool validType() const { return WindowType != nullptr; }

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK

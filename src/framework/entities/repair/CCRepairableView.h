#pragma once

#include "core/localisation/StringLocale.h"
#include "entities/repair/CCRepairable.h"
#include "entities/repair/RepairViewBase.h"

namespace Tolvar::SDK {

class ModeSwitcher;
class TentSpawner;

/// Shows the state of a `CCRepairable` on a mode switcher that has one mode for each `CCRepairable::State`.
class CCRepairableView final : public RepairViewBase {
public:
    static void Describe(TypeBuilder<CCRepairableView>& type);

    CCRepairable::State Mode() const { return mode; }
    void CheckState();

private:
    void SubInit() override;

    Ref<ModeSwitcher> modeSwitcher;

    CCRepairable::State mode = CCRepairable::State::Broken;
};

/// Covers an entity with a tent while its `CCRepairable` is being repaired, and handles taps until that is complete.
class CCRepairableTentView final : public RepairViewBase {
public:
    static void Describe(TypeBuilder<CCRepairableTentView>& type);

    /// Finishes the running repair for gems. The player still has to complete it.
    void SpeedUp();

private:
    void SubInit() override;
    void SetTentMode();
    bool OnTap(bool isOwn);

    StringLocale progressTitleTag;  // If empty, the progress window shows the entity's name.
    Ref<TentSpawner> tent;
};

}  // namespace Tolvar::SDK

#pragma once

#include "core/localisation/StringLocale.h"
#include "entities/repair/IRepairableView.h"
#include "entities/repair/RepairViewBase.h"

namespace Tolvar::SDK {

class ComponentRepairableData;
class ModeSwitcher;
class TentSpawner;

/// Shows the state of a `ComponentRepairable` repair on a mode switcher, and handles taps until it is complete.
class RepairableViewModeController : public RepairViewBase, public IRepairableView {
public:
    static void Describe(TypeBuilder<RepairableViewModeController>& type);

    enum class Modes { Broken, Repairing, Completed, Normal };

    Modes Mode() const { return mode; }
    bool IsIntact() const override { return mode == Modes::Normal; }
    /// Finishes the running repair for gems. The player still has to complete it.
    void SpeedUp();

protected:
    enum class From { Game, Animation };

    void SubInit() override;
    /// Shows the current state. A mode in `delayedModes` is applied only from an animation.
    virtual void CheckState(From from);
    virtual void OnRepaired();

    Ref<ComponentRepairableData> data;

private:
    bool OnTap(bool isOwn);

    Ref<ModeSwitcher> modeSwitcher;
    std::vector<Modes> delayedModes;
    bool customTitle = false;  // The progress window shows `progressTitleTag` instead of the entity's name.
    StringLocale progressTitleTag = "progress_title";

    Modes mode = Modes::Broken;
};

/// Also covers the entity with a tent while it is being repaired.
class RepairableViewController final : public RepairableViewModeController {
public:
    static void Describe(TypeBuilder<RepairableViewController>& type);

private:
    void SubInit() override;
    void CheckState(From from) override;
    void OnRepaired() override;
    void OnAnimationEvent() { CheckState(From::Animation); }
    void SetTentMode();

    Ref<TentSpawner> tent;
};

}  // namespace Tolvar::SDK

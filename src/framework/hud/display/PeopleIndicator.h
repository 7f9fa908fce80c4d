#pragma once

#include "engine/events/Subscriptions.h"
#include "gui/indicators/ResourceIndicator.h"

namespace Tolvar::SDK {

/// Shows the population and its limit on a slider.
class PeopleIndicator final : public ResourceIndicator {
public:
    static void Describe(TypeBuilder<PeopleIndicator>& type);

    /// Shows the current numbers. If they changed and `showPart` is set, also brings the part `showOnChange` of the
    /// heads-up display into view for a few seconds.
    void SetValues(bool showPart);

    void Pulse() override;
    void FinalPulse() override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    std::string showOnChange;

    Subscriptions subscriptions;
};

/// Shows a number of workers against the population, as in "12/40".
class WorkPeopleIndicator final : public ResourceIndicator {
public:
    static void Describe(TypeBuilder<WorkPeopleIndicator>& type);

    void SetValue(double workers) override;
    void Pulse() override;
    void FinalPulse() override;

protected:
    void ColorTweenerOnFinished() override;
};

}  // namespace Tolvar::SDK

/*
 * Keeps two indicators up to date: the population against its limit, and the workers against the
 * population. The first listens to the player and the population, and SetValues compares the new
 * numbers with the slider before it touches anything. On a real change it can bring up a part of
 * the interface for a few seconds, with a delayed reset queued under this object. Both indicators
 * tint their label and leave the pulsing itself to the base class.
 */
#include "hud/display/PeopleIndicator.h"

#include <cmath>

#include "core/runtime/Delay.h"
#include "engine/canvas/Label.h"
#include "engine/text/NumberText.h"
#include "entities/population/Population.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/sliders/UIValueSlider.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

constexpr float FinalPulseSeconds = 0.3f;

void Tint(const Ref<Label>& label, Color color) {
    if (label) GUIItem::ExtendedChangeColor(color, *label);
}

}  // namespace

void PeopleIndicator::Describe(TypeBuilder<PeopleIndicator>& type) {
    type.Name("PeopleIndicator").Base<ResourceIndicator>().Field("showOnChange", &PeopleIndicator::showOnChange);
}

void PeopleIndicator::OnCreate() {
    ResourceIndicator::OnCreate();
    subscriptions.Add(Player::OnLoaded, this, [this](Player& player) {
        if (player.IsCurrent()) SetValues(false);
    });
    subscriptions.Add(Population::OnValuesGlobalChanged, this, [this](Population& population) {
        // Changes that arrive before the player is loaded update the slider without bringing up
        // the indicator.
        if (population.GetPlayer()->IsCurrent()) SetValues(population.GetPlayer()->Loaded());
    });
    // Shows the values that exist already, since the listeners only report later changes.
    SetValues(false);
}

void PeopleIndicator::OnDestroy() {
    subscriptions.Clear();
    // If the delayed reset was still waiting, it is carried out now, or the interface would stay
    // as UIShow left it.
    if (Delay::RemoveQueue(this)) GUIManager::UIReset(this);
}

void PeopleIndicator::SetValues(bool showPart) {
    constexpr int ShownSeconds = 5;
    const Ref<Population> population = Population::Current();
    if (!population || !slider) return;
    const double people = population->Value(), limit = population->Limit();
    // Differences below one half in both numbers count as no change: 120.3 against 120 returns
    // here, 121 against 120 goes on. Repeated events therefore don't bring the indicator up again.
    if (std::abs(slider->RealValue() - people) < 0.5 && std::abs(slider->MaxValue() - limit) < 0.5) return;
    if (showPart && !showOnChange.empty()) {
        GUIManager::UIShow(this, {showOnChange});
        Delay::CallInQueueLate(Action<>(this, [this] { GUIManager::UIReset(this); }), this, ShownSeconds,
                               Delay::Defaults());
    }
    // A loss is shown at once, so 40 to 35 jumps. A gain, or a change of the limit alone, goes
    // through Set.
    if (people < slider->RealValue()) {
        slider->SetInstant(people, limit);
    } else {
        slider->Set(people, limit);
    }
}

void PeopleIndicator::Pulse() {
    Tint(label, FontColorSettings::GoodColor());
    ResourceIndicator::Pulse();
}

void PeopleIndicator::FinalPulse() { ResourceIndicator::FinalPulse(FinalPulseSeconds); }

void WorkPeopleIndicator::Describe(TypeBuilder<WorkPeopleIndicator>& type) {
    type.Name("WorkPeopleIndicator").Base<ResourceIndicator>();
}

void WorkPeopleIndicator::SetValue(double workers) {
    ResourceIndicator::SetValue(workers);
    // Written after the base call so that this text is the one that stays. With 12 workers and a
    // population of 40 it reads 12/40.
    if (label) label->SetText(NumberText(workers).ToString() + "/" + std::to_string(Population::GetValue()));
}

void WorkPeopleIndicator::Pulse() {
    Tint(label, FontColorSettings::BadColor());
    ResourceIndicator::Pulse();
}

void WorkPeopleIndicator::FinalPulse() {
    Tint(label, FontColorSettings::BadColor());
    ResourceIndicator::FinalPulse(FinalPulseSeconds);
}

void WorkPeopleIndicator::ColorTweenerOnFinished() {
    // Takes back the tint of the pulses once the colour animation has ended.
    Tint(label, White);
    ResourceIndicator::ColorTweenerOnFinished();
}

}  // namespace Tolvar::SDK

/*
 * Counts down an airport's flight, and lets the player end it early or upgrade the airport. Open
 * fills the labels, then hooks up the buttons and the clock. From then on each tick moves the
 * slider, until no time is left and the window closes. Refresh redraws what depends on the level,
 * both on opening and as the callback of an upgrade.
 */
#include "town/transport/UIAirplane.h"

#include <fmt/format.h>

#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/sliders/UITimeSlider.h"
#include "orders/windows/UIOrderDetailPanel.h"
#include "player/effects/EffectData.h"
#include "town/transport/EntityAirport.h"

namespace Tolvar::SDK {

void UIAirplane::Describe(TypeBuilder<UIAirplane>& type) {
    type.Name("UIAirplane")
        .Base<EntityWindowBase>()
        .Field("levelText", &UIAirplane::levelText)
        .Field("countText", &UIAirplane::countText)
        .Field("upgradeButton", &UIAirplane::upgradeButton)
        .Field("speedUpButton", &UIAirplane::speedUpButton)
        .Field("closeButton", &UIAirplane::closeButton)
        .Field("slider", &UIAirplane::slider)
        .Field("speedUpPrice", &UIAirplane::speedUpPrice)
        .Field("levelTag", &UIAirplane::levelTag)
        .Field("upgradeTag", &UIAirplane::upgradeTag)
        .Field("touristCountTag", &UIAirplane::touristCountTag)
        .Field("effectSpeedUp", &UIAirplane::effectSpeedUp);
}

bool UIAirplane::Open(const Ref<EntityBase>& entity) {
    auto* const airport = dynamic_cast<EntityAirport*>(entity.Get());
    // The base class opens last, so a wrong entity or a window that is already open changes
    // nothing and adds no second set of subscriptions.
    if (airport == nullptr || IsOpened() || !EntityWindowBase::Open(entity)) return false;
    entityAirport = airport;
    Refresh();
    speedUpPrice->SetText(
        DeliverySpeedUpLabel(airport->SecondsTillArrival(), EffectDatabase::GetEntryByName(effectSpeedUp)));
    subscriptions.Add<&UIAirplane::SpeedUp>(speedUpButton->OnClick, this);
    subscriptions.Add(upgradeButton->OnClick, this, [this] {
        if (entityAirport) entityAirport->Upgrade(Bind<&UIAirplane::Refresh>(this));
    });
    if (closeButton) subscriptions.Add(closeButton->OnClick, this, [this] { Close(); });
    subscriptions.Add<&UIAirplane::UpdateProgress>(Clocks::OnTick, this);
    // Fills the slider before the first tick. If the flight is already over, this closes the
    // window again.
    UpdateProgress();
    return true;
}

void UIAirplane::Refresh() {
    if (!entityAirport) return;
    // Levels count from zero, so level 0 is shown as 1.
    levelText->SetText(fmt::format("{} {}", entityAirport->Level() + 1, Language::Get(levelTag)));
    countText->SetText(Language::Get(touristCountTag, {std::to_string(entityAirport->GetCapacity())}));
    upgradeButton->GetObject().SetActive(entityAirport->CanUpgrade());
}

void UIAirplane::UpdateProgress() {
    // A missing airport counts as a finished flight, which closes the window.
    const int seconds = entityAirport ? entityAirport->SecondsTillArrival() : 0;
    if (seconds > 0) return slider->SetInstant(seconds, entityAirport->Cooldown());
    Close();
}

void UIAirplane::SpeedUp() {
    Close();
    // The effect is looked up at the click, so one that has ended since the window opened no
    // longer makes this free. An unknown effect name also means paying with gems.
    const Ref<EffectData> free = EffectDatabase::GetEntryByName(effectSpeedUp);
    using enum EntityAirport::Cost;
    if (entityAirport) entityAirport->TrySpeedUp(free && free->IsActive() ? Free : Gems);
}

}  // namespace Tolvar::SDK

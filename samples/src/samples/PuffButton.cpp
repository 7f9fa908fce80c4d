/*
 * Counts taps and shows the value that an expression derives from the count. While the component
 * is enabled, it is subscribed to the profile's serialization, which reads the count through one
 * callback and restores it through the other. Both a restored count and a new tap go through
 * ShowPay.
 */
#include "samples/PuffButton.h"

#include "core/data/NumberShortener.h"
#include "core/runtime/Effects.h"
#include "player/profile/PlayerData.h"

namespace Samples {

// Saved counts are found under this key, so renaming it would lose them.
static constexpr const char* SaveKey = "taps";

void PuffButton::Describe(TypeBuilder<PuffButton>& type) {
    type.Base<Component>()
        .Field("counter", &PuffButton::counter)
        .Field("place", &PuffButton::place)
        .Field("effect", &PuffButton::effect)
        .Field("shown", &PuffButton::shown)
        .Field("taps", &PuffButton::taps)
        .Operation("Puff", &PuffButton::Puff);
}

void PuffButton::OnEnable() {
    Tolvar::SDK::PlayerData::SerializationSubscribe(SaveKey,
                                                    {this, [this](const Tolvar::SDK::Player&) { return Value(taps); }},
                                                    {this, [this](const Tolvar::SDK::Player&, const Value& saved) {
                                                         taps = saved.To<int>();
                                                         // Without this, the label would keep the value from
                                                         // before the load.
                                                         ShowPay();
                                                     }});
}

void PuffButton::OnDisable() { Tolvar::SDK::PlayerData::SerializationUnsubscribe(SaveKey); }

void PuffButton::ShowPay() {
    // The expression refers to the count as TAPS; by default it is just that, so 3 taps show 3.
    const double pay = shown.Evaluate({{"TAPS", static_cast<double>(taps)}});
    if (counter) counter->SetText(Tolvar::SDK::ToStringShortened(pay));
}

void PuffButton::Puff() {
    ++taps;
    ShowPay();
    if (place) Tolvar::SDK::Effects::Play(place->Position(), effect);
}

}  // namespace Samples

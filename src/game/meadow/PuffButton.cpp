/*
 * Each call of Puff raises the tap count, evaluates an expression with it as TAPS, and shows the
 * shortened result on the label, if there is one. With the default expression, the third tap shows
 * 3.
 */
#include "game/meadow/PuffButton.h"

#include "core/data/NumberShortener.h"
#include "engine/sound/Voice.h"

namespace Game {

void PuffButton::Describe(TypeBuilder<PuffButton>& type) {
    type.Base<Component>()
        .Field("counter", &PuffButton::counter)
        .Field("puff", &PuffButton::puff)
        .Field("sound", &PuffButton::sound)
        .Field("shown", &PuffButton::shown)
        .Field("taps", &PuffButton::taps)
        .Operation("Puff", &PuffButton::Puff);
}

void PuffButton::Puff() {
    ++taps;
    const double pay = shown.Evaluate({{"TAPS", static_cast<double>(taps)}});
    if (counter) counter->SetText(Tolvar::SDK::ToStringShortened(pay));
    if (puff) puff->Emit(12);
    Voice().PlayOnce(sound);
}

}  // namespace Game

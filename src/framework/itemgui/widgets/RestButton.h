#pragma once

#include "core/runtime/Delay.h"
#include "engine/canvas/widgets/Button.h"

namespace Tolvar::SDK {

/// Makes a button unusable for half a second. Call it when a click has made the button offer something else, so that a
/// double click doesn't pay for that too.
inline void RestButton(const Ref<Button>& button) {
    constexpr double Seconds = 0.5;
    button->SetUsable(false);
    Delay::CallIn(Action<>(button.Get(), [button] { button->SetUsable(true); }), Seconds, button);
}

}  // namespace Tolvar::SDK

#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Forwards named events from animation clips to listeners.
class AnimatorEventReciever final : public Component {
public:
    static void Describe(TypeBuilder<AnimatorEventReciever>& type);

    Event<const std::string&> onEvent;

    void MakeEvent(const std::string& eventName) { onEvent.Raise(eventName); }
};

}  // namespace Tolvar::SDK

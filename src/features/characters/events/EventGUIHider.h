#pragma once

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Changes which parts of the heads-up display are shown while a map event blocks the input.
class EventGUIHider final : public Component {
public:
    static void Describe(TypeBuilder<EventGUIHider>& type);

    /// Returns the caption of `parts` for editing tools.
    const char* PartsLabel() const { return hide ? "Parts Remained" : "Parts Hidden"; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void Check();

    bool hide = true;                // If false, the parts are shown instead.
    std::vector<std::string> parts;  // the parts that are left alone
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK

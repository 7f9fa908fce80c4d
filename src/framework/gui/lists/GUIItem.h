#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

/// One thing in a list: a row, a card, a tab. The list makes it from its template and uses it again and again, so
/// whoever takes one out of a list fills it with `Init`.
class GUIItem : public Component {
public:
    static void Describe(TypeBuilder<GUIItem>& type);

    Event<GUIItem&> OnInit, OnDeInit;

    /// Its place in the list, as it was last asked for.
    int index = 0;
    bool IsInitialized() const { return isInitialized; }

    /// Heirs have an Init of their own, with what they show, that begins with this one.
    virtual void Init();
    /// The list has no more use for it now.
    virtual void Deinit();

protected:
    /// Colours a text; its outline and shadow get the colour that goes with it. See FontColorSettings.
    static void ExtendedChangeColor(Color color, Label& text);
    void PlaySoundOnAppear() const;

    bool isInitialized = false;

private:
    std::string soundOnAppear;
};

}  // namespace Tolvar::SDK

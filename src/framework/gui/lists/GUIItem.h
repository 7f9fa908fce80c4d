#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Engine {
class Graphic;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

/// An element of a GUIList, such as a row, card or tab. Lists reuse their items, so call `Init` on every item that you
/// get from a list.
class GUIItem : public Component {
public:
    static void Describe(TypeBuilder<GUIItem>& type);

    Event<GUIItem&> OnInit, OnDeInit;

    /// The list position at which the item was last requested.
    int index = 0;
    bool IsInitialized() const { return isInitialized; }

    /// Subclasses add an Init overload that takes their data and calls this one first.
    virtual void Init();
    /// Called when the list frees the item.
    virtual void Deinit();

    /// Sets a graphic's colour, and gives its outline and shadow the matching colour from FontColorSettings.
    static void ExtendedChangeColor(Color color, Graphic& text);

protected:
    void PlaySoundOnAppear() const;

    bool isInitialized = false;

private:
    std::string soundOnAppear;
};

}  // namespace Tolvar::SDK

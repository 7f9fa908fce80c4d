#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/objects/Shared.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

/// Something that a dialog shows as a picture with a text.
class ILabeledIcon : public Counted {
public:
    virtual Ref<Sprite> Icon() const = 0;
    virtual std::string Label() const = 0;
};

/// Requests toasts and dialogs through events. Requests without a listener are dropped.
class Messages {
public:
    struct Dialog {
        std::string title;
        Action<int> onResult;  // gets the index of the button that was pressed
        std::string message;
        std::vector<Shared<ILabeledIcon>> icons;
        std::vector<std::string> buttons;
    };

    static StaticEvent<const std::string&, float> OnMessageShowRequested;
    static StaticEvent<> OnMessageHideRequested;
    /// The second argument is true if the dialog should be queued behind open windows.
    static StaticEvent<const Dialog&, bool> OnDialogRequested;

    static void Show(const std::string& message, float seconds = 1) { OnMessageShowRequested.Raise(message, seconds); }
    static void Hide() { OnMessageHideRequested.Raise(); }
    static void ShowDialog(const Dialog& dialog) { OnDialogRequested.Raise(dialog, false); }
    static void ShowDialogQueued(const Dialog& dialog) { OnDialogRequested.Raise(dialog, true); }
};

}  // namespace Tolvar::SDK

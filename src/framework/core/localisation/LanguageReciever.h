#pragma once

#include "core/localisation/LanguageCode.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// The base of components that are notified of language changes while they are enabled.
class LanguageReciever : public Component {
public:
    /// Raised after all components were notified, for other listeners.
    static StaticEvent<LanguageCode> OnLanguageChanged;
    /// Notifies all enabled components, then raises OnLanguageChanged.
    static void OnChangedLanguage(LanguageCode code);

    /// Applies the language. Subclasses that override OnEnable or OnDisable must call the base first.
    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void ChangedLanguage(LanguageCode code) = 0;

private:
    static StaticEvent<LanguageCode> Existing;
};

}  // namespace Tolvar::SDK

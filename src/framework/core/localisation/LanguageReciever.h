#pragma once

#include "core/localisation/LanguageCode.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A component that follows the language while it is on.
class LanguageReciever : public Component {
public:
    /// For those that are no such component. Raised after all of these were told.
    static StaticEvent<LanguageCode> OnLanguageChanged;
    /// Tells everybody.
    static void OnChangedLanguage(LanguageCode code);

    /// Heirs that have their own OnEnable or OnDisable call this one first.
    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void ChangedLanguage(LanguageCode code) = 0;

private:
    static StaticEvent<LanguageCode> Existing;
};

}  // namespace Tolvar::SDK

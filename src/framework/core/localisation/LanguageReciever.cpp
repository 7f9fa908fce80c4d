#include "core/localisation/LanguageReciever.h"

#include "engine/log/Log.h"

namespace Tolvar::SDK {

constinit StaticEvent<LanguageCode> LanguageReciever::OnLanguageChanged;
constinit StaticEvent<LanguageCode> LanguageReciever::Existing;

// One that fails must not leave half of the screen in the old language.
void LanguageReciever::OnChangedLanguage(LanguageCode code) {
    Existing.RaiseAndLog("", code);
    OnLanguageChanged.Raise(code);
}

void LanguageReciever::OnEnable() { Existing.Add<&LanguageReciever::ChangedLanguage>(this); }

void LanguageReciever::OnDisable() { Existing.Remove<&LanguageReciever::ChangedLanguage>(this); }

}  // namespace Tolvar::SDK

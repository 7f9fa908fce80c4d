#pragma once

#include "core/localisation/LanguageReciever.h"
#include "engine/canvas/Label.h"

namespace Game {

using namespace Engine;

/// A button that shows the current language code and switches to the next language.
class LanguageButton final : public Tolvar::SDK::LanguageReciever {
public:
    static void Describe(TypeBuilder<LanguageButton>& type);

    void SwitchToNext();

    void OnEnable() override;

protected:
    void ChangedLanguage(Tolvar::SDK::LanguageCode code) override;

private:
    Ref<Label> label;
};

}  // namespace Game

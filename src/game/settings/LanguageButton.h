#pragma once

#include "core/localisation/LanguageReciever.h"
#include "engine/canvas/Label.h"

namespace Game {

using namespace Engine;

/// Shows the code of the language and goes on to the next one.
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

#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Font;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

/// Keeps texts to a few sizes of each font, so that a screen looks calm.
class FontSizeSettings final : public Component {
public:
    static void Describe(TypeBuilder<FontSizeSettings>& type);

    struct Setting {
        static void Describe(TypeBuilder<Setting>& type);

        Engine::Ref<Engine::Font> Font;  // none: the standard one
        std::vector<int> AllowedSizes;
    };

    static Ref<FontSizeSettings> Instance() { return instance; }
    /// Null when there is none for this font.
    const Setting* GetSettings(const Ref<Engine::Font>& font) const;
    /// Gives a text the nearest size that is allowed; from then on it doesn't shrink by itself.
    void Normalize(Label& text) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    static inline Ref<FontSizeSettings> instance;

    std::vector<Setting> settings;
};

}  // namespace Tolvar::SDK

#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Font;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

/// Restricts each font to a few sizes, so that screens look consistent.
class FontSizeSettings final : public Component {
public:
    static void Describe(TypeBuilder<FontSizeSettings>& type);

    struct Setting {
        static void Describe(TypeBuilder<Setting>& type);

        Engine::Ref<Engine::Font> Font;  // null means the default font
        std::vector<int> AllowedSizes;
    };

    static Ref<FontSizeSettings> Instance() { return instance; }
    /// Returns null if there are no settings for this font.
    const Setting* GetSettings(const Ref<Engine::Font>& font) const;
    /// Sets `text` to the nearest allowed size and turns off its automatic shrinking.
    void Normalize(Label& text) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    static inline Ref<FontSizeSettings> instance;

    std::vector<Setting> settings;
};

}  // namespace Tolvar::SDK

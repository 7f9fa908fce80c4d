/*
 * Gives the rest of the interface its text colours through static getters, which read the shared
 * instance on each call and return a copy. The values below apply to fields that the content
 * doesn't set.
 */
#pragma once

#include "core/config/DataManager.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

/// Text colours with a meaning, such as enough, not enough and warning. Loaded from the content "FontColorSettings".
class FontColorSettings final : public Settings<FontColorSettings> {
public:
    static void Describe(TypeBuilder<FontColorSettings>& type);

    static Color GoodColor() { return Instance().goodColor; }
    static Color GoodOutlineColor() { return Instance().goodOutlineColor; }
    static Color BadColor() { return Instance().badColor; }
    static Color BadOutlineColor() { return Instance().badOutlineColor; }
    static Color StandartColor() { return Instance().standartColor; }
    static Color StandartOutlineColor() { return Instance().standartOutlineColor; }
    static Color WarningColor() { return Instance().warningColor; }

private:
    // Channels run from 0 to 1, so 105 of 255 becomes about 0.41. The float divisor matters: 105 /
    // 255 in whole numbers would be 0.
    Color goodColor{105 / 255.0f, 225 / 255.0f, 55 / 255.0f};
    Color goodOutlineColor{0, 12 / 255.0f, 55 / 255.0f};
    Color badColor{1, 47 / 255.0f, 47 / 255.0f};
    Color badOutlineColor{0, 12 / 255.0f, 55 / 255.0f};
    Color standartColor;
    Color standartOutlineColor{3 / 255.0f, 33 / 255.0f, 33 / 255.0f};
    Color warningColor{239 / 255.0f, 1, 100 / 255.0f};
};

}  // namespace Tolvar::SDK

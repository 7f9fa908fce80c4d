#pragma once

#include "core/localisation/StringLocale.h"
#include "engine/math/Math.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

enum class HintFlags : uint8_t { WideX2, WideX3, Bonus, Alternate, CleanDescription, TimerStopped };
enum class HintDispalyOption { None, Horizontal, Vertical };

/// A button in a hint.
struct ButtonData {
    static void Describe(TypeBuilder<ButtonData>& type);

    std::string text = {};
    Action<> action = {};
    std::string link = {};
    Color color = {};
};

/// The contents of a hint, the small window shown next to something that the player touched.
struct HintData {
    static void Describe(TypeBuilder<HintData>& type);

    Ref<ItemData> targetItem = {};
    StringLocale title = {}, description = {};
    Ref<Sprite> icon = {};
    ItemList items = {};
    std::vector<ButtonData> buttons = {};
    std::vector<HintFlags> flags = {};
    Action<int64_t()> timer = {};
    std::string timerDescription = {};
    ItemList purchasePrice = {};
    Action<> purchaseAction = {};
    HintDispalyOption forceViewType = HintDispalyOption::None;
};

}  // namespace Tolvar::SDK

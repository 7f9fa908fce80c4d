/*
 * Registers the fields of hints and their buttons by name in the type description.
 */
#include "gui/windows/HintData.h"

#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

// `action` is not registered, so the description of a button covers just its text, link and color.
void ButtonData::Describe(TypeBuilder<ButtonData>& type) {
    type.Field("text", &ButtonData::text).Field("link", &ButtonData::link).Field("color", &ButtonData::color);
}

// `timer`, `purchasePrice` and `purchaseAction` are not registered.
void HintData::Describe(TypeBuilder<HintData>& type) {
    type.Field("targetItem", &HintData::targetItem)
        .Field("title", &HintData::title)
        .Field("description", &HintData::description)
        .Field("icon", &HintData::icon)
        .Field("items", &HintData::items)
        .Field("buttons", &HintData::buttons)
        .Field("flags", &HintData::flags)
        .Field("timerDescription", &HintData::timerDescription)
        .Field("forceViewType", &HintData::forceViewType);
}

}  // namespace Tolvar::SDK

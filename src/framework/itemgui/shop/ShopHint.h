#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
class Rect;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityData;
class GUIList;

/// A pop-up next to a shop row that lists what the building produces.
class ShopHint final : public Component {
public:
    static void Describe(TypeBuilder<ShopHint>& type);

    /// Shows the hint for `kind` next to `row`, or hides it if it already shows `kind`.
    void Init(const Ref<EntityData>& kind, const SceneObject& row);
    void Hide();

    void OnUpdate() override;

private:
    void SetPosition(const SceneObject& row) const;

    Ref<GUIList> descriptionItems;
    Ref<Label> hintName;
    Ref<SceneObject> produceText;
    Ref<Rect> hintTransform;  // A child rectangle that is shifted vertically to stay on the screen.
    float cursorOffset = 8;
    Vec2 pivotBounds{0, 1};

    Ref<EntityData> currentShown;
    double openTime = 0;
};

}  // namespace Tolvar::SDK

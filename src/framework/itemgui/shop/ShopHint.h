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

/// Tells beside a row of the shop what a building makes.
class ShopHint final : public Component {
public:
    static void Describe(TypeBuilder<ShopHint>& type);

    /// Beside a row. Hides it when it shows this one already.
    void Init(const Ref<EntityData>& kind, const SceneObject& row);
    void Hide();

    void OnUpdate() override;

private:
    void SetPosition(const SceneObject& row) const;

    Ref<GUIList> descriptionItems;
    Ref<Label> hintName;
    Ref<SceneObject> produceText;
    Ref<Rect> hintTransform;  // of a child, which lies higher or lower beside the row so that the screen holds it
    float cursorOffset = 8;
    Vec2 pivotBounds{0, 1};

    Ref<EntityData> currentShown;
    double openTime = 0;
};

}  // namespace Tolvar::SDK

#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Image;
class Label;
class Rect;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityData;
class ComponentPopulationsData;
class GUIList;
class ModeSwitcher;

/// A pop-up next to a shop row that lists what the building produces, or what it adds to the population.
class ShopHint final : public Component {
public:
    static void Describe(TypeBuilder<ShopHint>& type);

    /// Shows the hint for `kind` next to `row`, or hides it if it already shows `kind`.
    void Init(const Ref<EntityData>& kind, const SceneObject& row);
    void Hide();

    void OnUpdate() override;

private:
    void ShowPopulation(const EntityData& kind, const Ref<ComponentPopulationsData>& data) const;
    void SetPosition(const SceneObject& row) const;

    Ref<GUIList> descriptionItems;
    Ref<Label> hintName;
    Ref<SceneObject> produceText;
    // The parts that describe the population are optional.
    Ref<SceneObject> iconContainer;
    Ref<Image> icon;
    Ref<Label> hintDescription, populationDeltaCount;
    Ref<ModeSwitcher> populationContainer;  // Mode 0 shows the people added, and mode 1 the limit raised.
    std::string populationDeltaPattern = "+{0}";
    Ref<Rect> hintTransform;  // A child rectangle that is shifted vertically to stay on the screen.
    float cursorOffset = 8;
    Vec2 pivotBounds{0, 1};

    Ref<EntityData> currentShown;
    double openTime = 0;
};

}  // namespace Tolvar::SDK

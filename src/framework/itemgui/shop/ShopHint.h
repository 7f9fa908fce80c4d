#pragma once

#include "core/Core.h"
#include "core/localisation/StringLocale.h"
#include "engine/scene/Component.h"

namespace Engine {
class Button;
class Image;
class Label;
class Rect;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityData;
class GUIList;
class ModeSwitcher;
struct EntityExplanation;

/// A pop-up next to a shop row that lists what the building produces, or what it adds to the population.
/// For an animal it names the yard, and for a yard the animal.
class ShopHint final : public Component {
public:
    static void Describe(TypeBuilder<ShopHint>& type);

    /// Shows the hint for `kind`, or hides it if it already shows `kind`.
    void Init(const Ref<EntityData>& kind);
    void Hide();
    /// Hides the hint and switches the shop to the tab that lists `kind`.
    void HideAndShow(Ref<EntityData> kind);

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { currentShown = nullptr; }

private:
    void ShowPopulation(const EntityExplanation& about, const Ref<Sprite>& picture) const;
    void StayOnScreen() const;

    Ref<GUIList> descriptionItems;
    Ref<Label> hintName;
    Ref<SceneObject> produceText;
    Ref<Button> showRelated;  // Optional. It leads from an animal to its yard, and back.
    StringLocale animalLink, yardLink;
    // The parts that describe the population are optional.
    Ref<SceneObject> iconContainer;
    Ref<Image> icon;
    Ref<Label> hintDescription, populationDeltaCount;
    Ref<ModeSwitcher> populationContainer;  // Mode 0 shows the people added, and mode 1 the limit raised.
    std::string populationDeltaPattern = "+{0}";
    Ref<Rect> hintTransform;  // A child rectangle that is shifted vertically to stay on the screen.
    float cursorOffset = 8;
    Vec2 pivotBounds{0, 1};

    Ref<EntityData> currentShown, related;
    double openTime = 0;
};

}  // namespace Tolvar::SDK

#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class ComponentData;
class EntityBase;
class WindowBase;

/// Marks a speed-up button, so that tutorials can find the one on the screen and learn which entities it affects.
class UISpeedUpButton final : public Component {
public:
    static void Describe(TypeBuilder<UISpeedUpButton>& type);

    /// OnShow is raised 0.1 seconds after a button has appeared, and OnHide as soon as one disappears.
    static StaticEvent<> OnShow, OnHide;

    /// Returns the button that appeared last. Unless `isMain` is set, secondary buttons take precedence.
    static Ref<UISpeedUpButton> Current(bool isMain);
    /// Returns whether the current button affects any of the entities.
    static bool GotTarget(bool isMain, const std::vector<Ref<EntityBase>>& entities);
    static bool GotTarget(bool isMain, const std::vector<Ref<ComponentData>>& components);

    /// Returns the targets of the outermost open window around the button that has any.
    std::vector<Ref<EntityBase>> GetTargets() const;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    std::vector<Ref<UISpeedUpButton>>& Registry() const { return isSecondary ? secondaryVisible : mainVisible; }
    static Routine<> AnnounceSoon();

    static constinit std::vector<Ref<UISpeedUpButton>> mainVisible, secondaryVisible;

    bool isSecondary = false;
    std::vector<Ref<WindowBase>> targetWindows;  // the nearest first
};

}  // namespace Tolvar::SDK

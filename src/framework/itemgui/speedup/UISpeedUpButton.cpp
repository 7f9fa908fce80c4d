/*
 * Keeps the enabled buttons in two static lists, main and secondary, with the newest at the back.
 * A button joins its list in OnEnable and leaves it in OnDisable, and Current reads the back of a
 * list. GotTarget then asks the windows around that button, collected in OnCreate, for their
 * entities and compares them with the given ones.
 */
#include "itemgui/speedup/UISpeedUpButton.h"

#include <algorithm>
#include <ranges>

#include "entities/base/EntityBase.h"
#include "entities/components/ComponentController.h"
#include "gui/windows/WindowBase.h"
#include "itemgui/speedup/ITargetedWindow.h"

namespace Tolvar::SDK {

constinit StaticEvent<> UISpeedUpButton::OnShow, UISpeedUpButton::OnHide;
constinit std::vector<Ref<UISpeedUpButton>> UISpeedUpButton::mainVisible, UISpeedUpButton::secondaryVisible;

void UISpeedUpButton::Describe(TypeBuilder<UISpeedUpButton>& type) {
    type.Name("UISpeedUpButton").Base<Component>().Field("IsSecondary", &UISpeedUpButton::isSecondary);
}

void UISpeedUpButton::OnCreate() {
    for (Ref<SceneObject> object = &GetObject(); object; object = object->Parent()) {
        for (const Ref<WindowBase>& window : object->FindAll<WindowBase>()) targetWindows.push_back(window);
    }
}

void UISpeedUpButton::OnEnable() {
    Registry().emplace_back(this);
    Start(AnnounceSoon());
}

Routine<> UISpeedUpButton::AnnounceSoon() {
    co_await Seconds(0.1);
    OnShow.Raise();
}

void UISpeedUpButton::OnDisable() {
    // Registry picks the list by `isSecondary`, so that flag must not change while the button is
    // enabled, or the entry would stay behind in the other list.
    std::erase(Registry(), Ref(this));
    OnHide.Raise();
}

Ref<UISpeedUpButton> UISpeedUpButton::Current(bool isMain) {
    // With no secondary button enabled, a call without `isMain` falls back to the main list.
    if (!isMain && !secondaryVisible.empty()) return secondaryVisible.back();
    return mainVisible.empty() ? nullptr : mainVisible.back();
}

std::vector<Ref<EntityBase>> UISpeedUpButton::GetTargets() const {
    for (const Ref<WindowBase>& window : targetWindows | std::views::reverse) {
        const auto* targeted = dynamic_cast<const ITargetedWindow*>(window.Get());
        // Closed windows and those without targets are passed over, so the next window further in
        // is asked.
        if (targeted == nullptr || !window->IsOpened()) continue;
        if (std::vector<Ref<EntityBase>> targets = targeted->GetTargets(); !targets.empty()) return targets;
    }
    return {};
}

bool UISpeedUpButton::GotTarget(bool isMain, const std::vector<Ref<EntityBase>>& entities) {
    const Ref<UISpeedUpButton> button = Current(isMain);
    return button && std::ranges::find_first_of(entities, button->GetTargets()) != entities.end();
}

bool UISpeedUpButton::GotTarget(bool isMain, const std::vector<Ref<ComponentData>>& components) {
    std::vector<Ref<EntityBase>> entities;
    for (const Ref<ComponentData>& component : components) {
        if (component) entities.push_back(component->Entity());
    }
    return GotTarget(isMain, entities);
}

}  // namespace Tolvar::SDK

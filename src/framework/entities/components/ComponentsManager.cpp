/*
 * Creates one controller for each concrete `ComponentController` subclass and finds it by exact
 * type or by short name. Both lookups go through GetComponents, which builds the list on first
 * access, so callers need no separate set-up step.
 */
#include "entities/components/ComponentsManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Assets.h"

namespace Tolvar::SDK {

namespace {

/// Stored as an asset, so that it is released with the other assets at shutdown.
class Controllers final : public Asset {
public:
    static void Describe(TypeBuilder<Controllers>& type) { type.Base<Asset>(); }

    Controllers() {
        // The subclasses come from the type registry, so a newly registered kind is picked up
        // without a change here.
        for (const Type* kind : Type::Of<ComponentController>().ConcreteHeirs()) {
            all.emplace_back(static_cast<ComponentController*>(kind->MakeCounted().Get()));
        }
    }

    std::vector<Shared<ComponentController>> all;
};

}  // namespace

const std::vector<Shared<ComponentController>>& ComponentsManager::GetComponents() {
    static constinit Ref<Controllers> controllers;
    // Assets owns the list and the static is a mere reference to it, so a new list is built
    // whenever that reference is empty.
    if (!controllers) controllers = &Assets::Add("ComponentsManager", MakeOwned<Controllers>());
    return controllers->all;
}

ComponentController& ComponentsManager::GetComponent(const Type& type) {
    for (const Shared<ComponentController>& controller : GetComponents()) {
        // Compares exact types: asking for a base class doesn't find a controller derived from it
        // and ends in the exception below.
        if (&Type::Of(*controller) == &type) return *controller;
    }
    throw std::logic_error(fmt::format("{} is no registered kind of component", type.Name()));
}

ComponentController* ComponentsManager::Find(std::string_view nameShort) {
    const auto& all = GetComponents();
    const auto found = std::ranges::find(all, nameShort, [](const auto& each) { return each->NameShort(); });
    return found != all.end() ? found->Get() : nullptr;
}

}  // namespace Tolvar::SDK

#pragma once

#include "engine/scene/Component.h"
#include "entities/base/EntityState.h"
#include "entities/views/IEntityView.h"

namespace Tolvar::SDK {

class ModeSwitcher;

/// Shows an entity's state through a mode switcher whose modes are named after the states, such as "PRODUCE".
class EntityStateViewController final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityStateViewController>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    bool ErrorModeSwitcher() const { return !_modeSwitcher; }

private:
    void OnStateChange(EntityBase& entity, EntityState state);

    Ref<ModeSwitcher> _modeSwitcher;
    bool useDefaultMode = true;  // a state without a mode of its name selects mode 0
    Ref<EntityBase> owner;
};

}  // namespace Tolvar::SDK

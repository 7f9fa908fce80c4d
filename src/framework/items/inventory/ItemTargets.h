#pragma once

#include "engine/events/Event.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

class ItemData;

/// Supplies the items that the player needs next, for example to furnish a room.
class AbstractTargetsSetter : public Component {
public:
    static void Describe(TypeBuilder<AbstractTargetsSetter>& type);

    Event<> OnTargetsChanged;

    virtual void Init() = 0;
    virtual void DeInit() = 0;
    virtual bool Contains(const ItemData& data) const = 0;
    /// Recomputes the target items.
    virtual void Refresh() = 0;
};

/// Knows which items the player needs next. The shipped game never asks for them.
class ItemTargets final : public PlayerStored<ItemTargets> {
public:
    static constexpr const char* NameShort = "IT";
    static constexpr const char* NameFull = "Targets";
    static void Describe(TypeBuilder<ItemTargets>& type);

    Event<> OnTargetsChangedEvent;

    bool Contains(const ItemData& data) const { return static_cast<bool>(FindSetter(data)); }
    /// Returns the first setter that has this item as a target.
    Ref<AbstractTargetsSetter> FindSetter(const ItemData& data) const;

    void OnActivated() override;
    void OnDeactivated() override;
    Shared<JsonObject> Serialize() const override { return MakeShared<JsonObject>(); }

private:
    void NoteChange() { OnTargetsChangedEvent.Raise(); }

    std::vector<Ref<AbstractTargetsSetter>> targetsSetters;
};

}  // namespace Tolvar::SDK

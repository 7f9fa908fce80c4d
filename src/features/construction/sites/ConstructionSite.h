#pragma once

#include "construction/sites/IConstructionSite.h"
#include "core/data/ISerializable.h"
#include "engine/graphs/GraphTask.h"

namespace Tolvar::SDK {

/// A construction site on the object of a map event. The event's graph opens the window and completes the build, and
/// the site is saved together with the event.
class ConstructionSite final : public Component, public IConstructionSite, public ISerializable<> {
public:
    static void Describe(TypeBuilder<ConstructionSite>& type);

    Ref<Sprite> Icon() const override { return icon; }
    Ref<SceneObject> ViewGameObject() const override { return &GetObject(); }
    std::string Title() const override { return title; }
    std::string Description() const override;
    int UpgradeLevel() const override { return 1; }

    /// Lets the player deliver items, or shows the remaining time if the build is running.
    void OpenWindow();
    /// Pays the rewards of a build whose time is over, and marks the site as repaired. Otherwise it does nothing.
    void Complete();
    /// A repaired site is no longer under construction and takes no deliveries.
    void SetRepaired(bool value);

    /// Saves the deposits and the end time, but not whether the site is repaired.
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    void OnFilled() override { UseDesignedItems(); }

private:
    std::string SpeedUpTag() const override { return "construct"; }

    Ref<Sprite> icon;
    std::string title;
};

/// A graph condition that holds while the `ConstructionSite` on its agent has a build whose time is over.
class ConstructionSiteIsReady final : public ConditionTask {
    bool OnCheck() override;
};

}  // namespace Tolvar::SDK

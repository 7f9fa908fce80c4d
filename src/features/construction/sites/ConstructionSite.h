#pragma once

#include "construction/sites/IConstructionSite.h"
#include "core/data/ISerializable.h"

namespace Tolvar::SDK {

/// A construction site on a scene object. The object's own scripts decide what happens when the build is over, and
/// save the site together with the object.
class ConstructionSite final : public Component, public IConstructionSite, public ISerializable<> {
public:
    static void Describe(TypeBuilder<ConstructionSite>& type);

    Ref<Sprite> Icon() const override { return icon; }
    Ref<SceneObject> ViewGameObject() const override { return &GetObject(); }
    std::string Title() const override { return title; }
    std::string Description() const override;
    int UpgradeLevel() const override { return 1; }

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

}  // namespace Tolvar::SDK

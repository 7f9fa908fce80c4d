#pragma once

#include "core/data/StringHashed.h"
#include "gathering/collectables/UIToolPanel.h"

namespace Tolvar::SDK {

class EntityPlant;

/// The panel of plants. It offers the basket for ripe fruit, and the tool and the fertiliser for a dead plant. For a
/// growing plant it hands over to the progress panel.
class UIPlantsInterface final : public UIToolPanel {
public:
    static void Describe(TypeBuilder<UIPlantsInterface>& type);

private:
    void OnOpen() override;
    void SetTargets(const Ref<EntityBase>& entity) override;
    void SetUIInfo(FeedUIResult& info) override;
    FeedUIResult::CustomSettings GetCustomData(FeedUIResult::CustomSettings custom, int recipeId) const override;
    bool DragHandle(SceneObject& object, int recipeId) override;
    void DragHandleEmpty() override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;

    Ref<EntityPlant> Opened() const;
    bool IsFertilizer(int itemId) const;
    bool Harvest(EntityPlant& plant, const SceneObject& object);
    bool Treat(EntityPlant& plant, int toolId);
    static bool Revive(EntityCollectable& plant);
    void ForgetHarvested();

    // Read from the data file.
    std::vector<StringHashed> possibleTargets;  // The categories that one sweep can reach; by default, one record.
    Ref<ItemData> fertilizeBonus;

    bool offersTools = false;
    uint32_t itemGroup = 0;                         // The basket takes fruit that has one of these tags.
    Ref<EntityPlant> lastCollect;                   // The plant that the basket is over.
    std::vector<Ref<EntityPlant>> lastCollectList;  // The plants that the basket has only just harvested.
};

}  // namespace Tolvar::SDK

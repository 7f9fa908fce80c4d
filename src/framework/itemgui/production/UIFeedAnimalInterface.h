#pragma once

#include "itemgui/production/UIFeedBase.h"

namespace Tolvar::SDK {

/// The panel of a yard. The player drags feed over its hungry animals, and the basket over those that are ready.
class UIFeedAnimalInterface final : public UIFeedBase {
public:
    static void Describe(TypeBuilder<UIFeedAnimalInterface>& type);

private:
    void SetTargets(const Ref<EntityBase>& entity) override;
    void SetUIInfo(FeedUIResult& info) override;
    bool DragHandle(SceneObject& object, int recipeId) override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;
    void OnProduceBegin(const JobStart&) override;
    void OnProduceEnd(ComponentJobQueueData&, EntityJob&) override;

    // These return true if the animal was served.
    bool OnRecieptEnter(int recipeId, EntityBase& animal);
    bool OnBasketEnter(EntityBase& animal);
};

}  // namespace Tolvar::SDK

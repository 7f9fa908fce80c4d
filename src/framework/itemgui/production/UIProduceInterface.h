#pragma once

#include "core/data/StringHashed.h"
#include "itemgui/production/UIFeedBase.h"

namespace Tolvar::SDK {

/// The production panel, mainly for fields. It offers recipes for an idle producer and a basket for one with finished
/// products; the player can drag either across all similar producers. For a working producer it shows the remaining
/// time.
class UIProduceInterface : public UIFeedBase {
public:
    static void Describe(TypeBuilder<UIProduceInterface>& type);

    enum class ProduceMode { Timer, Collect, BeginJob };

protected:
    void SetTargets(const Ref<EntityBase>& entity) override;
    void SetUIInfo(FeedUIResult& info) override;
    bool DragHandle(SceneObject& object, int recipeId) override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;

private:
    bool IsMassSelected(int32_t category) const;
    bool TryBegin(EntityProducer& producer, int recipeId);
    bool ShowNext();
    bool IsNext(const EntityBase& entity) const;

    std::vector<StringHashed> massSelectCategories;  // Categories whose progress is shown as a group.
    ProduceMode produceMode = ProduceMode::Timer;
};

}  // namespace Tolvar::SDK

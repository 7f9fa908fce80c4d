#pragma once

#include "core/data/StringHashed.h"
#include "itemgui/production/UIFeedBase.h"

namespace Tolvar::SDK {

/// The panel of producers, above all of fields. One that is idle offers its recipes, one with something ready a basket:
/// the finger takes them over all others of the kind. One that works shows how long it takes.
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

    std::vector<StringHashed> massSelectCategories;  // whose progress is shown together
    ProduceMode produceMode = ProduceMode::Timer;
};

}  // namespace Tolvar::SDK

#pragma once

#include "itemgui/production/UIProduceInterface.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class TaskPanel;

/// A factory's window, with its recipes and its queue. Dropping a recipe anywhere queues it. If products are ready,
/// tapping the factory collects them instead of opening the window.
class UIFactory final : public UIProduceInterface {
public:
    static void Describe(TypeBuilder<UIFactory>& type);

    using UIProduceInterface::Open;
    bool Open(const Ref<EntityBase>& entity) override;

    void OnCreate() override;

protected:
    void OnOpen() override;
    void OnClose() override;
    void SetTargets(const Ref<EntityBase>& entity) override { UIFeedBase::SetTargets(entity); }
    void SetUIInfo(FeedUIResult& info) override;
    void AfterInit() override { OnQueueUpdate(); }
    void OnRecipeDragStart(int) override {}
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;
    void OnProduceEnqueue(ComponentJobQueueData&, EntityJob&) override { OnQueueUpdate(); }
    void OnProduceEnd(ComponentJobQueueData&, EntityJob&) override { OnQueueUpdate(); }
    void OnQueueUpdate() override;

private:
    void HandleBackKey();

    Ref<TaskPanel> taskPanel;
    Ref<Label> attentionText;  // Shown while no more finished products fit.
    bool isBoosted = false;    // Whether the tap boost is shown for this factory.
};

}  // namespace Tolvar::SDK

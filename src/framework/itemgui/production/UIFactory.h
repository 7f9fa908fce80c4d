#pragma once

#include "itemgui/production/UIProduceInterface.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class TaskPanel;

/// The window of a factory: its recipes and its queue. A recipe may be dropped anywhere. When something is ready, a tap
/// collects that, and the window stays closed.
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
    Ref<TaskPanel> taskPanel;
    Ref<Label> attentionText;  // while there is no more room for what is ready
};

}  // namespace Tolvar::SDK

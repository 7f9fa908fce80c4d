/*
 * Ties a factory's recipes to its job queue, the task panel and the tap boost. Open either
 * collects finished products or opens the window; after that, queue changes end in OnQueueUpdate,
 * which redraws the tasks, renews the boost and shows attentionText while the drop is full.
 * isBoosted keeps the last answer of UITapTapPanel::Follow for HandleBackKey.
 */
#include "itemgui/production/UIFactory.h"

#include "core/runtime/AudioController.h"
#include "engine/canvas/Label.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "itemgui/production/FeedUIResult.h"
#include "itemgui/speedup/UITapTapPanel.h"
#include "itemgui/widgets/TaskPanel.h"

namespace Tolvar::SDK {

void UIFactory::Describe(TypeBuilder<UIFactory>& type) {
    type.Name("UIFactory")
        .Base<UIProduceInterface>()
        .Field("TaskPanel", &UIFactory::taskPanel)
        .Field("attentionText", &UIFactory::attentionText);
}

void UIFactory::OnCreate() {
    UIProduceInterface::OnCreate();
    taskPanel->GetObject().SetActive(false);
    if (attentionText) attentionText->SetEnabled(false);
}

bool UIFactory::Open(const Ref<EntityBase>& entity) {
    if (auto* producer = dynamic_cast<EntityProducer*>(entity.Get()); producer != nullptr && producer->IsReady()) {
        producer->TryCollect();
        return false;
    }
    // The tap boost goes on to the next building that is at work, and the panel with it.
    if (IsOpened() && entity != Target()) Close();
    return UIProduceInterface::Open(entity);
}

void UIFactory::OnOpen() {
    subscriptions.Add<&UIFactory::HandleBackKey>(GUIManager::OnReturn, this);
    taskPanel->Open();
    UIProduceInterface::OnOpen();
}

// The back key closes only the newest window, but the player sees the tap boost as a part of this one.
void UIFactory::HandleBackKey() {
    // If the boost was shown but its panel is gone, the back key has closed that panel, so this
    // window follows it.
    if (isBoosted && !GUIManager::IsWindowOpened<UITapTapPanel>()) Close();
}

void UIFactory::OnClose() {
    taskPanel->Close();
    isBoosted = UITapTapPanel::Follow(nullptr);
    if (attentionText) attentionText->SetEnabled(false);
    UIProduceInterface::OnClose();
}

void UIFactory::SetUIInfo(FeedUIResult& info) { info.Receipes = TargetJob()->RecipeList; }

void UIFactory::OnQueueUpdate() {
    if (!TargetJob()) return;
    taskPanel->Init(TargetJob());
    // Follow isn't called while the window is closed, so a late queue update can't bring up the
    // boost without its window.
    isBoosted = IsOpened() && UITapTapPanel::Follow(TargetJob());
    const auto* producer = dynamic_cast<const EntityProducer*>(Target().Get());
    if (attentionText) attentionText->SetEnabled(producer != nullptr && producer->DropIsFull());
}

void UIFactory::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    const Ref<EntityProducer> producer = dynamic_cast<EntityProducer*>(Target().Get());
    // The drop is ignored unless the target is a producer that is idle and has room for more
    // products.
    if (isCanceled || !producer || !producer->IsIdle() || producer->DropIsFull()) return;
    if (producer->StartJob(Item::Get(recipeId))) AudioController::Play("pop");
    taskPanel->Refresh();
}

}  // namespace Tolvar::SDK

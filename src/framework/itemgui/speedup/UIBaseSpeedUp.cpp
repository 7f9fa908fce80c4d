/*
 * Fills in the texts of a speed-up window when it opens for an entity, sets up the mob pool and
 * starts the timer routine, and on closing stops that routine, clears the reward list and releases
 * the pool.
 */
#include "itemgui/speedup/UIBaseSpeedUp.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/base/EntityData.h"
#include "gui/lists/GUIList.h"
#include "units/appearance/MobPrefabPool.h"

namespace Tolvar::SDK {

void UIBaseSpeedUp::Describe(TypeBuilder<UIBaseSpeedUp>& type) {
    type.Name("UIBaseSpeedUp")
        .Base<EntityWindowBase>()
        .Field("closeButton", &UIBaseSpeedUp::closeButton)
        .Field("couseNowButton", &UIBaseSpeedUp::couseNowButton)
        .Field("titleText", &UIBaseSpeedUp::titleText)
        .Field("descriptionText", &UIBaseSpeedUp::descriptionText)
        .Field("timeText", &UIBaseSpeedUp::timeText)
        .Field("speedUpPriceText", &UIBaseSpeedUp::speedUpPriceText)
        .Field("rewardItems", &UIBaseSpeedUp::rewardItems)
        .Field("title_locale", &UIBaseSpeedUp::titleLocale)
        .Field("description_locale", &UIBaseSpeedUp::descriptionLocale)
        .Field("reward_locale", &UIBaseSpeedUp::rewardLocale)
        .Field("mobEntityData", &UIBaseSpeedUp::mobEntityData)
        .Field("mobPool", &UIBaseSpeedUp::mobPool);
}

bool UIBaseSpeedUp::Open(const Ref<EntityBase>& entity) {
    if (!EntityWindowBase::Open(entity)) return false;
    titleText->SetText(Language::Get(titleLocale));
    descriptionText->SetText(Language::Get(descriptionLocale));
    if (closeButton) subscriptions.Add(closeButton->OnClick, this, [this] { Close(); });
    if (mobPool && mobEntityData) mobPool->Init(mobEntityData->ViewTemplate());
    // UpdateTimer is virtual, so a subclass's version is started here, before the part of its Open
    // that follows the base call.
    timerRoutine = Start(UpdateTimer());
    return true;
}

void UIBaseSpeedUp::OnClose() {
    timerRoutine.Stop();
    if (rewardItems) rewardItems->Clear();
    if (mobPool) mobPool->Deinit();
}

// Ends after one frame without touching the labels, so an override needs its own loop to keep them
// current.
Routine<> UIBaseSpeedUp::UpdateTimer() { co_await Frame(); }

}  // namespace Tolvar::SDK

#include "exploring/finds/EntityPresent.h"

#include "core/facades/AdsTolvar.h"
#include "core/runtime/Delay.h"
#include "engine/types/TypeBuilder.h"
#include "gui/windows/GUIManager.h"
#include "gui/windows/QueueConditionHome.h"
#include "itemgui/rewards/UIDoubleEntitiesDrop.h"
#include "items/inventory/PlayerItems.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

void EntityPresent::Describe(TypeBuilder<EntityPresent>& type) {
    type.Base<EntityGarbage>()
        .Field("doubleRewardTag", &EntityPresent::doubleRewardTag)
        .Field("openForAd", &EntityPresent::openForAd)
        .Field("openForAdTag", &EntityPresent::openForAdTag);
}

bool EntityPresent::TryCollect(bool forced) {
    if (openForAd && video != Video::Seen) {
        if (video == Video::NotSeen && AdsTolvar::RewardVideoReady(openForAdTag)) {
            video = Video::Running;
            AdsTolvar::ShowRewardVideo(Bind<&EntityPresent::OnVideoEnd>(this), openForAdTag);
        }
        return false;
    }
    if (!EntityGarbage::TryCollect(forced)) return false;
    video = Video::NotSeen;
    if (!doubleRewardTag.empty()) OfferDoubleReward();
    return true;
}

// The answer may come while the collection that started the video is still running, so the new one is deferred.
void EntityPresent::OnVideoEnd(bool isWatched) {
    video = isWatched ? Video::Seen : Video::NotSeen;
    if (!isWatched) return;
    Delay::Call(Action<>(this, [present = Ref(this)] {
        if (present && present->video == Video::Seen) present->Collect();
    }));
}

// The present may be gone when the window's turn comes, so the call belongs to the inventory.
void EntityPresent::OfferDoubleReward() const {
    const auto show = [items = Drop(), tag = doubleRewardTag, mode = Name()] {
        if (const auto window = GUIManager::GetWindow<UIDoubleRewardPresent>()) window->Show(items, tag, mode);
    };
    QueueConditionHome::CallInQueue({}, Action<>(&Inventory(), show),
                                    ExQueueConditions::GetElements(QueueConditions::Windows));
}

}  // namespace Tolvar::SDK

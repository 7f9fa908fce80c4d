#pragma once

#include <string>
#include <vector>

#include "core/data/TypeSerialized.h"
#include "engine/scene/Component.h"
#include "orders/boards/EntityDelivery.h"
#include "world/map/IMapObject.h"

namespace Engine {
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class ModeSwitcher;

/// A marker in the town that shows while a board has an open request from one of the listed delivery targets, and
/// whether the player can fill one. A tap leads to the board and opens a window.
class DeliveryBubble : public Component, public IClickable {
public:
    static void Describe(TypeBuilder<DeliveryBubble>& type);

    enum class Mode : uint8_t { IsReady, NotReady };

    Mode mode() const;
    void SetMode(Mode newMode);
    /// Returns the current player's first entity of the record `_owner`, or null.
    const Ref<EntityBase>& ownerEntity();
    void SetOwnerEntity(const Ref<EntityBase>& entity) { cachedEntity = entity; }
    /// Returns the first request that can be filled, or else the last open one.
    const Shared<QuestInfo>& CurrentQuest() const { return currentQuest; }

    /// Does nothing while another player's town is shown.
    void Show(bool isVisible);
    void Hide();

    void OnTap() override;
    void OnCreate() override;

private:
    void Init(Player& player);
    void Refresh();

    TypeSerialized openInterface = nullptr;
    int ownerId = -1;
    bool moveOnTap = true;
    std::vector<std::string> keys;  // the keys of the targets' names
    Ref<ModeSwitcher> modeSwitcher;
    Ref<StateAnimator> showHideAnimator;
    std::string animatorKey = "isVisible";

    Ref<EntityBase> cachedEntity;
    Ref<IHaveDeliveryTarget> owner;
    Shared<QuestInfo> currentQuest;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK

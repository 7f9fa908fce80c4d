#pragma once

#include "engine/events/Subscriptions.h"
#include "interior/rooms/IRoom.h"

namespace Tolvar::SDK {

class InteriorVariants;
class ModeSwitcher;
class UISwapElement;

/// Leads through one stage: first the swipe that pays for it, then the choice of its look.
class UIInteriorControlPanel final : public Component {
public:
    static void Describe(TypeBuilder<UIInteriorControlPanel>& type);

    enum class InteriorWindowMode { AllHide, Swipe, Variants };

    /// Raised when a look was applied or the player went back.
    Event<> OnNeedClose;

    void Init(IRoom& room, const RoomStage& stage);
    void DeInit();
    void SetMode(InteriorWindowMode mode);
    /// Pays for the stage and applies its first free look, if `isPurchase` is set.
    void OnSwap(bool isPurchase);

private:
    void ShowSwipe();
    void ShowVariants();
    /// Returns the look that a swipe applies, or nothing if the stage needs one and all are locked.
    std::optional<std::string> FindFreeVariant() const;

    Ref<InteriorVariants> variants;
    Ref<UISwapElement> swapUIBuyElement;
    Ref<ModeSwitcher> modeSwitcher;
    Ref<ModeSwitcher> effectsModeSwitcher;  // 1 while all looks are free

    Shared<IRoom> currentRoom;
    const RoomStage* currentStage = nullptr;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK

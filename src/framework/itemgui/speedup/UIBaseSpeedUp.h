#pragma once

#include "entities/windows/EntityWindowBase.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class MobPrefabPool;

/// The base of windows that offer to bring the arrival of a train, plane or boat forward. A subclass's `Open` calls the
/// base, adds `CouseBoatNow` for `couseNowButton` to `subscriptions`, and calls `InitRewards`.
class UIBaseSpeedUp : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIBaseSpeedUp>& type);

    using EntityWindowBase::Open;
    bool Open(const Ref<EntityBase>& entity) override;

protected:
    /// Overrides must call the base.
    void OnClose() override;

    /// Fills `rewardItems`.
    virtual void InitRewards() {}
    /// Runs while the window is open, to keep `timeText` and `speedUpPriceText` up to date.
    virtual Routine<> UpdateTimer();
    /// Performs the speed-up.
    virtual void CouseBoatNow() { Close(); }

    Ref<Button> closeButton, couseNowButton;
    Ref<Label> titleText, descriptionText, timeText, speedUpPriceText;
    Ref<GUIList> rewardItems;
    std::string titleLocale = "port", descriptionLocale = "port_speed_up", rewardLocale = "port_reward {0}";

private:
    Ref<EntityData> mobEntityData;
    Ref<MobPrefabPool> mobPool;
    RoutineRef<> timerRoutine;
};

}  // namespace Tolvar::SDK

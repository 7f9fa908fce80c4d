#pragma once

#include <string>
#include <vector>

#include "orders/boards/DeliveryViewPart.h"
#include "orders/boards/TaskChest.h"

namespace Engine {
class SpriteView;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class DeliveryBoxesController {
public:
    /// Collects a delivered request, or hands over an active one.
    static void BoxTap(EntityDelivery& board, const Shared<QuestInfo>& request);
};

/// Shows each slot of a board as a box on the map.
class DeliveryBoxesViewController final : public DeliveryViewPart {
public:
    static void Describe(TypeBuilder<DeliveryBoxesViewController>& type);

private:
    void OnBound() override;
    void BindBoxes();
    void LockAndHide(ChestChange how);
    void Unlock();

    std::vector<Ref<ITaskChest>> boxes;  // in slot order
    bool hideBoxesAfterPending = true;   // The boxes are hidden while the vehicle is away.
    int delayBeforeHideBoxes = 0;        // seconds
};

/// Collects a board's rewards when the player taps it.
class DeliveryViewController : public DeliveryViewPart {
public:
    static void Describe(TypeBuilder<DeliveryViewController>& type);

    virtual void OnTap(bool isOwner);

private:
    void OnBound() override;
    void CollectDelivered();

    std::string adsEffects;  // the trigger that is set when the player takes the board's video bonus
    std::vector<Ref<StateAnimator>> animator;
    bool collectOnTap = true;  // Applies only to a board that needs all requests.
};

/// Shows an object while an arrived delivery waits to be collected.
class PresentBoxController final : public DeliveryViewPart {
public:
    static void Describe(TypeBuilder<PresentBoxController>& type);

private:
    void OnBound() override;
    void Refresh() const;

    Ref<SceneObject> presentBox;
};

/// Shows a bubble above the board while a reward waits. A tap on it counts as a tap on the board.
class DeliveryBubbleController final : public DeliveryViewPart {
public:
    static void Describe(TypeBuilder<DeliveryBubbleController>& type);

private:
    void OnBound() override;
    void Refresh() const;

    Ref<Sprite> presentIcon;
};

/// A sign with the number of the board's slots.
class DeliveryRequestCountView final : public DeliveryViewPart {
public:
    static void Describe(TypeBuilder<DeliveryRequestCountView>& type);

private:
    void OnBound() override;
    void Refresh() const;

    Ref<SpriteView> orderCount;
    std::vector<Ref<Sprite>> numbers;  // for 0, 1, 2 and so on; the last one also stands for larger numbers
};

}  // namespace Tolvar::SDK

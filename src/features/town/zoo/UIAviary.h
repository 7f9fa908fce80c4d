#pragma once

#include "entities/windows/EntityWindowBase.h"

namespace Engine {
class Button;
class Image;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityAviary;
class GUIList;
class ModeSwitcher;
class QuestInfo;
struct EntityBuildData;

/// The window of an aviary. The player hands over its request and buys more animals here.
class UIAviary final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIAviary>& type);

    struct RecipeDrag {
        Ref<EntityAviary> aviary;
        int itemId;
        bool isCanceled;
    };
    static StaticEvent<const Ref<EntityAviary>&, int> OnRecipeDragStart;
    static StaticEvent<const RecipeDrag&> OnRecipeDragEnd;

    using EntityWindowBase::Open;
    bool Open(const Ref<EntityBase>& entity) override;

    /// Pays the requested items, offering to buy the missing ones, and completes the request.
    void TrySell();
    void OnRecieptEnter() { TrySell(); }
    /// Asks the player to confirm the price of one more animal, if there is room for it.
    void BuyAnimal(const EntityBuildData& pack);

private:
    void OnOpen() override;
    void OnClose() override;

    /// Returns the offer for the next animal, or null.
    const EntityBuildData* AnimalPack() const;
    void ShowOffer() const;
    void ShowRequest() const;
    void FinishSale(const Ref<EntityAviary>& buyer, const Shared<QuestInfo>& request);
    static void CreateAnimal(const EntityAviary& aviary);

    // Read from the data file.
    Ref<Label> aviaryName, animalPrice;
    Ref<Button> buyAnimalInstantlyButton;
    Ref<Image> animalIcon;
    Ref<GUIList> taskItems, rewardItems;   // Lists of `DragItemPrefab` and `ItemPrefab`.
    Ref<ModeSwitcher> rewardModeSwitcher;  // Mode 1 while there is a request, otherwise 0.

    Ref<EntityAviary> entityAviary;
    float sourceZoom = -1;  // the zoom to restore on closing, if it is positive
};

/// An information window about the zoo. It has a layout but no behaviour of its own.
class UIZooInfo final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIZooInfo>& type);
};

}  // namespace Tolvar::SDK

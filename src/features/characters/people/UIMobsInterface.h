#pragma once

#include "characters/people/EntityNPC.h"
#include "entities/windows/EntityWindowBase.h"

namespace Engine {
class Button;
class Image;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;

/// Shows what a character asks for and what it pays. The player sells with the button or by dragging a requested item,
/// sends the character away, or steps to the next character that has a request.
class UIMobsInterface : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIMobsInterface>& type);

    struct RecipeDrag {
        Ref<EntityNPC> customer;
        int itemId;
        bool isCanceled;
    };
    static StaticEvent<const Ref<EntityNPC>&, int> OnRecipeDragStart;
    static StaticEvent<const RecipeDrag&> OnRecipeDragEnd;

    using EntityWindowBase::Open;
    /// A character that asks for nothing plays its greeting instead, and the result is false.
    bool Open(const Ref<EntityBase>& entity) override;

    const Ref<EntityNPC>& Customer() const { return customer; }

    /// Charges the requested items, offering to buy the missing ones, and completes the task.
    void TrySell();
    void OnRecieptEnter() { TrySell(); }
    void CancelQuest();
    void NextMob() { SelectMob(1); }
    void LastMob() { SelectMob(-1); }

protected:
    void OnOpen() override;
    void OnClose() override;
    virtual void Init(EntityNPC& npc);
    /// Stops the character and moves the camera to it.
    virtual void ShowEntity(EntityNPC& npc);

private:
    void ShowTask(const Shared<QuestInfo>& quest) const;
    void FinishSale(const Ref<EntityNPC>& buyer, const Shared<QuestInfo>& quest);
    void RecipeDragStart(int itemId) { OnRecipeDragStart.Raise(customer, itemId); }
    void RecipeeDragEnd(int itemId, bool isCanceled);
    void SelectMob(int step);
    void DeselectMob();

    // Read from the data file.
    Ref<GUIList> taskItems;    // A list of `DragItemPrefab`.
    Ref<GUIList> rewardItems;  // A list of `ItemPrefab`.
    bool allowOnlyQuestEntities = false;
    Ref<Button> waitButton, noButton, nextMobButton;
    Ref<Button> prevMobButton;  // optional
    Ref<SceneObject> needs;
    Ref<Label> mobNameText;
    Ref<Image> mobIcon;  // optional

    Ref<EntityNPC> customer;
    std::vector<Ref<EntityNPC>> activeMobs;
    bool didSell = false;
    float sourceZoom = -1;
};

}  // namespace Tolvar::SDK

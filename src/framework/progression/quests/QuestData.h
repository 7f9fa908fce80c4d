#pragma once

#include "core/database/Database.h"
#include "core/localisation/StringLocale.h"
#include "engine/scene/SceneObject.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class EntityData;
class QuestActions;
class QuestActionsOrder;

/// The record of one quest: what it shows, requires and pays, and the template of its acts. See
/// content/docs/quests.md.
class QuestData final : public DatabaseEntryOf<> {
public:
    static void Describe(TypeBuilder<QuestData>& type);

    /// They default to the keys "quest_NAME" and "quest_NAME_text".
    StringLocale Title, Description;
    Ref<EntityData> GiverPrefab;
    std::vector<Ref<QuestData>> RequiredQuests;
    std::vector<ItemLight> Reward;
    /// The lowest player level at which the quest may start. With LevelBinding, it is the only one.
    int Level = 1;
    bool LevelBinding = false;
    /// Whether the quest is offered to the player before it starts.
    bool UsePending = false;

    /// Returns the reward without duplicates. Experience with a count of 0 becomes the amount that is missing for the
    /// next level.
    ItemList RewardItems() const;
    /// Returns the act template: the record's "holder", or else the one built from its "objectives".
    Ref<SceneObject> Holder() const { return holder ? holder : Ref(objectives.root.Get()); }
    /// Returns the template's component. If there is none, logs an error and returns null.
    Ref<QuestActionsOrder> Order();
    std::vector<Ref<QuestActions>> Stages();
    /// Returns null if `position` is out of range.
    Ref<QuestActions> GetStage(int position);

    void Init() override;
    void OnUnloaded() override { objectives.root = {}; }

    /// A template with one act, which runs the listed objectives side by side and then waits for the claim.
    struct ShortForm {
        Owned<SceneObject> root;
    };

private:
    Ref<SceneObject> holder;
    ShortForm objectives;
    Ref<QuestActionsOrder> order;
};

class QuestDatabase final : public DatabaseOf<QuestDatabase, QuestData> {
public:
    static void Describe(TypeBuilder<QuestDatabase>& type) { type.Base<Database>(); }

    /// Returns null if there is no such quest, or no database.
    static Ref<QuestData> GetQuest(int64_t id);

    /// Reports quests that require themselves as content errors.
    void OnLoaded() override;
};

}  // namespace Tolvar::SDK

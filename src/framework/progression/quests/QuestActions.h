#pragma once

#include "core/data/ISerializable.h"
#include "items/stacks/Item.h"
#include "progression/stages/TutorialBase.h"

namespace Tolvar::SDK {

class QuestActionsOrder;
class QuestData;
class QuestLogic;

/// One act of a quest: a root of stages, some of which are objectives. The last stage usually waits for the claim.
/// After a load, an act starts again from its first stage.
class QuestActions final : public TutorialBase, public ISerializable<> {
public:
    static void Describe(TypeBuilder<QuestActions>& type);

    /// Whether the quest list shows the act. A Normal act is shown if it has objectives.
    enum class QuestWindowStatus { Normal, ForcedVisible, ForcedHidden };
    /// What happens when all objectives are met: nothing, the quest window opens, or the reward is claimed.
    enum class AutoCollectMode { Manual, AutoOpen, AutoComplete };

    /// The base of the reward stage.
    class QuestRewardReciever : public TutorialAction {
    public:
        static void Describe(TypeBuilder<QuestRewardReciever>& type);

        AutoCollectMode CollectMode = AutoCollectMode::Manual;

    protected:
        QuestRewardReciever() = default;
    };

    /// A snapshot of one objective, for display.
    struct Objective {
        Ref<QuestLogic> Owner;
        std::string Text;
        double progress = 0, MaxProgress = 1;
        Ref<Sprite> icon = {};
        std::string Hint = {};

        double Progress() const { return IsComplete() ? MaxProgress : progress; }
        bool IsComplete() const { return progress >= MaxProgress || IsSkipped(); }
        /// Falls back to the quest's icon.
        Ref<Sprite> Icon() const;
        bool IsSkipped() const;
        bool CanSkip() const;
        void Skip() const;
        /// Shows the player where to work on the objective.
        void Show() const;
        /// Returns the share of `price` that corresponds to the remaining work, but at least 1.
        int ScalePrice(int price) const;
    };

    /// Raised with the quest's name and the act's index.
    static StaticEvent<const std::string&, int> OnGlobalQuestActionBegin, OnGlobalQuestActionEnd;

    /// Returns whether the first running root is a cutscene that blocks taps. No quest starts during one.
    static bool IsCutsceneActive();

    /// The level by which objectives are chosen. If it isn't positive, the player's level applies.
    int LevelFixed = 0;
    Ref<QuestData> OwnerQuest;
    /// The act's objectives. If the file lists none, they are all those below the act's object.
    std::vector<Ref<QuestLogic>> logic;
    QuestWindowStatus WindowStatus = QuestWindowStatus::Normal;
    /// Whether the quest passes over this act.
    bool Skip = false;
    /// The running quest. It is null in a template, and until the quest begins.
    Ref<QuestActionsOrder> Orders;
    /// Whether the player has claimed this act's reward.
    bool IsClaimed = false;

    const std::vector<Ref<QuestLogic>>& AllObjectives() const { return logic; }
    const std::vector<Ref<QuestLogic>>& GetTasks() const { return logic; }
    bool IsConditionalStage() const { return !logic.empty(); }
    std::vector<Objective> GetObjectives() const;
    /// Returns whether all objectives are met right now.
    bool IsComplete() const;
    /// Returns the quest's reward plus the objectives' bonuses.
    ItemList GetReward() const;
    /// Shows the current objective.
    void Show();
    /// Completes the whole quest without a reward.
    void Abandon();
    /// Returns the act's position in the running quest, or -1.
    int Index() const;
    std::string ToString() const;
    std::optional<std::string> InstancePrefix() const override;

    // Easy mode keeps the reward stage at the end of an act with objectives, and removes it from any other act. -------

    bool EasyModeAllowed() const { return easyModeAllowed; }
    void SetEasyModeAllowed(bool isAllowed);
    bool EasyMode() const { return easyMode; }
    void SetEasyMode(bool isOn) { easyMode = isOn; }
    /// Returns whether it changed the list of stages.
    bool AutoCollectRefresh();
    Ref<QuestRewardReciever> putRewardRef();
    AutoCollectMode AutoCollect();
    void SetAutoCollect(AutoCollectMode mode);

    // Saving. A record is accepted as long as the number of objectives is unchanged. ----------------------------------

    int GetSaveHash() const { return static_cast<int>(Stages.size() + HashPerLogic * logic.size()); }
    static bool CompareHash(int a, int b) { return a / HashPerLogic == b / HashPerLogic; }
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

    void OnFilled() override;

private:
    static constexpr int HashPerLogic = 100;

    void OnBegin() override;
    void OnStop() override;
    std::string QuestName() const;

    bool easyModeAllowed = true, easyMode = false;
    Ref<QuestRewardReciever> rewardStage;
};

}  // namespace Tolvar::SDK

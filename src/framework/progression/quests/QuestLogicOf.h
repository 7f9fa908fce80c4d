#pragma once

#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {

/// The settings of an objective for the levels from `Level` on. The chosen one also holds the generated goal and the
/// progress, so generating must reset those.
class Objective : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<Objective>& type) { type.Field("Level", &Objective::Level); }

    int Level = 1;

    /// Fills the objective from the player's state.
    virtual void OnGenerate() {}
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
};

/// The part of QuestLogicOf that doesn't depend on the class of its objectives.
class QuestLogicByLevel : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicByLevel>& type) { type.Base<QuestLogic>(); }

    /// Returns the last objective whose level isn't above `level`, or null. It is the listed object, not a copy.
    Shared<Objective> GenerateQuest(int level) const;
    /// Chooses the objective for the act's fixed level, or else for the player's level.
    void GenerateQuest();

    void InitObjectives(bool forced) override;
    void CopyObjectiveTo(QuestLogic& copy) override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    /// Fills the chosen objective from the player's state. It is also called if no objective applies.
    virtual void OnGenerate() {}
    /// The stage waits after its nested stages. Without an objective for this level, it waits for the next level.
    void OnBegin() override;

    Shared<Objective> obj;

private:
    virtual std::vector<Shared<Objective>> Candidates() const = 0;
    /// `other` must be of the same class.
    virtual void SwapCandidates(QuestLogicByLevel& other) = 0;
    virtual Shared<Objective> CreateObjective() const = 0;
    void StartOrWaitForLevel();
    void OnLvlUP();
};

/// A quest logic whose settings depend on the player's level. T derives from Objective.
template<class T>
class QuestLogicOf : public QuestLogicByLevel {
public:
    static void Describe(TypeBuilder<QuestLogicOf>& type) {
        type.template Base<QuestLogicByLevel>().Field("Objectives", &QuestLogicOf::Objectives);
    }

    /// Sorted by level.
    std::vector<Shared<T>> Objectives;

    /// Returns the chosen objective, or null if none applies to the level.
    T* Obj() const { return static_cast<T*>(obj.Get()); }
    /// Returns the first entry of Objectives, which is created if the list is empty.
    Shared<T>& FirstObjectvie() {
        if (Objectives.empty()) Objectives.push_back(MakeShared<T>());
        return Objectives.front();
    }

private:
    std::vector<Shared<Objective>> Candidates() const final { return {Objectives.begin(), Objectives.end()}; }
    void SwapCandidates(QuestLogicByLevel& other) final {
        Objectives.swap(static_cast<QuestLogicOf&>(other).Objectives);
    }
    Shared<Objective> CreateObjective() const final { return MakeShared<T>(); }
};

}  // namespace Tolvar::SDK

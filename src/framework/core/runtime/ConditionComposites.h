#pragma once

#include "core/runtime/Condition.h"

namespace Tolvar::SDK {

/// What composites share: they begin, end and listen to their children.
class ConditionComposite : public Condition, public IConditionList, public ISerializable<> {
protected:
    void OnInit() override;
    void OnDeInit() override;
    void InitChildren();
    virtual void Recompute() = 0;
    static bool IsTrueChild(const Shared<ICondition>& child) { return child && child->IsTrue(); }
};

/// One that follows a single condition, and is saved as that.
class ConditionFollower : public ConditionComposite {
public:
    static void Describe(TypeBuilder<ConditionFollower>& type);

    std::vector<Shared<ICondition>> Conditions() const override { return {condition}; }
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    Shared<ICondition> condition;
};

/// True when all of its conditions are, or with `any` when one is. Without conditions it is true.
class ConditionList final : public ConditionComposite {
public:
    static void Describe(TypeBuilder<ConditionList>& type);

    std::vector<Shared<ICondition>> Conditions() const override { return conditions; }
    /// The saves of the children under their index; none when no child has one.
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void Recompute() override;

    std::vector<Shared<ICondition>> conditions;
    bool any = false;
};

/// The opposite of its condition; false without one.
class ConditionNot final : public ConditionFollower {
public:
    static void Describe(TypeBuilder<ConditionNot>& type);

private:
    void Recompute() override;
};

/// Follows its condition after a delay, and not at all when that turns back in the meantime.
class ConditionDelay final : public ConditionFollower {
public:
    static void Describe(TypeBuilder<ConditionDelay>& type);

protected:
    void OnInit() override;

private:
    void Recompute() override;

    float delayTrue = 0, delayFalse = 0;
};

}  // namespace Tolvar::SDK

#pragma once

#include "core/runtime/Condition.h"

namespace Tolvar::SDK {

/// The base of composite conditions. It initialises, deinitialises and observes the children.
class ConditionComposite : public Condition, public IConditionList, public ISerializable<> {
protected:
    void OnInit() override;
    void OnDeInit() override;
    void InitChildren();
    virtual void Recompute() = 0;
    static bool IsTrueChild(const Shared<ICondition>& child) { return child && child->IsTrue(); }
};

/// A composite with a single child, whose saved state it uses as its own.
class ConditionFollower : public ConditionComposite {
public:
    static void Describe(TypeBuilder<ConditionFollower>& type);

    std::vector<Shared<ICondition>> Conditions() const override { return {condition}; }
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    Shared<ICondition> condition;
};

/// True when all of its conditions are true or, with `any`, when at least one is. An empty list is true.
class ConditionList final : public ConditionComposite {
public:
    static void Describe(TypeBuilder<ConditionList>& type);

    std::vector<Shared<ICondition>> Conditions() const override { return conditions; }
    /// Returns the children's saved states keyed by index, or none if no child has one.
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

/// Takes on its child's value after a delay, unless the child changes back in the meantime.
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

/*
 * Combines conditions into one by any, all, negation or delay. ConditionComposite initialises its
 * children and listens to them; a change in a child runs the subclass's Recompute, which passes
 * the new value to SetTrue at once or after a delay. Saving goes through SaveOf and Restore, which
 * reach only children that implement ISerializable.
 */
#include "core/runtime/ConditionComposites.h"

#include <algorithm>

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

namespace {

Shared<JsonObject> SaveOf(const Shared<ICondition>& child) {
    const auto* serializable = dynamic_cast<const ISerializable<>*>(child.Get());
    return serializable != nullptr ? serializable->Serialize() : nullptr;
}

void Restore(const Shared<ICondition>& child, const Shared<JsonObject>& saved) {
    if (auto* serializable = dynamic_cast<ISerializable<>*>(child.Get())) serializable->Deserialize(saved);
}

}  // namespace

void ConditionComposite::InitChildren() {
    for (const Shared<ICondition>& child : Conditions()) {
        if (!child) continue;
        child->Init();
        // Added after Init, so what a child raises during its own Init doesn't recompute too
        // early; the value is computed once all children are ready.
        child->OnChanged().Add<&ConditionComposite::Recompute>(this);
    }
}

void ConditionComposite::OnInit() {
    InitChildren();
    Recompute();
}

void ConditionComposite::OnDeInit() {
    for (const Shared<ICondition>& child : Conditions()) {
        if (!child) continue;
        child->OnChanged().Remove<&ConditionComposite::Recompute>(this);
        child->DeInit();
    }
}

void ConditionList::Describe(TypeBuilder<ConditionList>& type) {
    type.Name("Tolvar.SDK.ConditionList")
        .Base<Condition>()
        .Field("conditions", &ConditionList::conditions)
        .Field("any", &ConditionList::any);
}

void ConditionList::Recompute() {
    // An empty list is true even with any set, where any_of alone would give false.
    SetTrue(conditions.empty() ||
            (any ? std::ranges::any_of(conditions, &IsTrueChild) : std::ranges::all_of(conditions, &IsTrueChild)));
}

Shared<JsonObject> ConditionList::Serialize() const {
    Shared<JsonObject> saved;
    for (size_t i = 0; i < conditions.size(); ++i) {
        const Shared<JsonObject> child = SaveOf(conditions[i]);
        if (!child) continue;
        if (!saved) saved = MakeShared<JsonObject>();
        // The key is the child's position, so a save fits only the same order of conditions. If
        // just the third child saves, the only key is "2".
        saved->Set(std::to_string(i), child);
    }
    return saved;
}

void ConditionList::Deserialize(const Shared<JsonObject>& saved) {
    for (size_t i = 0; i < conditions.size(); ++i) {
        // Children without an entry are still called, with null, so that they learn there is no
        // save.
        Restore(conditions[i], Shared<JsonObject>(saved ? saved->Get(std::to_string(i)).Map() : nullptr));
    }
}

void ConditionFollower::Describe(TypeBuilder<ConditionFollower>& type) {
    type.Base<Condition>().Field("condition", &ConditionFollower::condition);
}

Shared<JsonObject> ConditionFollower::Serialize() const { return SaveOf(condition); }
void ConditionFollower::Deserialize(const Shared<JsonObject>& saved) { Restore(condition, saved); }

void ConditionNot::Describe(TypeBuilder<ConditionNot>& type) {
    type.Name("Tolvar.SDK.ConditionNot").Base<ConditionFollower>();
}

// A missing condition gives false, not the negation of a false one.
void ConditionNot::Recompute() { SetTrue(condition && !condition->IsTrue()); }

void ConditionDelay::Describe(TypeBuilder<ConditionDelay>& type) {
    type.Name("Tolvar.SDK.ConditionDelay")
        .Base<ConditionFollower>()
        .Field("DelayTrue", &ConditionDelay::delayTrue)
        .Field("DelayFalse", &ConditionDelay::delayFalse);
}

// Replaces the base's OnInit, whose Recompute could start a delay.
void ConditionDelay::OnInit() {
    InitChildren();
    Delay::CancelCallIn(this);        // from before the last DeInit
    SetTrue(IsTrueChild(condition));  // the initial value isn't delayed
}

void ConditionDelay::Recompute() {
    const bool value = IsTrueChild(condition);
    if (value == IsTrue()) {
        // The child went back before the delay was over. With delayTrue at 3 seconds, a child that
        // is true at second 10 and false at 12 doesn't turn this true.
        Delay::CancelCallIn(this);
    } else {
        Delay::CallIn(Action(this, [this, value] { SetTrue(value); }), value ? delayTrue : delayFalse, this);
    }
}

}  // namespace Tolvar::SDK

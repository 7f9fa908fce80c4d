#pragma once

#include <string>
#include <vector>

#include "core/data/ISerializable.h"
#include "engine/events/Event.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// A boolean condition that raises an event when it changes. Designers combine conditions in content files.
class ICondition : public Counted {
public:
    virtual bool IsTrue() const = 0;
    /// Raised with this condition when its value changes.
    virtual Event<ICondition&>& OnChanged() = 0;
    /// Starts observing the condition's inputs. The value starts as false, so OnChanged is raised if it is true.
    virtual void Init() = 0;
    virtual void DeInit() = 0;
};

class IConditionList {
public:
    virtual ~IConditionList() = default;
    virtual std::vector<Shared<ICondition>> Conditions() const = 0;
};

class Condition : public ICondition {
public:
    static void Describe(TypeBuilder<Condition>& type);

    bool IsTrue() const override { return isTrue; }
    Event<ICondition&>& OnChanged() override { return changed; }
    void Init() override;
    void DeInit() override { OnDeInit(); }

protected:
    void SetTrue(bool value);
    virtual void OnInit() = 0;
    virtual void OnDeInit() = 0;

private:
    bool isTrue = false;
    Event<ICondition&> changed;
};

/// A condition with progress to save.
class ConditionSerializable : public Condition, public ISerializable<> {
public:
    static void Describe(TypeBuilder<ConditionSerializable>& type);

    Shared<JsonObject> Serialize() const override { return MakeShared<JsonObject>(); }
    void Deserialize(const Shared<JsonObject>&) override {}
    virtual void ResetCondition() {}
};

/// A condition that counts up to a target.
class ConditionProgressable : public ConditionSerializable {
public:
    static void Describe(TypeBuilder<ConditionProgressable>& type);

    /// Raised on every assignment, even of the same value.
    Event<> OnProgressChanged;

    float CurrentValue() const { return currentValue; }
    void SetCurrentValue(float value);
    float TargetValue() const { return targetValue; }
    void SetTargetValue(float value);
    /// Returns the values to substitute into the condition's localised description.
    virtual std::vector<std::string> GetLocalizationParams() const { return {}; }

private:
    float currentValue = 0, targetValue = 0;
};

}  // namespace Tolvar::SDK

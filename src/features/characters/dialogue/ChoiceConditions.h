#pragma once

#include "engine/graphs/DialogueNodes.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// The base of conditions on the options of a MultipleChoice.
class ChoiceCondition : public ConditionTask {
public:
    /// Returns the dialogue's current node if it is a MultipleChoice, otherwise null.
    Ref<Nodes::MultipleChoice> GetParentNode() const;

protected:
    /// Returns whether the player has selected an option of that node before. Without such a node it returns true.
    bool IsRepeated() const { return !GetParentNode() || GetParentNode()->IsSelected(); }
};

/// Offers an option only after the player has selected another one of the same choice.
class ChoiceMade final : public ChoiceCondition {
    bool OnCheck() override { return IsRepeated(); }
};

/// Makes the presenter show a video before an option is taken. The check itself always passes.
class AdRequired final : public ChoiceCondition {
public:
    static void Describe(TypeBuilder<AdRequired>& type);

    enum class Mode { Skip, Watch, RepeatedChoice };

    bool IsAdRequired() const {
        return required.Get() == Mode::RepeatedChoice ? IsRepeated() : required.Get() == Mode::Watch;
    }
    std::string Info() const override;

private:
    bool OnCheck() override { return true; }

    GraphParameter<Mode> required = Mode::Watch;
};

/// Makes the presenter charge a price before an option is taken. The check itself always passes.
class ItemRequired final : public ChoiceCondition {
public:
    static void Describe(TypeBuilder<ItemRequired>& type);

    bool IsItemRequired() const { return count.Get() > 0; }
    Shared<Item> GetPrice() const { return MakeShared<Item>(itemId.Get(), count.Get()); }
    std::string Info() const override;

private:
    bool OnCheck() override { return true; }

    GraphParameter<int> itemId = 0;
    GraphParameter<double> count = 10.0;
};

}  // namespace Tolvar::SDK

#pragma once

#include "engine/graphs/DialogueTree.h"
#include "engine/graphs/GraphTask.h"

namespace Engine {

/// A node that works only in a DialogueTree. Its `actor` field names one of the dialogue's actors; the default is the
/// first.
class DialogueNode : public GraphNode {
public:
    static void Describe(TypeBuilder<DialogueNode>& type);

    DialogueTree& Dialogue() const { return dynamic_cast<DialogueTree&>(GetGraph()); }
    Ref<IDialogueActor> Actor() const;

protected:
    /// Overrides must call the base.
    void Check(const Graph& owner, FieldContext& context) const override;

private:
    std::string actorName;
};

namespace Nodes {

/// Makes its actor the visible, active speaker of a line, and continues when the presenter says so.
class Say final : public DialogueNode {
public:
    static void Describe(TypeBuilder<Say>& type);

private:
    void Enter() override;

    GraphParameter<std::string> text;
    std::string expression;
};

/// Lets the player choose. Each option has an output that is named like its text.
class MultipleChoice final : public DialogueNode {
public:
    struct Option {
        static void Describe(TypeBuilder<Option>& type);

        std::string text;
        Shared<ConditionTask> condition;
        bool wasSelected = false;
    };
    static void Describe(TypeBuilder<MultipleChoice>& type);

    std::vector<std::string> Outputs() const override;
    /// Returns whether the player has selected option `index` in this run; with -1, whether any was selected.
    bool IsSelected(int index = -1) const;

private:
    void Enter() override;
    void Choose(int index);
    void OnGraphStarted() override;
    void OnGraphStopped() override;

    std::vector<Option> options;
    std::vector<int> offered;
};

}  // namespace Nodes

}  // namespace Engine

/*
 * Implements the dialogue nodes that speak a line and offer a choice. Both find their actor
 * through the tree, hand the presenter what to show together with a callback, and wait for it to
 * be called. A choice comes back as an index into `options`, which `Choose` checks before the flow
 * continues through the output named like the option's text.
 */
#include "engine/graphs/DialogueNodes.h"

#include <algorithm>

namespace Engine {

void DialogueNode::Describe(TypeBuilder<DialogueNode>& type) {
    type.Base<GraphNode>().Field("actor", &DialogueNode::actorName);
}

Ref<IDialogueActor> DialogueNode::Actor() const {
    // The result is null if the dialogue can't provide the actor.
    return Dialogue().FindActor(actorName.empty() ? Dialogue().FirstActorName() : actorName);
}

void DialogueNode::Check(const Graph& owner, FieldContext& context) const {
    const auto* const dialogue = dynamic_cast<const DialogueTree*>(&owner);
    // Without a DialogueTree there are no actors to check the name against.
    if (dialogue == nullptr) return context.Expect("a node that works outside a DialogueTree");
    const FieldContext::Step step(context, "actor");
    if (!actorName.empty() && !dialogue->DeclaresActor(actorName)) {
        context.Expect("an actor that is declared above the nodes, not \"" + actorName + '"');
    }
}

namespace Nodes {

void Say::Describe(TypeBuilder<Say>& type) {
    type.Base<DialogueNode>().Field("text", &Say::text).Field("expression", &Say::expression);
}

void Say::Enter() {
    const Ref<IDialogueActor> speaker = Actor();
    // Activity and expression reach the presenter before the line does, so the speaker is already
    // in place when the text appears.
    Dialogue().SetActivity({.actor = speaker, .sendsMessages = true});
    Dialogue().UpdateActor(speaker, [&](DialogueActorState& state) {
        // An empty expression keeps the one from an earlier line.
        if (!expression.empty()) state.expression.Set(expression);
    });
    Dialogue().Presenter().ShowStatement({speaker, text.Get(), this, ContinueLater()});
}

void MultipleChoice::Option::Describe(TypeBuilder<Option>& type) {
    type.Field("text", &Option::text).Field("condition", &Option::condition);
}

void MultipleChoice::Describe(TypeBuilder<MultipleChoice>& type) {
    type.Base<DialogueNode>().Field("options", &MultipleChoice::options);
}

std::vector<std::string> MultipleChoice::Outputs() const {
    std::vector<std::string> texts;
    // `Choose` continues by the same text, so these names and its argument have to stay equal.
    for (const Option& option : options) texts.push_back(option.text);
    return texts;
}

bool MultipleChoice::IsSelected(int index) const {
    // Any negative index asks about all options; one past the end gives false.
    if (index < 0) return std::ranges::any_of(options, &Option::wasSelected);
    return std::cmp_less(index, options.size()) && options[index].wasSelected;
}

void MultipleChoice::Enter() {
    DialogueChoice choice{.actor = Actor()};
    offered.clear();
    for (int i = 0; std::cmp_less(i, options.size()); ++i) {
        const Option& option = options[i];
        if (option.condition && !option.condition->Check()) continue;
        // Original positions are kept. If the second of three options fails its condition,
        // `offered` is {0, 2}, and the presenter answers 2 for the last one.
        offered.push_back(i);
        choice.options.push_back({i, option.text, option.wasSelected, option.condition});
    }
    // With nothing to choose no answer could come, so the flow ends instead of waiting forever.
    if (offered.empty()) return EndFlow();
    KeepRunning();
    // The ticket belongs to this entry into the node, so an answer that arrives once it is no
    // longer valid is dropped.
    choice.onChosen = Action<int>(this, [this, held = Ticket()](int index) {
        if (IsValid(held)) Choose(index);
    });
    Dialogue().Presenter().ShowChoice(choice);
}

void MultipleChoice::Choose(int index) {
    // Refuses options that were not shown, and also keeps the index below within range.
    if (std::ranges::find(offered, index) == offered.end()) return;
    // Marked before continuing, so that whatever runs next already finds the option selected.
    options[index].wasSelected = true;
    Continue(options[index].text);
}

void MultipleChoice::OnGraphStarted() {
    for (Option& option : options) {
        option.wasSelected = false;
        // Conditions are enabled for the whole run, not for one visit, so `Enter` can check them
        // each time. `OnGraphStopped` disables them again.
        if (option.condition) option.condition->Enable(GetGraph());
    }
}

void MultipleChoice::OnGraphStopped() {
    for (const Option& option : options) {
        if (option.condition) option.condition->Disable();
    }
}

}  // namespace Nodes

}  // namespace Engine

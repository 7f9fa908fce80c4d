/*
 * Makes the graph system's classes known to the type registry, where GraphReader looks up the
 * `type` of each stored node by name.
 */
#include "engine/graphs/Types.h"

#include "engine/graphs/DialogueNodes.h"
#include "engine/graphs/FlowNodes.h"
#include "engine/graphs/GraphOwner.h"

namespace Engine {

void RegisterGraphTypes() {
    Type::Register<Blackboard>();
    Type::Register<GraphOwner>();
    Type::Register<FlowGraph>();
    Type::Register<DialogueTree>();
    Type::Register<DialogueActor>();
    // A node class that isn't registered can't be found by Type::Find, and GraphReader then
    // reports the entry's `type` as a mistake.
    Type::Register<Nodes::WaitSeconds>();
    Type::Register<Nodes::Finish>();
    Type::Register<Nodes::If>();
    Type::Register<Nodes::WaitUntil>();
    Type::Register<Nodes::SetVariable>();
    Type::Register<Nodes::CallOperation>();
    Type::Register<Nodes::GraphAgent>();
    Type::Register<Nodes::TaskActionWithResult>();
    Type::Register<Nodes::RunGraph>();
    Type::Register<Nodes::CompareValues>();
    Type::Register<Nodes::Say>();
    Type::Register<Nodes::MultipleChoice>();
}

}  // namespace Engine

/*
 * Runs graphs written as JSON text and compares what their nodes leave in a shared transcript.
 * TestGraphs registers the test nodes, writes the files and starts a graph on an agent, whose end
 * adds "=ok" or "=failed" to the same transcript. Further tests read the log for mistakes found on
 * loading, play a dialogue through a stage that stores its callbacks, and turn a set of variables
 * into text and back.
 */
#include "engine/assets/TestContent.h"
#include "engine/graphs/DialogueNodes.h"
#include "engine/graphs/FlowNodes.h"
#include "engine/graphs/GraphOwner.h"

namespace Engine {
namespace {

using testing::HasSubstr;

// Shared by the nodes, the stage and the completion callback, so its order is the order of events.
// TestGraphs empties it for each test.
std::string transcript;

/// Writes its text into the transcript.
struct GraphNote final : GraphNode {
    static void Describe(TypeBuilder<GraphNote>& type) {
        type.Name("Note").Base<GraphNode>().Field("text", &GraphNote::text).Property("Echo", &GraphNote::Echo);
    }
    // Reads the node's own text, so a text of "@a.Echo" in node a makes the value depend on
    // itself.
    std::string Echo() const { return text.Get(); }
    void Enter() override {
        transcript += text.Get() + " ";
        Continue();
    }
    GraphParameter<std::string> text;
};

/// Fails in its first update.
struct GraphChore final : ActionTask {
    static void Describe(TypeBuilder<GraphChore>& type) { type.Name("Chore").Base<ActionTask>(); }
    // Does nothing, so the action is still running until its first update. That leaves time for a
    // Finish node to interrupt it.
    void OnExecute() override {}
    void OnUpdate() override { EndAction(false); }
    void OnStop(bool wasInterrupted) override { transcript += wasInterrupted ? "interrupted " : ""; }
};

/// Waits a frame, and then throws or switches its agent off if told to.
struct GraphErrand final : LatentNode {
    static void Describe(TypeBuilder<GraphErrand>& type) {
        type.Name("Errand").Base<GraphNode>().Field("then", &GraphErrand::then);
    }
    Routine<> Run() override {
        co_await Frame();
        if (then == "throw") throw std::runtime_error("lost");
        // Switches off the object on which the graph itself is running, from within one of its
        // nodes.
        if (then == "off") Agent()->SetActive(false);
    }
    std::string then;
};

// Stands in for the player's screen: it writes down what it is shown and keeps the callbacks,
// which the tests then call when they like, also too late or with a wrong number.
struct GraphStage final : Component, IDialoguePresenter {
    Ref<IDialogueActor> ProvideActor(std::string_view name) override {
        return &SceneObject::Create(std::string(name)).Add<DialogueActor>();
    }
    void OnDialogueEnded(DialogueTree&) override { transcript += "curtain "; }
    void ShowStatement(const DialogueStatement& statement) override {
        transcript += statement.actor->ActorName() + ":" + statement.text + " ";
        next = statement.onContinue;
    }
    void ShowChoice(const DialogueChoice& choice) override {
        // An exclamation mark stands for an option that was chosen before, a question mark for a
        // new one.
        for (const auto& option : choice.options) transcript += option.text + (option.wasSelected ? "! " : "? ");
        choose = choice.onChosen;
    }
    void ApplyActorState(const DialogueActorState& state) override {
        if (state.active.HasChanged()) transcript += (state.active.Get() ? "+" : "-") + state.actor->ActorName() + " ";
    }
    Action<> next;
    Action<int> choose;
};

struct TestGraphs : TestContent {
    TestGraphs() {
        Type::Register<GraphNote>();
        Type::Register<GraphChore>();
        Type::Register<GraphErrand>();
        transcript.clear();
        // The owner already exists here, as members are initialised before the body runs. The
        // graphs of WriteFlow name "met" as external, so it has to be on the agent's blackboard,
        // while "n" belongs to the graph.
        owner.GetObject().Add<Blackboard>().Variables().Set("met", false);
    }
    void WriteFlow(const std::string& id, const std::string& nodes) const {
        Write(id + ".json",
              R"({"type": "FlowGraph", "variables": {"n": 0}, "external": ["met"], "nodes": [)" + nodes + "]}");
    }
    void Start(const std::string& id) {
        owner.SetGraph(Assets::Get<Graph>(id));
        // No space follows the result, so the next word joins it directly, as in "=failed0".
        owner.StartGraph([](bool success) { transcript += success ? "=ok" : "=failed"; });
    }
    GraphOwner& owner = SceneObject::Create("agent").Add<GraphOwner>();
};

TEST(Graph, RunsItsNodesAndCompletesOnce) {
    struct Case {
        const char *name, *nodes, *transcript, *error = "";
    };
    // In the counted loop n goes 1, 2, 3, and at 3 it is no longer less than 3, so the If has no
    // way on and the graph ends. A doubled dollar sign gives a plain one. The errand entered twice
    // leads to two notes, so the second call is not lost. The inner graph writes 7 although its
    // own n starts at 0, so it takes the value of the outer variable with the same name. Endless
    // nesting is logged, yet the outer graph still ends with success.
    const Case cases[] = {
        {"empty", "", "=ok"},
        {"sequence", R"({"type": "Note", "text": "a"}, {"type": "GraphAgent"}, {"type": "Note", "text": "$$b"})",
         "a $b =ok"},
        {"counted loop", R"({"type": "SetVariable", "key": "top", "variable": "$n", "value": 1, "add": true},
            {"type": "Note", "text": "$n"},
            {"type": "If", "condition": {"type": "CompareValues", "left": "$n", "is": "Less", "right": 3}, "next": "top"})",
         "1 2 3 =ok"},
        {"external variable", R"({"type": "SetVariable", "variable": "$met", "value": true},
            {"type": "WaitUntil", "value": "$met"}, {"type": "Note", "text": "$met"})",
         "True =ok"},
        {"outcome before Then", R"({"type": "Chore", "key": "c", "next": {"Failure": "f", "Then": "t"}},
            {"type": "Note", "key": "t", "text": "then", "next": "end"},
            {"type": "Note", "key": "f", "text": "failure"}, {"type": "Note", "text": "@c.Result"})",
         "failure False then =ok"},
        {"Finish interrupts", R"({"type": "Note", "text": "a", "next": ["c", "f"]}, {"type": "Chore", "key": "c"},
            {"type": "Finish", "key": "f", "success": false})",
         "a interrupted =failed"},
        {"queued calls", R"({"type": "Note", "text": "a", "next": ["e", "e"]}, {"type": "Errand", "key": "e"},
            {"type": "Note", "text": "b"})",
         "a b b =ok"},
        {"sub-graph", R"({"type": "SetVariable", "variable": "$n", "value": 7}, {"type": "RunGraph", "graph": "inner"},
            {"type": "Note", "text": "back"})",
         "7 back =ok"},
        {"own object off", R"({"type": "Errand", "then": "off"}, {"type": "Note", "text": "never"})", "=failed"},
        {"routine throws", R"({"type": "Errand", "then": "throw"})", "=failed", "lost"},
        {"endless loop", R"({"type": "If", "key": "a", "next": "a"})", "=failed", "graph g was stopped: it loops"},
        {"endless nesting", R"({"type": "RunGraph", "graph": "g"})", "=ok", "nested too deeply"},
        {"value cycle", R"({"type": "Note", "key": "a", "text": "@a.Echo"})", "=failed", "depends on itself"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // New for each case, so no variable, file or word in the transcript carries over.
        TestGraphs test;
        test.WriteFlow("inner", R"({"type": "WaitSeconds", "seconds": 0.03}, {"type": "Note", "text": "$n"})");
        test.WriteFlow("g", c.nodes);
        test.Start("g");
        test.engine.Step(6);
        // Removes the agent before the comparison, so a graph that reported its end a second time
        // on being destroyed would be noticed.
        test.owner.GetObject().DestroyNow();
        EXPECT_EQ(transcript, c.transcript);
        if (*c.error != '\0') EXPECT_THAT(test.engine.TakeLog(), HasSubstr(c.error));
    }
}

TEST(Graph, PausesAndRestarts) {
    TestGraphs test;
    test.WriteFlow("g", R"({"type": "Errand"}, {"type": "Note", "text": "$n"}, {"type": "WaitSeconds", "seconds": 9})");
    // Set before the start, it takes the place of the 0 that the file gives to n.
    test.owner.SetParameter("n", 5);
    test.Start("g");
    test.owner.SetPaused(true);
    test.engine.Step(3);
    EXPECT_EQ(transcript, "");
    test.owner.SetPaused(false);
    test.owner.ClearParameters();
    // Starts again while the first run is in its long wait, without a callback this time.
    test.owner.StartGraph();
    test.engine.Step(3);
    // The 5 appears although no frame passes between the end of the pause and the restart. The
    // restart ends the first run as failed, and the second one writes 0, as the parameter has been
    // cleared.
    EXPECT_EQ(transcript, "5 =failed0 ");
    EXPECT_EQ(test.owner.Instance()->FindNodes<GraphNote>().size(), 1u);
}

TEST(Graph, MistakesNameTheFileAndThePlace) {
    // The faulty node always comes second, after a Note with the key "a", hence nodes[1]. Some
    // cases need that first node: a key used twice, and a value output that it does not have.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"type": "Nothing"})", "nodes[1].type: expected a kind of GraphNode"},
        {R"({"type": "Note", "txt": "a"})", "nodes[1].txt: expected a known field"},
        {R"({"type": "Note", "key": "a"})", "nodes[1].key: expected a key that no other"},
        {R"({"type": "Chore", "next": "b"})", "nodes[1].next: expected the key of a node"},
        {R"({"type": "If", "next": {"Yes": "a"}})",
         R"(nodes[1].next.Yes: expected one of the outputs "True", "False")"},
        {R"({"type": "If", "condition": {"type": "CompareValues", "left": "$m"}})",
         "condition.left: expected a variable"},
        {R"({"type": "Note", "text": "@a.Eco"})", "nodes[1].text: expected a value output"},
        {R"({"type": "Say"})", "nodes[1]: expected a node that works outside"},
    };
    for (const auto& [node, mistake] : cases) {
        TestGraphs test;
        test.WriteFlow("g", std::string(R"({"type": "Note", "key": "a"}, )") + node);
        // The graph is loaded but never started, so the mistakes must be found while reading the
        // file.
        Assets::Get<Graph>("g");
        EXPECT_THAT(test.engine.TakeLog(), testing::AllOf(HasSubstr("g.json"), HasSubstr(mistake)));
    }
}

TEST(Graph, DialogueRemembersChoicesAndIgnoresLateAnswers) {
    TestGraphs test;
    // The condition of the hidden option compares two defaults and inverts the result, so the
    // option is not offered. The first Say names no actor and falls to Ann, the first in the list.
    test.Write("talk.json", R"({"type": "DialogueTree", "actors": ["Ann", "Bob"], "nodes": [
        {"type": "Say", "text": "hi"},
        {"type": "MultipleChoice", "key": "ask", "next": {"bye": "end"}, "options": [{"text": "news"},
            {"text": "hidden", "condition": {"type": "CompareValues", "invert": true}}, {"text": "bye"}]},
        {"type": "Say", "actor": "Bob", "text": "rain", "next": "ask"}]})");
    auto& stage = SceneObject::Create("stage").Add<GraphStage>();
    DialogueTree::SetPresenter(&stage);
    test.Start("talk");
    stage.next();
    // The statement has already been left and the choice is showing, so this second call must
    // change nothing.
    stage.next();
    // Number 1 is the hidden option. The numbers count the options as written, not as shown, so
    // "bye" keeps number 2.
    stage.choose(1);
    stage.choose(0);
    // Comes too late, as Bob is already speaking. If it counted, the dialogue would end before his
    // line leads back to the question.
    stage.choose(2);
    stage.next();
    stage.choose(2);
    // The second time the question is asked, "news" carries the mark of an option chosen before.
    EXPECT_EQ(transcript, "+Ann Ann:hi news? bye? -Ann +Bob Bob:rain news! bye? curtain =ok");
}

TEST(Blackboard, TextReplacesValuesAndKeepsTypesListenersAndObjects) {
    TestEngine engine;
    VariableSet saved, loaded;
    EXPECT_EQ(saved.ToText(), "{}");
    saved.Set("share", 1.0);
    saved.Set("count", 2);
    SceneObject& door = SceneObject::Create("door");
    loaded.Set("count", 0);
    loaded.Set("old", true);
    loaded.Set("door", Ref(&door));
    int changes = 0;
    loaded.Find("count")->OnChanged.Add(&door, [&] { ++changes; });

    // Valid JSON, but not in the form that ToText writes, so it is refused. The count of changes
    // below shows that the 3 was not taken over.
    EXPECT_FALSE(loaded.FromText(R"({"count": 3})"));
    EXPECT_TRUE(loaded.FromText(saved.ToText()));
    // The same number as a double: the variable stays a whole number of 2, so the listener is not
    // called again and one change remains, the one from 0 to 2.
    loaded.Set("count", 2.0);
    loaded.Set("share", 0.5);
    EXPECT_EQ(changes, 1);
    // The 1.0 has to come back from the text as a double, or the 0.5 set afterwards could not be
    // kept.
    EXPECT_EQ(loaded.Find("share")->Get().To<double>(), 0.5);
    EXPECT_FALSE(loaded.Find("old"));
    // A variable missing from the text is removed, as "old" was, but one that refers to an object
    // stays.
    EXPECT_EQ(loaded.Find("door")->Get().Target(), &door);
}

}  // namespace
}  // namespace Engine

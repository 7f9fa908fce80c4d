/*
 * Puts a mark on a scene object from a running quest objective and checks that it shows as exactly
 * one bubble, passes a tap on to the logic that asked for it, and goes away when that objective
 * ends. The logic sets the mark on start and clears it on end, while a second objective keeps the
 * quest itself open.
 */
#include "progression/quests/ObjectiveBubble.h"

#include "progression/TestQuests.h"

namespace Tolvar::SDK {
namespace {

/// An objective that marks `place` while it is open.
class MarkingLogic final : public QuestLogic {
public:
    static void Describe(TypeBuilder<MarkingLogic>& type) { type.Name("MarkingLogic").Base<QuestLogic>(); }

    std::optional<Info> GetObjectivesInfo() override { return Info{this, "go there"}; }
    void Show() override { ++timesShown; }

    static inline Ref<SceneObject> place;
    int timesShown = 0;

private:
    void OnObjectiveStart() override { ObjectiveBubbleUtilities::SetIndicator(*this, place, true); }
    void OnEnd() override { ObjectiveBubbleUtilities::SetIndicator(*this, place, false); }
};

TEST(ObjectiveBubble, MarksThePlaceUntilItsObjectiveIsMet) {
    TestQuests test;
    Type::Register<MarkingLogic>();
    test.Write("mark.json", R"({"object": {"components": [{"type": "ObjectiveBubble"}]}})");
    test.Write("bubbles.json", R"({"object": {"components": [{"type": "Bubbles", "prefabs": ["mark"]}]}})");
    Assets::Get<Template>("bubbles")->Spawn();
    SceneObject& place = SceneObject::Create("gate");
    // Has to be set before Install, because the logic is made from the JSON and reads this static
    // when its objective starts.
    MarkingLogic::place = &place;
    test.Install(R"("a": {"id": 1, "objectives": [
        {"type": "MarkingLogic"}, {"type": "QuestLogicCollect", "Item": "items#wood 2"}]})");
    MarkingLogic& logic = *test.Running("a")->GetObject().FindBelow<MarkingLogic>();
    // The start of the objective has already asked for this mark. Asking again must not add a
    // second bubble.
    ObjectiveBubbleUtilities::SetIndicator(logic, &place, true);
    test.Step(64);

    const std::vector<Ref<ObjectiveBubble>> bubbles = place.FindAllBelow<ObjectiveBubble>();
    ASSERT_EQ(bubbles.size(), 1u);
    bubbles.front()->OnTap();
    EXPECT_EQ(logic.timesShown, 1);

    logic.Skip();
    test.Step(64);
    EXPECT_FALSE(place.FindBelow<ObjectiveBubble>()) << "the other objective is still open";
}

}  // namespace
}  // namespace Tolvar::SDK

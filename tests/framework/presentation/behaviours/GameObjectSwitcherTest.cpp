/*
 * Feeds numbers to a GameObjectSwitcher, first through its serialized field and then through
 * SetObjectIndex, and reads after a step which of three named children is active.
 */
#include "presentation/behaviours/GameObjectSwitcher.h"

#include "engine/types/Fields.h"
#include "presentation/BuiltObjects.h"

namespace Tolvar::SDK {
namespace {

using SwitchedObjects = BuiltObjects;

TEST_F(SwitchedObjects, ShowTheirChildrenByANumberOfAClip) {
    const std::string children = R"("children": [{"name": "a"}, {"name": "b"}, {"name": "c"}])";
    SceneObject& object = Build(R"({"components": [{"type": "GameObjectSwitcher"}], )" + children + "}");
    GameObjectSwitcher& switcher = *object.Find<GameObjectSwitcher>();
    const auto shown = [&] {
        std::string names;
        for (const SceneObject* child : object.Children()) names += child->IsActive() ? child->Name() : "";
        return names;
    };
    EXPECT_EQ(shown(), "");
    struct Case {
        float number;
        const char* shown;
    };
    // The cases share one switcher, so each starts from what the last one left: 0 has to hide the
    // c that 1350 showed, and -5 meets children that are already hidden.
    for (const Case& c : {Case{600, "b"}, Case{400, "b"}, Case{150, "a"}, Case{2400, "a"}, Case{1350, "c"}, Case{0, ""},
                          Case{-5, ""}}) {
        FieldContext context;
        ReadFields(switcher, {{"objectIndexSerialized", c.number}}, context);
        Step();
        EXPECT_EQ(shown(), c.shown) << c.number;
    }
    // The index counts from zero, so 1 is b.
    switcher.SetObjectIndex(1);
    Step();
    EXPECT_EQ(shown(), "b");
}

}  // namespace
}  // namespace Tolvar::SDK

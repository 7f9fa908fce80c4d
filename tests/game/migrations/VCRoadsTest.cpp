/*
 * Empties the saved highway and restarts, then loads the same save marked as version 1.0 to see
 * the road cells of the design return.
 */
#include "game/migrations/VCRoads.h"

#include "town/TestStreets.h"

namespace Tolvar::SDK {

namespace {

class VCRoadsTest : public TestStreets {
protected:
    VCRoadsTest()
        : TestStreets([] {
              RegisterTownTypes();
              Type::Register<VCRoads>();
          }) {}
};

TEST_F(VCRoadsTest, AnUpdateBringsBackTheDesignersCells) {
    Highway::Instance()->Deserialize(Get(), Json::Read(R"({"highway": []})"));
    Fill(SceneObject::Create("migrations").Add<VCRoads>(), R"({"Packs": [{"AnyVersion": true}]})");
    Restart();
    // The migration leaves a current save alone, even with a pack for any version.
    EXPECT_EQ(NodeAt(6, 6).Tags(), Node::Tag::Normal);
    ProfileDictionary old = Save();
    old["ver"] = "1.0";
    Load(old);
    EXPECT_EQ(NodeAt(6, 6).Tags(), Node::Tag::Road);
}

}  // namespace

}  // namespace Tolvar::SDK

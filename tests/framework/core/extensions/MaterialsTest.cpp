/*
 * Checks how a material is swapped for another of its family: normal, additive or grayscale, in
 * the column order of the JSON table. The fixture registers materials by name, and Fill builds a
 * Materials component from JSON, from which the static calls then answer. Swaps made with a key
 * remember where they came from, so the order of calls in that test matters.
 */
#include "core/extensions/Materials.h"

#include "core/TestCore.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Graphic.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {
namespace {

// Turns the names in the JSON text into the registered materials.
class MaterialNames final : public FieldContext {
    Object* Find(std::string_view reference, const Type&) override { return Assets::Get<Material>(reference).Get(); }
};

class MaterialsTest : public testing::Test {
protected:
    MaterialsTest() {
        for (const char* name : {"plain", "plain+", "plain-", "mask", "mask+", "alien"}) {
            Assets::Add(name, MakeOwned<Material>()).SetName(name);
        }
    }
    void Fill(const char* more = "") {
        SceneObject& object = SceneObject::Create("materials");
        // The object stays inactive while the fields are read, so the component is switched on
        // with its table complete.
        object.SetActive(false);
        Materials& materials = object.Add<Materials>();
        MaterialNames context;
        // Doubled braces are literal ones for fmt. The single pair takes extra fields, which must
        // begin with a comma.
        const std::string text = fmt::format(R"({{ "list": {{ "Grayscale": "plain-" }},
            "swaps": [ ["plain", "plain+", "plain-"], ["mask", "mask+", null], ["alien", "plain+", null] ] {} }})",
                                             more);
        ReadFields(materials, *Json::Read(text).Map(), context);
        object.SetActive(true);
    }
    static Ref<Material> Get(const char* name) { return Assets::Get<Material>(name); }

    // Must stay before icon: members are built in this order, and icon is made in the running
    // core.
    TestCore core;
    SceneObject& icon = SceneObject::Create("icon");
};

TEST_F(MaterialsTest, GivesSharedOnes) {
    EXPECT_EQ(Materials::Get(MaterialType::Grayscale), nullptr);
    Fill();
    EXPECT_EQ(Materials::Get(MaterialType::Grayscale), Get("plain-"));
    EXPECT_EQ(Materials::Get(MaterialType::Ice), nullptr);
}

TEST_F(MaterialsTest, SwapsWithinAFamily) {
    using enum SpriteMode;
    Fill();
    EXPECT_EQ(Materials::Swap(Get("plain"), Additive), Get("plain+"));
    EXPECT_EQ(Materials::Swap(Get("plain-"), Normal), Get("plain"));
    EXPECT_EQ(Materials::Swap(Get("plain+"), Normal), Get("plain")) << "the first family counts";
    EXPECT_EQ(Materials::Swap(Get("mask"), Grayscale), Graphic::DefaultMaterial()) << "it has no gray one";
    // Given two modes, Swap goes from the first to the second, and a material that isn't of the
    // first comes back unchanged.
    EXPECT_EQ(Materials::Swap(Get("plain+"), Normal, Grayscale), Get("plain+")) << "it isn't a normal one";
    EXPECT_EQ(Materials::Swap(Get("mask+"), Additive, Normal), Get("mask"));
}

TEST_F(MaterialsTest, AKeyLeadsBack) {
    using enum SpriteMode;
    Fill();
    // By itself, plain+ would lead back to "plain".
    EXPECT_EQ(Materials::Swap(&icon, Get("alien"), Additive), Get("plain+"));
    // Repeating a mode must keep alien as the remembered origin, or the step back below would lose
    // it.
    EXPECT_EQ(Materials::Swap(&icon, Get("plain+"), Additive), Get("plain+"));
    EXPECT_EQ(Materials::Swap(&icon, Get("plain+"), Normal), Get("alien"));
    EXPECT_EQ(core.TakeLog(), "");
    // Without a key this swap gives plain; with a key and nothing remembered, the material comes
    // back unchanged and the failure is logged.
    EXPECT_EQ(Materials::Swap(&icon, Get("plain+"), Normal), Get("plain+")) << "the key is forgotten";
    EXPECT_EQ(core.TakeLog(), "Unable to locate swap data for plain+ as mode Normal");
    EXPECT_EQ(Materials::Swap(&icon, Get("mask+"), Additive, Normal), Get("mask"));
    EXPECT_EQ(Materials::Swap(&icon, Get("mask"), Additive, Normal), Get("mask"));
    EXPECT_EQ(core.TakeLog(), "Unable to locate swap data for mask as mode Additive");
}

TEST_F(MaterialsTest, StrangersMayCountAsTheFirstFamily) {
    Fill(R"(, "useUnknownMode": true)");
    // plain- stands in the grayscale column alone; useUnknownMode still gets it the first family's
    // additive one.
    EXPECT_EQ(Materials::Swap(&icon, Get("plain-"), SpriteMode::Additive), Get("plain+"));
}

}  // namespace
}  // namespace Tolvar::SDK

/*
 * Puts several ShaderBlock components of different value types on one object and checks what they
 * write into the values of a shared SpriteView. A block writes nothing until it is used; then
 * Toggle, Activate or Deactivate choose between its two values, and the operation "Value" sets one
 * directly. Numbers are read back by property name, textures as a list.
 */
#include "presentation/materials/ShaderBlockProperty.h"

#include "engine/drawing/SpriteView.h"
#include "engine/drawing/Texture.h"
#include "engine/TestEngine.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {
namespace {

TEST(ShaderBlockProperty, DrivesTheValuesOfOneDrawable) {
    TestEngine engine;
    SceneObject& object = SceneObject::Create("tree");
    auto& view = object.Add<SpriteView>();
    FieldContext context;
    // The value type appears in no parameter, so it cannot be deduced, and calls have to name it
    // through operator().
    const auto add = [&]<class T>(const char* name, Value on, Value off) -> ShaderBlock<T>& {
        auto& block = object.Add<ShaderBlock<T>>();
        ReadFields(block,
                   {{"meshRenderer", Ref(&view)}, {"propertyName", name}, {"enableValue", on}, {"disableValue", off}},
                   context);
        return block;
    };
    // Returns the first four numbers, or none if nothing has been written under that name, which
    // keeps "not set" apart from zeros.
    const auto numbers = [&](const char* name) {
        const Gpu::ShaderValue* value = view.Values().Find(Gpu::ShaderValue::Name(name));
        return value != nullptr ? std::vector(value->numbers.begin(), value->numbers.begin() + 4)
                                : std::vector<float>();
    };
    auto& share = add.operator()<float>("share", 1.0f, 0.25f);
    auto& tint = add.operator()<Color>("tint", "#ff0000", "#0000ff");
    EXPECT_EQ(numbers("share"), std::vector<float>()) << "the material's own until it is used";

    share.Toggle(false);
    EXPECT_EQ(share.PropertyValue(), 0.25f);
    // Off first and then on, so that red has to replace a blue already written.
    tint.Deactivate();
    tint.Activate();
    EXPECT_EQ(numbers("tint"), (std::vector<float>{1, 0, 0, 1}));
    // A single number fills the first place and leaves zeros in the rest. It is still there after
    // the tint was written, so one block does not wipe out another's value.
    EXPECT_EQ(numbers("share"), (std::vector<float>{0.25f, 0, 0, 0})) << "several share one drawable";

    // Files and scripts know it by its name.
    auto& place = add.operator()<std::array<float, 4>>("place", Json::Read("[0, 0, 0, 1]"), Json::Read("[0, 0, 0, 0]"));
    Type::Of(place).FindOperation("Value")->Call(place, Json::Read("[1, 2, 3, 4]"));
    EXPECT_EQ(numbers("place"), (std::vector<float>{1, 2, 3, 4}));
    // The text "0.5" is turned into a number on the way, as reading the property back shows.
    Type::Of(share).FindOperation("Value")->Call(share, "0.5");
    EXPECT_EQ(Type::Of(share).FindProperty("Value")->Read(share), Value(0.5f));

    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(1, 1));
    // A texture goes into a list of its own, and the blocks that hold numbers add nothing to it.
    add.operator()<Ref<Texture>>("mask", Ref<Texture>(texture), {}).Activate();
    EXPECT_EQ(view.Values().Textures(), std::vector{Ref<Texture>(texture)});
    EXPECT_EQ(engine.TakeLog(), "");
}

}  // namespace
}  // namespace Tolvar::SDK

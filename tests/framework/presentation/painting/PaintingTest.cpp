/*
 * Draws into painted textures on a real graphics context and reads pixels back to check them.
 * Assets own a texture, painters and repackers provide one, and proxies and senders pass it on to
 * another texture or to shaders. They are tied together by a global texture-changed event, which
 * the fixture counts and which repackers with auto-update answer by packing again. Most helpers
 * fill fields by name, as loaded data would, and components get their fields before their object
 * is switched on.
 */
#include "core/TestCore.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ContentFolders.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/MeshView.h"
#include "engine/gpu/Picture.h"
#include "engine/gpu/Shader.h"
#include "engine/types/Fields.h"
#include "engine/values/ValueList.h"
#include "presentation/painting/TexturePainter.h"
#include "presentation/painting/TexturePainterAssetProxy.h"
#include "presentation/painting/TexturePainterUtilities.h"
#include "presentation/painting/TextureRepacker.h"
#include "presentation/painting/TextureSendToShader.h"
#include "presentation/painting/WaterMeshGenerator.h"
#include "presentation/Types.h"

namespace Tolvar::SDK {
namespace {

using Gpu::Near;

// Masks are sets of bits: 5 is red and blue, so it counts two channels and gives the vector 1, 0,
// 1, 0. With true as second argument the vector is inverted, so green alone becomes 1, 0, 1, 1.
TEST(ChannelMask, ChoosesChannels) {
    using enum ChannelMask;
    constexpr auto RedAndBlue = static_cast<ChannelMask>(5);
    EXPECT_EQ(ExChannelMask::GetChannelsUsed(RGBA), 4);
    EXPECT_EQ(ExChannelMask::GetChannelsUsed(RedAndBlue), 2);
    EXPECT_EQ(ExChannelMask::GetChannelName(4), "RGBA");
    // Names go by number and not by bits: 4 is "RGBA", and 5, a valid mask above, has no name.
    EXPECT_EQ(ExChannelMask::GetChannelName(5), "?");
    EXPECT_EQ(ExChannelMask::GetVectorMask(RedAndBlue), (Color{1, 0, 1, 0}));
    EXPECT_EQ(ExChannelMask::GetVectorMask(G, true), (Color{1, 0, 1, 1}));
    // Element 10 is the third on the diagonal of a 4 by 4 matrix (2 * 4 + 2), the place of blue.
    EXPECT_EQ(ExChannelMask::GetMatrixMask(RedAndBlue).m[10], 1);
}

/// Painted textures on a graphics card, with the shaders of the game.
class PaintingTest : public testing::Test {
protected:
    using Fields = std::initializer_list<std::pair<const char*, Value>>;

    PaintingTest() {
        RegisterPresentationTypes();
        Gpu::Shader::SetFolders(ContentFolders::WithSamples());
        // Counts changes of any texture, not of a certain one, so tests that need an exact number
        // set the counter to 0 first or start from a single asset.
        TexturePainterUtilities::OnTextureChanged.Add(&listener, [this](Ref<Texture>) { ++changes; });
    }
    // The folders are static and would otherwise stay set for tests of other fixtures.
    ~PaintingTest() override { Gpu::Shader::SetFolders({}); }

    static Shared<ValueMap> Map(Fields fields) {
        auto map = MakeShared<ValueMap>();
        for (const auto& [name, value] : fields) map->Set(name, value);
        return map;
    }
    // Writes the fields by their described names and returns the same object, so a call can be
    // chained to it.
    template<class T>
    static T& Fill(T& object, Fields fields) {
        FieldContext context;
        ReadFields(object, *Map(fields), context);
        return object;
    }
    /// A component whose fields are filled before it goes on.
    template<class T>
    static T& Place(const char* name, Fields fields, bool isOn = true) {
        SceneObject& object = SceneObject::Create(name);
        // Adding the component to an active object would switch it on with its default fields,
        // before Fill has run.
        object.SetActive(false);
        T& component = Fill(object.Add<T>(), fields);
        object.SetActive(isOn);
        return component;
    }
    // Makes a 4 by 4 asset of one colour, which raises one change. The caller must keep the
    // result, since sources and targets refer to it without owning it.
    static Owned<TexturePainterAsset> Painted(const char* color) {
        Owned<TexturePainterAsset> asset = MakeOwned<TexturePainterAsset>();
        Fill(*asset, {{"size", 4}, {"baseColor", color}}).TextureCreate();
        return asset;
    }
    // A single pixel stands for the whole picture, as the tests draw in one colour throughout.
    static Color8 PixelOf(const IPaintedTextureProvider& provider) {
        return provider.GetReadableTexture()->Picture().Read().At(1, 2);
    }
    // An empty owner turns into a null asset, which is how a missing source is written.
    static Value Source(const Owned<TexturePainterAsset>& asset, const char* mask) {
        return Map({{"Asset", asset ? Value(Ref(asset.Get())) : Value()}, {"Mask", mask}});
    }
    static Value List(std::initializer_list<Value> items) {
        auto list = MakeShared<ValueList>();
        for (const Value& item : items) list->push_back(item);
        return list;
    }

    // Stands first, so the graphics context exists before the core is built and is still there
    // while the core is taken down. The window stays hidden.
    Gpu::Window window{{.width = 8, .height = 8, .visible = false}};
    TestCore core;
    SceneObject& listener = SceneObject::Create("listener");
    int changes = 0;
};

TEST_F(PaintingTest, AnAssetOwnsATextureAndTakesOverWhatIsDrawn) {
    const Owned<TexturePainterAsset> asset = Painted("#10203040");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(PixelOf(*asset), (Color8{0x10, 0x20, 0x30, 0x40}));
    // The texture is already valid, so this neither makes a new one nor raises a change.
    asset->TextureCreate();
    EXPECT_EQ(changes, 1);

    const Ref<Texture> old = asset->GetTexture();
    // A new size only makes the texture invalid; the asset keeps no usable texture until
    // TextureRecreate, which ends the old one and fills the new one with the base colour.
    asset->SetSize(8);
    EXPECT_FALSE(asset->TextureIsValid());
    asset->TextureRecreate();
    EXPECT_TRUE(asset->TextureIsValid());
    EXPECT_FALSE(old);
    EXPECT_EQ(asset->Width(), 8);
    EXPECT_EQ(PixelOf(*asset), (Color8{0x10, 0x20, 0x30, 0x40}));

    // Alpha is 0 while the colours aren't, so the result shows that pixels are copied: blending or
    // multiplying by alpha would lose 9, 8, 7.
    asset->Apply(Gpu::Texture(Gpu::Pixels(8, 8, Gpu::PixelFormat::Rgba8, {9, 8, 7, 0}), {.premultiplied = false}));
    EXPECT_EQ(PixelOf(*asset), (Color8{9, 8, 7, 0}));
}

TEST_F(PaintingTest, AProxyWritesItsChannelsOnly) {
    const Gpu::Texture drawn(Gpu::Pixels(4, 4, Gpu::PixelFormat::Rgba8, {1, 2, 3, 4}), {.premultiplied = false});
    struct Case {
        const char* mask;
        Color8 result;
    };
    for (const Case& c :
         {Case{"G", {0x10, 2, 0x30, 0x40}}, Case{"R,A", {1, 0x20, 0x30, 4}}, Case{"RGBA", {1, 2, 3, 4}}}) {
        const Owned<TexturePainterAsset> asset = Painted("#10203040");
        TexturePainterAssetProxy proxy;
        // Without a target this does nothing and logs nothing, as the empty log at the end
        // confirms.
        proxy.Apply(drawn);
        // Only channels in the mask are taken from the drawn 1, 2, 3, 4. With "G" the 0x20 becomes
        // 2 and the other three keep the asset's values.
        Fill(proxy, {{"target", Ref(asset.Get())}, {"mask", c.mask}}).Apply(drawn);
        EXPECT_TRUE(Near(PixelOf(proxy), c.result)) << c.mask << ": " << testing::PrintToString(PixelOf(proxy));
    }
    EXPECT_EQ(core.TakeLog(), "");
}

// A painter without data creates its own: 256 by 256, white and named after its object.
TEST_F(PaintingTest, AHolderWithoutDataMakesItsOwn) {
    const Owned<TexturePainterAsset> asset = Painted("#000000");
    auto& painter = Place<TexturePainter>("water", {});
    EXPECT_EQ(painter.Size(), (Cell{256, 256}));
    EXPECT_EQ(PixelOf(painter), Gpu::White8);
    EXPECT_EQ(dynamic_cast<Object&>(*painter.Data()).Name(), "Local: water");

    painter.SetData(asset.Get());
    EXPECT_EQ(painter.GetTexture(), asset->GetTexture());
    // Given itself as data, the painter returns to its own texture instead of asking itself for
    // ever.
    painter.SetData(&painter);
    EXPECT_EQ(painter.Width(), 256);
}

// With no OptionalTarget the sender writes to the global shader values. The painter has to keep
// these current when its data changes and take them back when its target does.
TEST_F(PaintingTest, ShadersGetTheTextureWhileThePainterIsOn) {
    const int texture = Gpu::ShaderValue::Name("_PainterTexture"), matrix = Gpu::ShaderValue::Name("_PainterTransform");
    const auto numbers = [&](const ShaderValues& values) { return values.Find(matrix)->numbers; };
    auto& view = Place<MeshView>("view", {});
    auto& painter = Place<TexturePainter>("painter", {});
    const auto sender = MakeShared<TextureSendToShader>();
    painter.SetTarget(sender);
    EXPECT_EQ(Drawing::Globals().Find(texture)->texture, &painter.GetTexture()->Picture());
    // The painter lies unturned and unscaled at the origin, so one unit is one of 256 pixels.
    EXPECT_EQ(numbers(Drawing::Globals())[0], 1.0f / 256);

    const Owned<TexturePainterAsset> other = Painted("#000000");
    painter.SetData(other.Get());
    EXPECT_EQ(Drawing::Globals().Find(texture)->texture, &other->GetTexture()->Picture());

    painter.SetTarget(nullptr);
    // Taking back leaves the entry in place with a null texture and an identity matrix, rather
    // than removing it.
    EXPECT_EQ(Drawing::Globals().Find(texture)->texture, nullptr);
    EXPECT_EQ(numbers(Drawing::Globals()), std::to_array(Matrix4().m));

    sender->OptionalTarget = &view;
    // An empty property name means that the matrix isn't sent at all.
    sender->MatrixProperty = "";
    painter.SetTarget(sender);
    EXPECT_EQ(view.Values().Find(texture)->texture, &painter.GetTexture()->Picture());
    EXPECT_EQ(view.Values().Find(matrix), nullptr);
    // The globals are emptied first, so anything written there once the view is gone would be
    // found.
    Drawing::Globals().Clear();
    view.GetObject().DestroyNow();
    painter.SetEnabled(false);
    EXPECT_EQ(Drawing::Globals().Find(texture), nullptr) << "the end of one view concerns no other";
}

// The matrix leads from the world to texture coordinates, with the painter's origin at 0.5, 0.5.
// The point 64, -32 therefore lands at 0.5 + 64 / 256 = 0.75 and 0.5 - 32 / 256 = 0.375, whatever
// the parent's place and scale or the painter's turn.
TEST_F(PaintingTest, APointOfThePainterIsFoundInItsTexture) {
    SceneObject& parent = SceneObject::Create("parent");
    parent.SetPosition({3, 4, 5});
    parent.SetLocalScale({0.5f, 0.5f, 0.5f});
    auto& painter = Place<TexturePainter>("painter", {});
    painter.GetObject().SetParent(&parent, SceneObject::Keep::LocalPlace);
    painter.GetObject().SetLocalPosition({1, 0, 2});
    const auto sender = MakeShared<TextureSendToShader>();
    painter.SetTarget(sender);
    // At 90 degrees about x the painter's y runs along the world's z, so a matrix that regarded
    // only x and y of the world would fail here.
    for (const Vec3 degrees : {Vec3{0, 0, 0}, Vec3{0, 0, 30}, Vec3{45, 0, 0}, Vec3{45, 0, 30}, Vec3{90, 0, 0}}) {
        painter.GetObject().SetLocalRotation(Quaternion::Euler(degrees));
        const Vec3 found = sender->CalculateMatrix()->Point(painter.GetObject().ToWorld().Point({64, -32, 0}));
        EXPECT_NEAR(found.x, 0.75f, 1e-4f) << degrees.x << ' ' << degrees.z;
        EXPECT_NEAR(found.y, 0.375f, 1e-4f) << degrees.x << ' ' << degrees.z;
    }
}

// Chosen channels are put side by side into R, G, B, A in the order of the sources, whatever
// channel they come from. Taking A of the first and R, G, B of the second gives 0x40, 0x50, 0x60,
// 0x70. A missing source still takes up its places, with zeros, and unused places are 0 too.
TEST_F(PaintingTest, ARepackerFillsChannelsInTurn) {
    const Owned<TexturePainterAsset> a = Painted("#10203040"), b = Painted("#50607080"), none;
    struct Case {
        const char* name;
        Value textures;
        Color8 result;
    };
    for (const Case& c : {Case{"two sources", List({Source(a, "R,G"), Source(b, "B")}), {0x10, 0x20, 0x70, 0}},
                          Case{"one missing", List({Source(none, "R,G"), Source(b, "B")}), {0, 0, 0x70, 0}},
                          Case{"moved up", List({Source(a, "A"), Source(b, "R,G,B")}), {0x40, 0x50, 0x60, 0x70}}}) {
        auto& repacker = Place<TextureRepacker>("map", {{"textures", c.textures}});
        repacker.Pack();
        EXPECT_TRUE(Near(PixelOf(repacker), c.result)) << c.name << ": " << testing::PrintToString(PixelOf(repacker));
    }
    // Four channels and one more don't fit into a texture, and this is an exception rather than a
    // cut-off result.
    EXPECT_THROW(Place<TextureRepacker>("full", {{"textures", List({Source(a, "RGBA"), Source(b, "R")})}}).Pack(),
                 std::out_of_range);
    std::string error;
    // The check looks at the masks alone, so it needs no assets: 4 + 1 = 5.
    EXPECT_FALSE(TextureRepacker::CheckTextures({{{}, ChannelMask::RGBA}, {{}, ChannelMask::R}}, error));
    EXPECT_EQ(error, "Using 5 channels, while only 4 channels available");
    EXPECT_TRUE(TextureRepacker::CheckTextures({{{}, ChannelMask::RGBA}}, error));
}

TEST_F(PaintingTest, ARepackerFollowsItsSources) {
    const Owned<TexturePainterAsset> source = Painted("#00ff00");
    // Auto-update packs as soon as the object goes on. The source's green lands in red, the first
    // free place.
    auto& first = Place<TextureRepacker>("first", {{"textures", List({Source(source, "G")})}, {"autoUpdate", true}});
    EXPECT_EQ(PixelOf(first), (Color8{255, 0, 0, 0}));
    auto& second = Place<TextureRepacker>(
        "second", {{"textures", List({Map({{"Asset", Ref(&first)}, {"Mask", "R"}}), Map({{"Asset", Value()}})})}});
    second.SetAutoUpdate(true);
    // Asking twice must not subscribe twice, or the count of 3 below would be higher.
    second.SetAutoUpdate(true);

    changes = 0;
    source->GetTexture()->Picture().Fill(Black);
    // Filling the picture tells nobody, so the change is announced here. It passes from the source
    // to the first repacker and on to the second, which makes three changes.
    TexturePainterUtilities::CallTextureChanged(*source);
    EXPECT_EQ(PixelOf(second), (Color8{0, 0, 0, 0}));
    EXPECT_EQ(changes, 3);

    // Two that take from each other come to an end.
    Fill(first, {{"textures", List({Map({{"Asset", Ref(&second)}, {"Mask", "R"}}), Source(source, "R")})}});
    TexturePainterUtilities::CallTextureChanged(*source);
    // The counter still holds the three from above, so the circle may add six at most.
    EXPECT_LT(changes, 10);

    first.SetEnabled(false);
    changes = 0;
    // A disabled repacker no longer listens, and the second one hears of nothing new, so just the
    // source's own change counts.
    TexturePainterUtilities::CallTextureChanged(*source);
    EXPECT_EQ(changes, 1);
}

// The generator's own MeshView gets the control texture as "_Control". A change of that texture
// must not build a mesh here; the log holds a single message about it.
TEST_F(PaintingTest, WaterShowsItsTexture) {
    const Owned<TexturePainterAsset> control = Painted("#00ff00");
    auto& water = Place<WaterMeshGenerator>("water", {{"textureProvider", Ref(control.Get())}});
    EXPECT_EQ(water.Find<MeshView>()->Values().Find(Gpu::ShaderValue::Name("_Control"))->texture,
              &control->GetTexture()->Picture());
    TexturePainterUtilities::CallTextureChanged(*control);
    EXPECT_EQ(core.TakeLog(), "Mesh generation is editor-only");
}

}  // namespace
}  // namespace Tolvar::SDK

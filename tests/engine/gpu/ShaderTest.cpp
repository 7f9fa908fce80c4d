/*
 * Writes small shaders into a temporary folder, draws with them and reads one pixel back. The
 * fixture points Shader at that folder and collects the log, so the tests can check both the
 * colour and what was reported. A shader has to be written before the first draw that names it.
 */
#include "engine/gpu/Shader.h"

#include <fstream>

#include "engine/gpu/Picture.h"
#include "engine/log/Log.h"

namespace Engine::Gpu {

/// Shaders from files of its own, and what the log says about them.
class ShaderTest : public PictureTest {
protected:
    void SetUp() override {
        std::filesystem::create_directories(folder / "shaders");
        Shader::SetFolders(folder);
        // The filter holds a pointer to the fixture, so TearDown has to reset the log before the
        // fixture is gone.
        Log::SetFilter([this](const LogMessage& message) {
            log.push_back(message.text);
            return false;
        });
    }
    void TearDown() override {
        Log::Reset();
        Shader::SetFolders({});
        std::filesystem::remove_all(folder);
    }

    void Write(const std::string& name, const std::string& text) {
        std::ofstream(folder / "shaders" / (name + ".glsl")) << text;
    }

    // Offers values on three levels: those of the pass, those the paint shares and the paint's
    // own. The clear is black, so a black result means that nothing reached the pixel or that the
    // shader gave black.
    Color8 Draw(const std::string& name, std::span<const ShaderValue> passValues = {},
                std::span<const ShaderValue> values = {}, std::span<const ShaderValue> ownValues = {}) {
        Pass({.clear = Black, .values = passValues})
            .Draw({.shader = &Shader::Find(name), .values = values, .ownValues = ownValues}, {{0, 0}, {8, 8}});
        return window.Read().At(1, 1);
    }

    // The process number keeps test programs that run at the same time out of each other's
    // folders.
    std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("shaders" + std::to_string(getpid()));
    std::vector<std::string> log;
};

TEST_F(ShaderTest, TakesTheNearestValue) {
    Write("flat", "uniform vec4 paint; void main() { pixel = paint; }");
    const int paint = ShaderValue::Name("paint");
    const std::array red{ShaderValue(paint, Color::FromHex(0xff0000))},
        green{ShaderValue(paint, Color::FromHex(0x00ff00))}, blue{ShaderValue(paint, Color::FromHex(0x0000ff))};
    // The paint's own values win over its shared ones, and those over the values of the pass. Each
    // draw drops one level, and the last has none.
    EXPECT_EQ(Draw("flat", red, green, blue), Blue8);
    EXPECT_EQ(Draw("flat", red, green), Green8);
    EXPECT_EQ(Draw("flat", red), Red8);
    EXPECT_EQ(Draw("flat"), Black8) << "a value left over from the last draw";
    EXPECT_THAT(log, testing::IsEmpty());
}

TEST_F(ShaderTest, TakesEveryKindOfValueAndMovesVertices) {
    Write("all", R"(uniform float shift;
#ifdef VERTEX
void main() { Place(vertexPosition + vec3(shift, 0, 0)); }
#else
uniform sampler2D control;
uniform mat4 remap;
uniform int count;
uniform vec3 light;
void main() { pixel = vec4((remap * texture(control, uv)).rgb * light * float(count), 1); }
#endif)");
    const Texture control(Pixels(1, 1, PixelFormat::Rgba8, {0, 0, 0, 100}), {.premultiplied = false});
    Matrix4 opacityToGreen{{}};
    // The matrix is stored by columns, so 13 = 3 × 4 + 1 is the fourth column and second row:
    // opacity goes in and green comes out. An opacity of 100 times a count of 2 gives the green of
    // 200 expected below.
    opacityToGreen.m[13] = 1;
    const std::array values{
        ShaderValue(ShaderValue::Name("control"), &control), ShaderValue(ShaderValue::Name("remap"), opacityToGreen),
        ShaderValue(ShaderValue::Name("count"), 2.0f), ShaderValue(ShaderValue::Name("light"), Vec3{1, 1, 1})};
    EXPECT_TRUE(Near(Draw("all", values), {0, 200, 0, 255}));
    // Until now shift had no value and left the rectangle in place. Moved by 4 it covers x from 4
    // on, so pixel 1 keeps the black of the clear.
    const std::array shift{ShaderValue(ShaderValue::Name("shift"), 4.0f)};
    EXPECT_EQ(Draw("all", values, shift), Black8);
    EXPECT_THAT(log, testing::IsEmpty());
}

TEST_F(ShaderTest, FaultsAreToldOnceAndDrawNothing) {
    Write("broken", "void main() {\n    pixel = vec4(1);\n    nonsense;\n}\n");
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Draw("broken"), Black8);
        EXPECT_EQ(Draw("absent"), Black8);
    }
    ASSERT_EQ(log.size(), 2u);
    EXPECT_THAT(log[0], testing::AllOf(testing::HasSubstr("broken"), testing::HasSubstr(":3(")));
    EXPECT_THAT(log[1], testing::HasSubstr("absent.glsl"));
}

}  // namespace Engine::Gpu

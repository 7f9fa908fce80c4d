#include "core/extensions/FileController.h"

#include <thread>

#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/scene/SceneObject.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

class Reader final : public Component {
public:
    static void Describe(TypeBuilder<Reader>& type) { type.Name("Reader").Base<Component>(); }
    Routine<> Read(std::string path) { picture = co_await FileController::GetTextureAsync(path); }
    Owned<Texture> picture;
};

TEST(FileController, KeepsPictures) {
    const TemporaryFolder folder;
    TestEngine engine;
    const std::string path = folder / "a/b/portrait.png", damaged = folder / "damaged.png";
    const auto read = [&](const std::string& file) {
        Reader& reader = SceneObject::Create("reader").Add<Reader>();
        const RoutineRef<> reading = reader.Start(reader.Read(file));
        for (int i = 0; i < 1000 && reading.IsRunning(); ++i) {
            engine.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(reading.End(), RoutineEnd::Done);
        return reader.picture ? reader.picture->Width() : 0;
    };
    EXPECT_EQ(read(path), 0);
    for (const int width : {300, 5}) {
        EXPECT_TRUE(FileController::SaveTextureAsPng(Texture(Gpu::Texture(width, 2)), path));
        EXPECT_EQ(read(path), width);
    }
    EXPECT_FALSE(FileController::SaveTextureAsPng(Texture(Gpu::Texture(1, 1)), path + "/c.png"));

    Files::Write(damaged, std::string(500, 'x'));
    EXPECT_EQ(read(damaged), 0);
    EXPECT_FALSE(Files::Exists(damaged));
}

}  // namespace
}  // namespace Tolvar::SDK

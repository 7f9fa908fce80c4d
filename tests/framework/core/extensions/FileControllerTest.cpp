/*
 * Checks saving and loading of pictures and text by coroutines, and the plain file checks beside
 * them. File work goes on while the engine is stepped, so FinishFileWork drives the engine until a
 * routine has ended, and results are read after that. Some saves are started without waiting for
 * them, and the read that follows must still see what they wrote.
 */
#include "core/extensions/FileController.h"

#include <thread>

#include "core/runtime/SmartCoroutine.h"
#include "engine/device/DeviceStandIn.h"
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
    // The result goes into a member, where it outlives the routine and the test can read it.
    Routine<> Read(std::string path) { picture = co_await FileController::GetTextureAsync(path); }
    Owned<Texture> picture;
};

RoutineEnd FinishFileWork(TestEngine& engine, const RoutineRef<>& work) {
    // The real pause gives file work time between engine steps; the limit of 5000 rounds keeps a
    // stuck routine from hanging the test.
    for (int i = 0; i < 5000 && work.IsRunning(); ++i) {
        engine.Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return work.End();
}

TEST(FileController, KeepsPictures) {
    const TemporaryFolder folder;
    TestEngine engine;
    const std::string path = folder / "a/b/portrait.png", damaged = folder / "damaged.png";
    const auto read = [&](const std::string& file) {
        Reader& reader = SceneObject::Create("reader").Add<Reader>();
        EXPECT_EQ(FinishFileWork(engine, reader.Start(reader.Read(file))), RoutineEnd::Done);
        return reader.picture ? reader.picture->Width() : 0;
    };
    EXPECT_EQ(read(path), 0);
    // The first save also has to create the folders a/b; the second shows that a save replaces the
    // picture already there.
    for (const int width : {300, 5}) {
        SmartCoroutine::Start(FileController::SaveTextureAsPng(Texture(Gpu::Texture(width, 2)), path));
        EXPECT_EQ(read(path), width);
    }
    // portrait.png is a file, so it can't serve as the folder for c.png, and the write fails with
    // a log entry.
    FinishFileWork(
        engine, SmartCoroutine::Start(FileController::SaveTextureAsPng(Texture(Gpu::Texture(1, 1)), path + "/c.png")));
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("Can't write"));

    Files::Write(damaged, std::string(500, 'x'));
    EXPECT_EQ(read(damaged), 0);
    // The read deletes a file that it can't decode.
    EXPECT_FALSE(Files::Exists(damaged));
}

Routine<> LoadTextInto(std::string path, std::string* text) { *text = co_await FileController::LoadTextFile(path); }

TEST(FileController, AppendsAndReadsInOrderOfArrival) {
    const TemporaryFolder folder;
    TestEngine engine;
    std::string text;
    for (const char* part : {"one ", "café"}) SmartCoroutine::Start(FileController::SaveFile(folder / "log", part));
    FinishFileWork(engine, SmartCoroutine::Start(LoadTextInto(folder / "log", &text)));
    // The parts are joined in the order they were started, and the letter outside ASCII becomes a
    // question mark.
    EXPECT_EQ(text, "one caf?");
    FinishFileWork(engine, SmartCoroutine::Start(LoadTextInto(folder / "missing", &text)));
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("Can't read"));
}

TEST(Files, ChecksTheNearestFolderAndTheDataDisk) {
    const TemporaryFolder folder;
    TestEngine engine;
    const DeviceStandIn device({.dataFolder = folder.path});
    // The path doesn't exist, so the answer comes from the nearest folder above it that does.
    EXPECT_TRUE(Tools::Files::HasWritePermission(folder / "not/yet"));
    EXPECT_FALSE(Tools::Files::HasWritePermission("nowhere/else"));
    EXPECT_EQ(engine.TakeLog(), "Parent directory not found, path: nowhere ");
    EXPECT_TRUE(Tools::Files::EnoughFreeSpace(1, "any"));
    EXPECT_FALSE(Tools::Files::EnoughFreeSpace(UINT64_MAX, "any"));
    Files::Write(folder / "note", "hello");
    // Despite its leading slash, the path is taken from the device's data folder.
    EXPECT_EQ(Tools::Files::LoadFromFile("/note"), "hello");
}

}  // namespace
}  // namespace Tolvar::SDK

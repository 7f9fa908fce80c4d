#include "core/extensions/FileController.h"

#include <filesystem>
#include <future>

#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"

namespace Tolvar::SDK {

namespace {

Gpu::Pixels ReadPicture(const std::string& path) {
    const std::vector<uint8_t> file = Files::ReadBytes(path);
    if (file.empty()) return {};
    try {
        return Gpu::Pixels::Decode(file);
    } catch (const std::exception&) {
        Files::Delete(path);
        return {};
    }
}

}  // namespace

bool FileController::SaveTextureAsPng(const Texture& texture, const std::string& path) {
    const std::string folder = std::filesystem::path(path).parent_path();
    return (folder.empty() || Files::MakeFolder(folder)) &&
           Files::Write(path, std::span<const uint8_t>(texture.Picture().Read().EncodePng()));
}

Routine<Owned<Texture>> FileController::GetTextureAsync(std::string path) {
    std::future<Gpu::Pixels> reading = std::async(std::launch::async, &ReadPicture, std::move(path));
    co_await Until{[&reading] { return reading.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }};
    const Gpu::Pixels picture = reading.get();
    co_return picture.width > 0 ? MakeOwned<Texture>(Gpu::Texture(picture)) : Owned<Texture>();
}

}  // namespace Tolvar::SDK

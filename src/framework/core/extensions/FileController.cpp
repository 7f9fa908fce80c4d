/*
 * Runs file work off the calling thread, one job after another. The FileController functions hand
 * their work to InTurn, which waits for the shared slot and then passes the work to InBackground.
 * Writers report failure as a bool that WriteInTurn turns into an exception, and text and byte
 * reads throw through ReadOrThrow, whereas an unreadable image comes back empty. The functions in
 * Tools::Files don't queue and do their work directly in the call.
 */
#include "core/extensions/FileController.h"

#include <algorithm>
#include <filesystem>

#include "core/runtime/InBackground.h"
#include "engine/assets/Assets.h"
#include "engine/assets/TextAsset.h"
#include "engine/device/Device.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/routines/OneSlot.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

namespace {

Gpu::Pixels ReadPicture(const std::string& path) {
    const std::vector<uint8_t> file = Files::ReadBytes(path);
    if (file.empty()) return {};
    try {
        return Gpu::Pixels::Decode(file);
    } catch (const std::exception&) {
        // This runs while the slot is held, so no other queued job is using the file.
        Files::Delete(path);
        return {};
    }
}

// Exists only while there is file work.
struct FileSlot final : Counted {
    static inline Ref<FileSlot> current;
    OneSlot slot;
};

// Runs `work` on another thread once all earlier work is done.
template<class Result>
Routine<Result> InTurn(std::function<Result()> work) {
    const Shared<FileSlot> files =
        FileSlot::current ? Shared<FileSlot>(FileSlot::current.Get()) : MakeShared<FileSlot>();
    FileSlot::current = files.Get();
    // It is declared after `files` so that it is destroyed first, while the slot still exists. It
    // stays in the coroutine until the background work has ended or thrown, and this is what keeps
    // later work waiting.
    const OneSlot::Hold hold = co_await files->slot.Enter();
    co_return co_await InBackground(std::move(work));
}

Routine<> WriteInTurn(std::string path, std::function<bool()> write) {
    if (!co_await InTurn(std::move(write))) throw std::runtime_error("Can't write " + path);
}

std::string ReadOrThrow(const std::string& path) {
    std::optional<std::string> text = Files::TryReadText(path);
    if (!text) throw std::runtime_error("Can't read " + path);
    return *std::move(text);
}

}  // namespace

Routine<> FileController::SaveFile(std::string path, Bytes content) {
    // `path` is copied for both arguments. Moving it into the first could empty it before the
    // lambda takes its copy, as the order in which arguments are evaluated isn't fixed.
    return WriteInTurn(path, [path, bytes = std::move(content)] { return Files::Append(path, bytes); });
}

// This is a plain function and not a coroutine: the text is converted before any waiting starts,
// so the caller's buffer needn't outlive the call. Decoding by character turns a two-byte letter
// such as "é" into a single "?".
Routine<> FileController::SaveFile(std::string path, std::string_view text) {
    Bytes bytes;
    for (size_t at = 0; at < text.size();) {
        const char32_t letter = Utf8::Next(text, at);
        bytes.push_back(static_cast<uint8_t>(letter < 0x80 ? letter : U'?'));
    }
    return SaveFile(std::move(path), std::move(bytes));
}

Routine<std::optional<FileController::Bytes>> FileController::LoadFile(std::string path) {
    if (!Files::Exists(path)) co_return std::nullopt;
    const std::string content = co_await InTurn<std::string>([path] { return ReadOrThrow(path); });
    co_return Bytes(content.begin(), content.end());
}

Routine<std::string> FileController::LoadTextFile(std::string path) {
    std::string text = co_await InTurn<std::string>([path] { return ReadOrThrow(path); });
    std::ranges::replace_if(text, [](unsigned char byte) { return byte >= 0x80; }, '?');
    co_return text;
}

Routine<> FileController::SaveTextureAsPng(const Texture& texture, std::string path) {
    // Only the pixels are fetched here; encoding them is part of the queued work and doesn't hold
    // up the caller.
    return WriteInTurn(path, [path, pixels = texture.Picture().Read()] {
        const std::string folder = std::filesystem::path(path).parent_path();
        // A bare file name has no parent folder, so there is nothing to create.
        return (folder.empty() || Files::MakeFolder(folder)) && Files::Write(path, pixels.EncodePng());
    });
}

Routine<Owned<Texture>> FileController::GetTextureAsync(std::string path) {
    const Gpu::Pixels picture = co_await InTurn<Gpu::Pixels>([path] { return ReadPicture(path); });
    // A width of 0 is how ReadPicture reports that it has no image.
    co_return picture.width > 0 ? MakeOwned<Texture>(Gpu::Texture(picture)) : Owned<Texture>();
}

std::string Tools::Files::LoadFromFile(const std::string& filePath) {
    constexpr std::string_view Resources = "/Resources/";
    if (!filePath.starts_with(Resources)) return ReadOrThrow(Device::Current().application.dataFolder + filePath);
    // For example, "/Resources/levels/first" asks for the asset "levels/first.txt".
    return Assets::Get<TextAsset>(filePath.substr(Resources.size()) + ".txt")->Text();
}

bool Tools::Files::HasWritePermission(std::string directoryPath) {
    // Each round cuts off the last part of the path. If only "/data" exists, "/data/new/sub"
    // becomes "/data/new" and then "/data", whose permission decides.
    while (!Engine::Files::FolderExists(directoryPath)) {
        const size_t slash = directoryPath.rfind('/');
        if (slash == std::string::npos) {
            Log::Error("Parent directory not found, path: {} ", directoryPath);
            return false;
        }
        directoryPath.erase(slash);
    }
    return Engine::Files::MayWrite(directoryPath);
}

bool Tools::Files::EnoughFreeSpace(uint64_t size, std::string_view path) {
    return !path.empty() && size < Engine::Files::FreeSpace(Device::Current().application.dataFolder);
}

}  // namespace Tolvar::SDK

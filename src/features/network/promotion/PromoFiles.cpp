/*
 * Keeps promotion pictures as files on the device and turns them into textures on demand. Store
 * checks a download by decoding it on another thread and passes it through Save to WriteFile; a
 * still picture is rewritten as raw pixels, while a GIF keeps its bytes. The texture getters read
 * the file back and keep the result in the record, so later calls return at once. Because other
 * callers can run during each wait, the getters test Loaded() again before they create textures.
 */
#include "network/promotion/PromoFiles.h"

#include <algorithm>
#include <filesystem>

#include "core/data/JSONHelper.h"
#include "core/extensions/FileController.h"
#include "core/runtime/GCF.h"
#include "core/runtime/InBackground.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "network/promotion/GifDecoder.h"

namespace Tolvar::SDK {

namespace {

constexpr size_t SizeTrailerBytes = 4;
constexpr int ShortestPromoSide = 10, LongestPromoSide = 4096;

/// Runs `decode` on another thread. An exception reaches the caller.
template<class Result>
Routine<Result> DecodeInBackground(Result (*decode)(std::span<const uint8_t>), LoadedBase::Bytes file) {
    // The task owns the bytes, because `decode` gets only a span and the caller's buffer may be
    // gone before the thread is done.
    return InBackground([decode, bytes = std::move(file)] { return decode(bytes); });
}

/// Returns an empty picture if the file is damaged or too large.
Gpu::Pixels DecodeStillPromo(std::span<const uint8_t> file) {
    try {
        // The sides are checked on the header alone, so that an oversized picture is refused
        // before its pixels are decoded.
        const Gpu::Pixels header = Gpu::Pixels::DecodeHeader(file);
        if (std::max(header.width, header.height) > LongestPromoSide) return {};
        return Gpu::Pixels::Decode(file).As(Gpu::PixelFormat::Rgb24);
    } catch (const std::exception&) {
        return {};
    }
}

}  // namespace

std::string LoadedBase::BasePath() { return Device::Current().application.dataFolder + "/Loaded/Kestrel/"; }

bool LoadedBase::IsLoaded() const {
    // A still picture takes 3 bytes per pixel and 4 for its size: one of 32 x 32 has 3076 bytes
    // and counts as stored, one of 31 x 31 has 2887 and doesn't.
    constexpr uint64_t LongestAbsentFile = 3000;
    if (Loaded()) return true;
    // 0 means that no length is known yet, so the file is measured again on the next call and a
    // picture stored in the meantime is noticed.
    if (storedLength == 0) storedLength = Files::Size(FullPath());
    return storedLength > LongestAbsentFile;
}

void LoadedBase::Delete() {
    UnTexture();
    Files::Delete(FullPath());
}

Shared<JsonObject> LoadedBase::Serialize() const {
    const auto record = MakeShared<JsonObject>();
    record->Set("w", Width);
    record->Set("h", Height);
    record->Set("filecode", Name);
    record->Set("active", int{Active});
    record->Set("percent", int{Percent});
    // The type is written as the text of its number, so portrait becomes "2". Deserialize compares
    // these texts, and the order of the enum must therefore stay.
    record->Set("type", std::to_string(static_cast<int>(type)));
    record->Set("format", FormatName());
    return record;
}

void LoadedBase::Deserialize(const Shared<JsonObject>& record) {
    JSONHelper::TryGet(record, "w", Width);
    JSONHelper::TryGet(record, "h", Height);
    Active = JSONHelper::Get<uint8_t>(record, "active");
    Percent = JSONHelper::Get<uint8_t>(record, "percent");
    const auto typeText = JSONHelper::Get<std::string>(record, "type");
    type = typeText == "2" ? PromoType::portrait : typeText == "1" ? PromoType::icon : PromoType::lanscape;
    format = record->Get("format").Text() == "gif" ? PromoFormat::gif : PromoFormat::jpg;
}

// The file gets its name only when it is complete, because IsLoaded remembers the first length that it sees.
Routine<bool> LoadedBase::WriteFile(Bytes content) {
    if (!Files::MakeFolder(BasePath())) {
        Log::Warning("Got no write permisions in directory {}", BasePath());
        co_return false;
    }
    // The partial file lies in the same folder, so the rename replaces the old file in one step.
    // If writing fails before that, the old file is still whole.
    const std::string path = FullPath(), partialPath = path + ".part";
    // Taken now because `content` is moved away before the error handler needs its size.
    const size_t size = content.size();
    try {
        Files::Delete(partialPath);
        co_await FileController::SaveFile(partialPath, std::move(content));
        std::filesystem::rename(partialPath, path);
        co_return true;
    } catch (const std::exception& error) {
        // The free space is looked up only after a failure, to choose the message.
        const bool fits = Tools::Files::EnoughFreeSpace(size, BasePath());
        Log::Warning("{}", fits ? error.what() : "Not enough space in directory " + BasePath());
        Files::Delete(partialPath);
        co_return false;
    }
}

std::string LoadedBase::DescribeLoadError(const std::exception& error) const {
    return fmt::format("Load error in FileLoader.GetTextureAsync name:{} path:{} width:{} height:{} {}", Name,
                       FullPath(), Width, Height, error.what());
}

// Still pictures ------------------------------------------------------------------------------------------------------

bool LoadedPromo::Loaded() const {
    return texture && texture->Width() > ShortestPromoSide && texture->Height() > ShortestPromoSide;
}

void LoadedPromo::UnTexture() {
    // Without a texture there is nothing to release, and the collection is skipped.
    if (!texture) return;
    texture = {};
    GCF::Collect();
}

Routine<bool> LoadedPromo::Store(Bytes download) {
    if (format != PromoFormat::jpg) co_return false;
    // A damaged or oversized download arrives at Save as an empty picture, which fails the check
    // for sides below 2 and gives false.
    co_return co_await Save(co_await DecodeInBackground(DecodeStillPromo, std::move(download)));
}

Routine<bool> LoadedPromo::Save(Gpu::Pixels picture) {
    if (picture.width < 2 || picture.height < 2) co_return false;
    Width = picture.width;
    Height = picture.height;
    Bytes file = picture.As(Gpu::PixelFormat::Rgb24).bytes;
    // Each side is stored with its low byte first, and the cast drops the higher bits: a width of
    // 300 becomes 44 and 1, which Unpack reads as 44 + 256 * 1.
    for (const int part : {Width, Width >> 8, Height, Height >> 8}) file.push_back(static_cast<uint8_t>(part));
    co_return co_await WriteFile(std::move(file));
}

Routine<Ref<Texture>> LoadedPromo::GetTextureAsync() {
    if (Loaded()) co_return texture.Get();
    if (!IsLoaded()) co_return {};
    try {
        std::optional<Bytes> file = co_await FileController::LoadFile(FullPath());
        if (Loaded()) co_return texture.Get();  // another caller was first
        co_return file ? Unpack(*std::move(file)) : Ref<Texture>();
    } catch (const std::exception& error) {
        Log::Warning("{}. File will be delete.", DescribeLoadError(error));
        Files::Delete(FullPath());
        co_return {};
    }
}

Ref<Texture> LoadedPromo::Unpack(Bytes file) {
    if (file.size() < SizeTrailerBytes) throw std::runtime_error("The file has no size");
    const auto trailer = std::span(file).last(SizeTrailerBytes);
    Width = trailer[0] + 256 * trailer[1];
    Height = trailer[2] + 256 * trailer[3];
    // This case returns no texture but doesn't throw, so GetTextureAsync keeps the file. The
    // exceptions in this method make it delete the file.
    if (Width < ShortestPromoSide || Height < ShortestPromoSide) {
        Log::Warning("Size error in FileLoader.GetTextureAsync name:{} path:{} size:{} width:{} height:{}", Name,
                     FullPath(), file.size(), Width, Height);
        return nullptr;
    }
    const size_t pixelBytes = 3 * static_cast<size_t>(Width) * static_cast<size_t>(Height);
    // A picture of 100 x 50 needs at least 15000 + 4 bytes. Without this check, the resize below
    // would fill up missing pixels with zeros.
    if (std::max(Width, Height) > LongestPromoSide || pixelBytes + SizeTrailerBytes > file.size())
        throw std::runtime_error("The size doesn't match the file");

    // Starts without an area because the file's own buffer becomes the pixel buffer. The resize
    // then cuts off the trailer.
    Gpu::Pixels picture(0, 0, Gpu::PixelFormat::Rgb24);
    picture.width = Width;
    picture.height = Height;
    picture.bytes = std::move(file);
    picture.bytes.resize(pixelBytes);
    texture = MakeOwned<Texture>(Gpu::Texture(picture, {.filter = Gpu::Filter::Nearest}));
    return texture.Get();
}

// Animated pictures ---------------------------------------------------------------------------------------------------

// A download that isn't a GIF file, such as the login page of a public network, would stay in the cache for good.
Routine<bool> LoadedGif::Store(Bytes download) {
    if (format != PromoFormat::gif) co_return false;
    try {
        // Only a test: the decoded frames are dropped. The download is passed as a copy because
        // the original is saved afterwards.
        co_await DecodeInBackground(DecodeGif, download);
    } catch (const std::exception&) {
        co_return false;
    }
    co_return co_await Save(std::move(download));
}

void LoadedGif::Delete() {
    // The frames refer to the textures, so they go first.
    frames.clear();
    textures.clear();
}

Routine<std::optional<LoadedBase::Bytes>> LoadedGif::GetTextureAsync() {
    if (!IsLoaded()) co_return std::nullopt;
    try {
        co_return co_await FileController::LoadFile(FullPath());
    } catch (const std::exception& error) {
        // Unlike a still picture, a GIF that can't be read stays on the device.
        Log::Warning("{}", DescribeLoadError(error));
        co_return std::nullopt;
    }
}

Routine<std::vector<GifSprite::Frame>> LoadedGif::GetTexturesAsync() {
    if (Loaded()) co_return frames;
    std::optional<Bytes> file = co_await GetTextureAsync();
    if (!file) co_return frames;
    try {
        const std::vector<GifFrame> decoded = co_await DecodeInBackground(DecodeGif, *std::move(file));
        if (Loaded()) co_return frames;  // another caller was first
        // Both lists grow together: `textures` owns what the entry in `frames` refers to.
        for (const GifFrame& frame : decoded) {
            textures.push_back(MakeOwned<Texture>(Gpu::Texture(frame.pixels)));
            frames.push_back({textures.back().Get(), frame.seconds});
        }
    } catch (const std::exception& error) {
        Log::Warning("{}", DescribeLoadError(error));
    }
    co_return frames;
}

}  // namespace Tolvar::SDK

/*
 * Turns the bytes of a GIF file into complete pictures with their durations, using giflib.
 * DecodeGif walks through the file's records: an extension may change the settings for the next
 * image, and each image is drawn over a copy of the canvas. Those settings then decide what the
 * canvas keeps for the image after it. A failed check throws, so the caller gets the whole
 * animation or nothing.
 */
#include "network/promotion/GifDecoder.h"

#include <gif_lib.h>
#include <algorithm>
#include <memory>
#include <stdexcept>

namespace Tolvar::SDK {

namespace {

// The pixel limit counts the whole canvas for each frame: at 1000 x 1000, 16 frames pass and the
// 17th is refused. A canvas of 4096 x 4096 has 16,777,216 pixels and fails, although its sides are
// allowed.
constexpr size_t MostGifFrames = 300, MostGifPixels = 16'000'000;
constexpr int LongestGifSide = 4096;
constexpr GraphicsControlBlock PlainGifFrame{DISPOSAL_UNSPECIFIED, false, 0, NO_TRANSPARENT_COLOR};

void RequireOfGif(bool holds, const char* problem = "damaged") {
    if (!holds) throw std::runtime_error(std::string("The GIF picture is ") + problem);
}

// UserData points to the span that DecodeGif hands to DGifOpen, and each call cuts the copied
// bytes off its front. At the end of the file the count falls short of `wanted`, which giflib
// takes as a read error.
int ReadGifBytes(GifFileType* gif, GifByteType* target, int wanted) {
    auto& rest = *static_cast<std::span<const uint8_t>*>(gif->UserData);
    const size_t count = std::min(rest.size(), static_cast<size_t>(wanted));
    std::ranges::copy(rest.first(count), target);
    rest = rest.subspan(count);
    return static_cast<int>(count);
}

/// Skips an extension, but takes the settings for the next frame if it holds them.
void ReadGifExtension(GifFileType& gif, GraphicsControlBlock& control) {
    int code = 0;
    GifByteType* block = nullptr;
    RequireOfGif(DGifGetExtension(&gif, &code, &block) == GIF_OK);
    // block[0] is the length of the data that starts at block + 1. The loop below must read on to
    // the null block, or the next record would be sought inside this extension.
    if (code == GRAPHICS_EXT_FUNC_CODE && block != nullptr)
        RequireOfGif(DGifExtensionToGCB(block[0], block + 1, &control) == GIF_OK);
    while (block != nullptr) RequireOfGif(DGifGetExtensionNext(&gif, &block) == GIF_OK);
}

/// Returns the rows of the current frame in the order in which they are stored.
std::vector<int> GifRowOrder(const GifImageDesc& image) {
    using Passes = std::vector<std::pair<int, int>>;
    std::vector<int> rows;
    // An interlaced frame of 10 rows is stored in the order 0, 8, 4, 2, 6, 1, 3, 5, 7, 9.
    for (const auto& [first, step] : image.Interlace ? Passes{{0, 8}, {4, 8}, {2, 4}, {1, 2}} : Passes{{0, 1}}) {
        for (int row = first; row < image.Height; row += step) rows.push_back(row);
    }
    return rows;
}

/// Reads the current frame and draws it over `canvas`, whose rows run from the bottom.
void DrawGifFrame(GifFileType& gif, int transparentIndex, Gpu::Pixels& canvas) {
    const GifImageDesc& image = gif.Image;
    const ColorMapObject* palette = image.ColorMap != nullptr ? image.ColorMap : gif.SColorMap;
    RequireOfGif(palette != nullptr && image.Width > 0 && image.Height > 0 &&
                 image.Left + image.Width <= canvas.width && image.Top + image.Height <= canvas.height);
    std::vector<GifPixelType> line(static_cast<size_t>(image.Width));
    for (const int row : GifRowOrder(image)) {
        RequireOfGif(DGifGetLine(&gif, line.data(), image.Width) == GIF_OK);
        int x = image.Left;
        for (const GifPixelType index : line) {
            // A skipped pixel keeps what the canvas showed before. An index beyond the palette is
            // skipped too, which keeps the lookup in range.
            if (index != transparentIndex && index < palette->ColorCount) {
                const GifColorType color = palette->Colors[index];
                // On a canvas 100 rows high, row 0 of a frame whose top is 10 goes to canvas row
                // 89.
                canvas.Set(x, canvas.height - 1 - image.Top - row, {color.Red, color.Green, color.Blue, 255});
            }
            ++x;
        }
    }
}

void ClearGifFrame(const GifImageDesc& image, Gpu::Pixels& canvas) {
    for (int row = image.Top; row < image.Top + image.Height; ++row) {
        for (int x = image.Left; x < image.Left + image.Width; ++x)
            canvas.Set(x, canvas.height - 1 - row, {0, 0, 0, 0});
    }
}

}  // namespace

std::vector<GifFrame> DecodeGif(std::span<const uint8_t> file) {
    int error = 0;
    const auto close = [](GifFileType* opened) { DGifCloseFile(opened, nullptr); };
    const std::unique_ptr<GifFileType, decltype(close)> gif(DGifOpen(&file, ReadGifBytes, &error));
    RequireOfGif(gif != nullptr && gif->SWidth > 0 && gif->SHeight > 0);
    const size_t area = static_cast<size_t>(gif->SWidth) * static_cast<size_t>(gif->SHeight);
    RequireOfGif(std::max(gif->SWidth, gif->SHeight) <= LongestGifSide && area <= MostGifPixels, "too large");

    std::vector<GifFrame> frames;
    Gpu::Pixels canvas(gif->SWidth, gif->SHeight);
    GraphicsControlBlock control = PlainGifFrame;
    for (GifRecordType record = UNDEFINED_RECORD_TYPE; record != TERMINATE_RECORD_TYPE;) {
        RequireOfGif(DGifGetRecordType(gif.get(), &record) == GIF_OK);
        if (record == EXTENSION_RECORD_TYPE) ReadGifExtension(*gif, control);
        if (record != IMAGE_DESC_RECORD_TYPE) continue;

        RequireOfGif(frames.size() < MostGifFrames && (frames.size() + 1) * area <= MostGifPixels, "too large");
        RequireOfGif(DGifGetImageDesc(gif.get()) == GIF_OK);
        // The delay is in hundredths of a second. By convention, one below 2 stands for 10.
        GifFrame& frame =
            frames.emplace_back(canvas, static_cast<float>(control.DelayTime < 2 ? 10 : control.DelayTime) / 100);
        DrawGifFrame(*gif, control.TransparentColor, frame.pixels);

        // DISPOSE_PREVIOUS leaves the canvas as it was before this frame. Otherwise the next frame
        // builds on this one, and DISPOSE_BACKGROUND first makes this frame's rectangle
        // transparent.
        if (control.DisposalMode != DISPOSE_PREVIOUS) canvas = frame.pixels;
        if (control.DisposalMode == DISPOSE_BACKGROUND) ClearGifFrame(gif->Image, canvas);
        // The settings of an extension hold for one image only.
        control = PlainGifFrame;
    }
    return frames;
}

}  // namespace Tolvar::SDK

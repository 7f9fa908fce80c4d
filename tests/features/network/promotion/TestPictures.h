#pragma once

#include <gif_lib.h>
#include <cstdint>
#include <vector>

namespace Tolvar::SDK {

/// A square at the top left in one colour: 0 is red, 1 green, 2 blue and 3 transparent.
struct TestGifFrame {
    int side;
    GifPixelType color;
    int disposal = DISPOSE_DO_NOT;
};

/// Encodes a square GIF whose frames last a quarter of a second.
inline std::vector<uint8_t> MakeTestGif(int side, const std::vector<TestGifFrame>& frames) {
    std::vector<uint8_t> file;
    const auto append = [](GifFileType* gif, const GifByteType* bytes, int count) {
        auto& target = *static_cast<std::vector<uint8_t>*>(gif->UserData);
        target.insert(target.end(), bytes, bytes + count);
        return count;
    };
    GifColorType colors[] = {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {0, 0, 0}};
    const ColorMapObject palette{4, 2, false, colors};
    GifFileType* gif = EGifOpen(&file, append, nullptr);
    EGifSetGifVersion(gif, true);
    EGifPutScreenDesc(gif, side, side, 2, 0, &palette);
    for (const TestGifFrame& frame : frames) {
        const GraphicsControlBlock control{frame.disposal, false, 25, 3};
        GifByteType extension[4];
        EGifGCBToExtension(&control, extension);
        EGifPutExtension(gif, GRAPHICS_EXT_FUNC_CODE, 4, extension);
        EGifPutImageDesc(gif, 0, 0, frame.side, frame.side, false, nullptr);
        std::vector<GifPixelType> pixels(static_cast<size_t>(frame.side * frame.side), frame.color);
        EGifPutLine(gif, pixels.data(), frame.side * frame.side);
    }
    EGifCloseFile(gif, nullptr);
    return file;
}

}  // namespace Tolvar::SDK

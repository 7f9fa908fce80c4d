/*
 * Writes small sound files into a temporary folder, loads them as clips and compares samples,
 * channels and length. A byte-level writer supplies the WAV files, so each expected sample can be
 * worked out by hand. Other tests play a clip through a device that records in memory, unloading
 * it between plays, and load files that must be refused with an error naming them.
 */
#include "engine/sound/SoundClip.h"

#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/Voice.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

using testing::ElementsAreArray;

// Puts a 44 byte header for plain samples at 8000 frames a second before the given bytes. The size
// after RIFF leaves out the first 8 bytes, hence 36 plus the samples.
std::string Wav(int channels, int bits, std::initializer_list<uint8_t> samples) {
    const auto number = [](size_t value, int bytes) {
        std::string text;
        // Lowest byte first, as WAV wants it: 8000 is 0x1F40 and becomes 40 1F 00 00.
        for (int i = 0; i < bytes; i++) text += static_cast<char>(value >> 8 * i);
        return text;
    };
    const auto frame = static_cast<size_t>(channels * bits / 8);
    const std::string format = number(1, 2) + number(static_cast<size_t>(channels), 2) + number(8000, 4) +
                               number(8000 * frame, 4) + number(frame, 2) + number(static_cast<size_t>(bits), 2);
    return "RIFF" + number(36 + samples.size(), 4) + "WAVEfmt " + number(16, 4) + format + "data" +
           number(samples.size(), 4) + std::string(samples.begin(), samples.end());
}

TEST(SoundClip, ReadsWavFiles) {
    const TestEngine engine;
    const TemporaryFolder folder;
    struct Case {
        const char* name;
        std::string file;
        int channels;
        std::vector<int16_t> samples;
    };
    // 16-bit samples are signed, so the bytes 0, 0x80 make -32768. 8-bit ones are unsigned around
    // 0x80: 0x80 is silence and 0 the lowest value.
    for (const Case& c : {Case{"mono", Wav(1, 16, {1, 0, 0, 0x80, 0xFF, 0x7F}), 1, {1, -32768, 32767}},
                          Case{"stereo", Wav(2, 16, {1, 0, 2, 0, 3, 0, 4, 0}), 2, {1, 2, 3, 4}},
                          Case{"coarse", Wav(1, 8, {0x80, 0}), 1, {0, -32768}}}) {
        SCOPED_TRACE(c.name);
        Files::Write(folder / "sound.wav", c.file);
        const SoundClip clip(folder / "sound.wav");
        EXPECT_EQ(clip.Channels(), c.channels);
        // Length counts frames, not samples: four stereo samples are two frames, 0.00025 seconds.
        EXPECT_DOUBLE_EQ(clip.Length(), static_cast<double>(c.samples.size()) / c.channels / 8000);
        EXPECT_THAT(clip.Samples(), ElementsAreArray(c.samples));
    }
}

TEST(SoundClip, PlaysAgainAfterItWasUnloaded) {
    const TestEngine engine;
    const TemporaryFolder folder;
    Files::Write(folder / "sound.wav", Wav(1, 16, {0xFF, 0x7F, 0xFF, 0x7F, 0xFF, 0x7F, 0xFF, 0x7F}));
    SoundClip clip(folder / "sound.wav");
    SoundDevice device(SoundDevice::Kind::Memory);
    device.listener.emplace();
    // Each call plays the clip from its start with a new voice and records 0.16 seconds, far more
    // than the clip's four samples need.
    const auto loudest = [&] {
        Voice voice;
        voice.SetClip(&clip);
        voice.Play();
        device.recording.clear();
        for (int i = 0; i < 8; i++) device.Update(0.02);
        return *std::ranges::max_element(device.recording);
    };
    const float before = loudest();
    EXPECT_GT(before, 0);
    clip.Unload();
    // Playing an unloaded clip reads its file again.
    EXPECT_FLOAT_EQ(loudest(), before);
    clip.Unload();
    Files::Delete(folder / "sound.wav");
    // With the file gone there is nothing to read again: playing gives silence, not an exception.
    EXPECT_EQ(loudest(), 0);
}

TEST(SoundClip, SaysWhichFileIsNoSound) {
    const TestEngine engine;
    const TemporaryFolder folder;
    Files::Write(folder / "text.wav", "la la la");
    Files::Write(folder / "text.ogg", "la la la");
    Files::Write(folder / "empty.wav", Wav(1, 16, {}));
    // Eight bytes are one whole frame of four channels, so only the number of channels is out of
    // the ordinary.
    Files::Write(folder / "surround.wav", Wav(4, 16, {1, 0, 2, 0, 3, 0, 4, 0}));
    for (const char* name : {"text.wav", "text.ogg", "empty.wav", "surround.wav", "missing.wav", "missing.ogg"}) {
        try {
            SoundClip clip(folder / name);
            ADD_FAILURE() << name;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(name));
        }
    }
}

}  // namespace
}  // namespace Engine

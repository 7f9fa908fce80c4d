/*
 * Plays no sound but reads the samples of the shipped clips and judges them by numbers: loud
 * enough, not clipped, and no jump where the end meets the beginning. The loop measures a clip
 * first, and the checks after it use those measurements.
 */
#include "engine/assets/Assets.h"
#include "engine/assets/ContentFolders.h"
#include "engine/sound/SoundClip.h"
#include "engine/TestEngine.h"
#include "game/Types.h"

namespace Engine {
namespace {

TEST(SoundContent, PlaysWithoutClicks) {
    const TestEngine engine;
    Game::RegisterGameTypes();
    Assets::SetFolders(ContentFolders::Shipped());
    const std::vector<Ref<SoundClip>> clips = Assets::GetAll<SoundClip>("sounds");
    EXPECT_GE(clips.size(), 10u);
    for (const Ref<SoundClip>& clip : clips) {
        SCOPED_TRACE(clip->AssetId());
        const std::vector<int16_t>& samples = clip->Samples();
        const auto channels = static_cast<size_t>(clip->Channels());
        int loudest = 0, steepest = 0;
        for (size_t i = channels; i < samples.size(); i++) {
            loudest = std::max(loudest, std::abs(samples[i]));
            // The channels are interleaved, so the sample before this one on the same side lies
            // channels places back: in stereo, sample 5 is compared with sample 3.
            steepest = std::max(steepest, std::abs(samples[i] - samples[i - channels]));
        }
        EXPECT_GT(loudest, 1000);
        EXPECT_LT(loudest, 32767) << "cut off at the top";
        // Played again and again, its end meets its beginning. What plays once comes out of silence and ends in it.
        for (size_t side = 0; side < channels; side++)
            EXPECT_LE(std::abs(samples[side] - samples[samples.size() - channels + side]), steepest);
        if (clip->Length() < 5) EXPECT_LT(std::abs(samples.front()) + std::abs(samples.back()), 20);
    }
}

}  // namespace
}  // namespace Engine

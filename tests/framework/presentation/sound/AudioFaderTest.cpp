/*
 * Checks the level of a fader at given moments. The test sets the fader's time by hand, so nothing
 * here depends on a clock, and a fade begun during another one has to start from the level reached
 * so far.
 */
#include "presentation/sound/AudioFader.h"

#include <gtest/gtest.h>

namespace Tolvar::SDK {
namespace {

TEST(AudioFader, GoesOnFromWhereItIs) {
    struct Case {
        const char* name;
        void (*act)(AudioFader&);
        double time;
        float level;
    };
    // Fading in over 1 has reached 0.5 at this time, so fading out must begin there and not jump
    // to 1.
    const auto outAtHalf = [](AudioFader& fader) {
        fader.FadeIn(1, 0, true);
        fader.time = 0.5;
        fader.FadeOut(1);
    };
    // At 0.7 the level is 0.3; fading in adds 0.3 by time 1, hence 0.6.
    const auto inDuringOut = [](AudioFader& fader) {
        fader.FadeOut(1);
        fader.time = 0.7;
        fader.FadeIn(1, 0.7, true);
    };
    // The second fade would end at 2.5, after the first at 1, and is ignored.
    const auto laterEnd = [](AudioFader& fader) {
        fader.FadeOut(1);
        fader.time = 0.5;
        fader.FadeOut(2);
    };
    const auto earlierEnd = [](AudioFader& fader) {
        fader.FadeOut(2);
        fader.time = 1;
        fader.FadeOut(0.5);
    };
    for (const Case& c : {
             Case{"untouched", [](AudioFader&) {}, 5, 1},
             {"in", [](AudioFader& fader) { fader.FadeIn(2, 1, true); }, 1.5, 0.25},
             {"out after a wait", [](AudioFader& fader) { fader.FadeOut(1, 2); }, 2.25, 0.75},
             {"out at once", [](AudioFader& fader) { fader.FadeOut(0); }, 0, 0},
             {"out in the middle of in", outAtHalf, 0.5, 0.5},
             {"in in the middle of out", inDuringOut, 0.7, 0.3},
             {"in in the middle of out, later", inDuringOut, 1, 0.6},
             {"a later end changes nothing", laterEnd, 0.75, 0.25},
             {"an earlier end: the same level", earlierEnd, 1, 0.5},
             {"an earlier end: over", earlierEnd, 1.5, 0},
         }) {
        SCOPED_TRACE(c.name);
        AudioFader fader;
        c.act(fader);
        fader.time = c.time;
        EXPECT_NEAR(fader.Get(), c.level, 1e-5);
        EXPECT_EQ(fader.isFadingOutComplete(), c.level == 0);
    }
}

}  // namespace
}  // namespace Tolvar::SDK

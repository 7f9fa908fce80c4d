/*
 * Checks the download of the content a scene needs, from finding its label to asking the player,
 * retrying and giving up. The fixture maps scenes to labels, offers one file under the label beach
 * and ships a bare request window. Tests start a download, step the game until the window appears
 * or the download is over, and answer through the window. Declining asks the application to quit
 * unless an abort action is set.
 */
#include "player/content/DeliverableDownloader.h"

#include "engine/canvas/Label.h"
#include "engine/frame/Application.h"
#include "engine/input/InputSource.h"
#include "player/content/DeliverableKeyResolver.h"
#include "player/content/DownloadRequestWindow.h"
#include "player/content/TestDelivery.h"

namespace Tolvar::SDK {
namespace {

using Consent = DeliverableDownloader::Consent;

class DeliverableDownloaderTest : public testing::Test {
protected:
    DeliverableDownloaderTest() {
        game.Offer("sand.txt", sand, "beach");
        game.OpenCatalogue();
        // The scenes island and bay share the label beach, so one download serves both. The scene
        // desert leads to dunes, under which nothing is offered, and town has no label at all.
        game.Ship("DeliverableKeyResolver.json", R"({"type": "DeliverableKeyResolver", "keyResolvers": ["#scenes"],
            "parts": {"scenes": {"type": "SceneKeyResolver", "sceneLabels": [
                {"label": "beach", "scenes": ["island", "bay"]}, {"label": "dunes", "scenes": ["desert"]}]}}})");
        game.Ship("DownloadRequestWindow.json", R"({"object": {"components": [{"type": "DownloadRequestWindow"}],
            "children": [{"name": "message", "components": [{"type": "Label"}]},
                         {"name": "instruction", "components": [{"type": "Label"}]},
                         {"name": "continue", "components": [{"type": "Label"}, {"type": "Button"}]},
                         {"name": "exit", "components": [{"type": "Label"}, {"type": "Button"}]}]}})");
        DeliverableKeyResolver::InitializeOnLoad();
    }

    /// Waits for the window and returns its texts.
    static std::string Question() {
        // Stepping gives up after a while, so an empty result means that no window came.
        if (!StepUntil([] { return static_cast<bool>(DownloadRequestWindow::Instance()); })) return {};
        std::string texts;
        for (const Ref<Label>& label : DownloadRequestWindow::Instance()->GetObject().FindAllBelow<Label>()) {
            texts += label->Text() + '|';
        }
        return texts;
    }
    static bool Ends(const Shared<DeliverableDownloader>& download) {
        return StepUntil([&] { return download->IsOver(); });
    }

    TestDelivery game;
    // 1,000,000 bytes divided by 1,048,576 are about 0.95, the size in megabytes that the window
    // has to show.
    const std::string sand = std::string(1'000'000, 's');
};

TEST_F(DeliverableDownloaderTest, AsksAndRetriesUntilTheContentIsThere) {
    // The file no longer matches its catalogue entry, so accepting leads to a second question with
    // the error and an offer to try again. The download isn't over until the right file is back
    // and the player has accepted once more.
    game.Write("offered/sand.txt", "damaged");
    const auto download = DeliverableDownloader::Start("island", Consent::Ask);
    EXPECT_THAT(Question(), testing::ContainsRegex("download_data_need.*, 0\\.95\\|.*ok.*\\|<u>.*quit.*</u>"));
    DownloadRequestWindow::Instance()->Accept();
    EXPECT_THAT(Question(), testing::ContainsRegex("isn't what the catalogue says\\|.*try_again"));
    EXPECT_FALSE(download->IsOver());

    game.Write("offered/sand.txt", sand);
    DownloadRequestWindow::Instance()->Accept();
    EXPECT_TRUE(Ends(download));
    EXPECT_NE(Catalogue::PathOf("sand.txt"), "");
    EXPECT_FALSE(Application::IsQuitRequested());
    // The label was already downloaded for island, so this is over without a single step.
    EXPECT_TRUE(DeliverableDownloader::Start("bay", Consent::Ask)->IsOver());

    // With the label forgotten, the download has to look again, but the file is already there and
    // nothing is left to fetch.
    DeliverableDownloader::ClearDownloadedLabels();
    EXPECT_TRUE(Ends(DeliverableDownloader::Start("bay", Consent::Ask))) << "a size of 0 needs no consent";
}

TEST_F(DeliverableDownloaderTest, ReportsSizeAndProgressWithoutAskingIfConsentIsGiven) {
    uint64_t size = 0;
    std::vector<float> progress;
    const auto download = DeliverableDownloader::Start("island", Consent::Given);
    // Callbacks set right after Start miss nothing: progress is still reported from 0.
    download->SetGetSizeCallback(Action<uint64_t>(&game.Get(), [&](uint64_t bytes) { size = bytes; }))
        .SetProgressCallback(Action<float>(&game.Get(), [&](float fraction) { progress.push_back(fraction); }));
    ASSERT_TRUE(Ends(download));
    EXPECT_EQ(size, sand.size());
    EXPECT_TRUE(progress.front() == 0 && progress.back() == 1 && std::ranges::is_sorted(progress));
}

TEST_F(DeliverableDownloaderTest, DecliningQuitsUnlessTheCallerSaysOtherwise) {
    bool isAborted = false;
    // Given consent skips the question about the size, but a failure still opens the window.
    // Declining it runs the abort action in place of quitting.
    const auto failing = DeliverableDownloader::Start("desert", Consent::Given);
    failing->SetAbortAction(Action<>(&game.Get(), [&] { isAborted = true; }));
    Question();
    DownloadRequestWindow::Instance()->Decline();
    EXPECT_TRUE(Ends(failing) && isAborted && !Application::IsQuitRequested());
    EXPECT_THAT(game.TakeLog(), testing::HasSubstr("no content under the key dunes"));

    InputSource keys;
    const auto declined = DeliverableDownloader::Start("island", Consent::Ask);
    Question();
    // The back key counts as declining, and with no abort action set the application is asked to
    // quit.
    keys.PressBack();
    EXPECT_TRUE(Ends(declined) && Application::IsQuitRequested());
    EXPECT_EQ(Catalogue::PathOf("sand.txt"), "");
}

TEST_F(DeliverableDownloaderTest, TwoDownloadsAskInTurn) {
    // An abort action that does nothing keeps the declined downloads from quitting the game.
    const Action<> ignore(&game.Get(), [] {});
    const auto island = DeliverableDownloader::Start("island", Consent::Ask);
    const auto bay = DeliverableDownloader::Start("bay", Consent::Ask);
    island->SetAbortAction(ignore);
    bay->SetAbortAction(ignore);
    // Each download gets its own window, though both want the same label. The second one appears
    // only after the first is answered.
    for (int i = 0; i < 2; ++i) {
        ASSERT_NE(Question(), "");
        DownloadRequestWindow::Instance()->Decline();
    }
    EXPECT_TRUE(Ends(island) && Ends(bay));
}

TEST_F(DeliverableDownloaderTest, IsOverAtOnceWithoutAKey) {
    EXPECT_TRUE(DeliverableDownloader::Start("town", Consent::Ask)->IsOver());
    EXPECT_TRUE(DeliverableDownloader::Start(5, Consent::Ask)->IsOver());
    Files::Delete(game.folder / "content/DeliverableKeyResolver.json");
    // Deleting the file is not enough, since the resolver loaded earlier would still be used.
    Assets::Unload("DeliverableKeyResolver");
    EXPECT_TRUE(DeliverableDownloader::Start("island", Consent::Ask)->IsOver());
}

}  // namespace
}  // namespace Tolvar::SDK

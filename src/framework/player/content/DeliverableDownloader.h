#pragma once

#include <set>

#include "core/Core.h"
#include "engine/assets/BackgroundLoad.h"
#include "engine/events/Action.h"
#include "engine/routines/Routine.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// Downloads the content for something that the game is about to use. It asks for the player's consent and offers to
/// retry after errors. A routine that awaits it resumes when the content is there or the player has given up.
///
///     co_await DeliverableDownloader::Start("island", DeliverableDownloader::Consent::Ask);
class DeliverableDownloader final : public LoadOperation {
public:
    enum class Consent { Ask, Given };

    /// Starts the download. The result is over at once if the DeliverableKeyResolver has no key for `asset`, or if that
    /// key was downloaded earlier in this run. No callback is called before this returns.
    static Shared<DeliverableDownloader> Start(const Value& asset, Consent consent);
    static void ClearDownloadedLabels() { downloadedKeys.clear(); }

    /// Sets the receiver of the progress, from 0 to 1. It is called in every frame of the download.
    DeliverableDownloader& SetProgressCallback(Action<float> callback);
    /// Sets the receiver of the number of bytes to download.
    DeliverableDownloader& SetGetSizeCallback(Action<uint64_t> callback);
    /// Sets what happens if the player declines. By default, the game quits.
    DeliverableDownloader& SetAbortAction(Action<> action);

    bool IsOver() const override { return !isInProgress; }
    double Progress() const override { return isInProgress ? progress : 1; }

private:
    static Routine<> Run(Shared<DeliverableDownloader> self, Consent consent);
    /// Returns whether the content is there, and false if the player gave up.
    Routine<bool> Obtain(Consent consent);
    Routine<bool> Download();
    Routine<bool> Ask(std::string title, std::string message, std::string confirm);
    Routine<bool> AskToRetry(std::string error);
    void Report(double fraction);

    static inline std::set<std::string> downloadedKeys;

    std::string key, errorMessage;
    bool isInProgress = false;
    double progress = 0;
    std::optional<bool> answer;
    Action<> abortAction;
    Action<uint64_t> getSizeCallback;
    Action<float> progressCallback;
};

}  // namespace Tolvar::SDK

/*
 * Downloads one deliverable asset in a coroutine, while the caller follows it through the returned
 * object. Start resolves the asset to a key and launches Run, which awaits Obtain to look up the
 * size, ask for consent if required and download. A failed lookup or download offers a retry, and
 * giving up leads to the abort action. Finished keys are remembered in downloadedKeys, so a later
 * Start for them has nothing to do.
 */
#include "player/content/DeliverableDownloader.h"

#include "core/localisation/Language.h"
#include "core/runtime/SmartCoroutine.h"
#include "engine/assets/Delivery.h"
#include "engine/frame/Application.h"
#include "engine/log/Log.h"
#include "player/content/DeliverableKeyResolver.h"
#include "player/content/DownloadRequestWindow.h"

namespace Tolvar::SDK {

Shared<DeliverableDownloader> DeliverableDownloader::Start(const Value& asset, Consent consent) {
    const auto downloader = MakeShared<DeliverableDownloader>();
    const Ref<DeliverableKeyResolver> resolver = DeliverableKeyResolver::Instance();
    const std::optional<std::string> resolved = resolver ? resolver->Resolve(asset) : std::nullopt;
    // An asset that can't be resolved or was already downloaded gets a downloader that never
    // starts, so none of its callbacks run.
    if (!resolved || downloadedKeys.contains(*resolved)) return downloader;
    downloader->key = *resolved;
    downloader->isInProgress = true;
    // Quitting is the default until SetAbortAction replaces it. It is set before Run starts, so
    // even an early failure finds an action.
    downloader->abortAction = Bind<&Application::Quit>();
    SmartCoroutine::Start(Run(downloader, consent));
    return downloader;
}

DeliverableDownloader& DeliverableDownloader::SetProgressCallback(Action<float> callback) {
    progressCallback = std::move(callback);
    return *this;
}

DeliverableDownloader& DeliverableDownloader::SetGetSizeCallback(Action<uint64_t> callback) {
    getSizeCallback = std::move(callback);
    return *this;
}

DeliverableDownloader& DeliverableDownloader::SetAbortAction(Action<> action) {
    abortAction = std::move(action);
    return *this;
}

// `self` keeps the downloader alive even if the caller drops it.
Routine<> DeliverableDownloader::Run(Shared<DeliverableDownloader> self, Consent consent) {
    bool isComplete = false;
    try {
        isComplete = co_await self->Obtain(consent);
    } catch (const std::exception& error) {  // a failing callback must not leave the caller waiting forever
        self->errorMessage = error.what();
    }
    // This is cleared before the abort action, so a callback that checks the downloader sees it as
    // finished.
    self->isInProgress = false;
    if (isComplete) {
        downloadedKeys.insert(self->key);
        co_return;
    }
    // Refusing the consent question sets no error, so a plain refusal logs nothing but still runs
    // the abort action.
    if (!self->errorMessage.empty()) Log::Error("{}", self->errorMessage);
    if (self->abortAction.IsLiving()) self->abortAction();
}

Routine<bool> DeliverableDownloader::Obtain(Consent consent) {
    Shared<Delivery> query;
    while (true) {
        query = Delivery::LookUp({key});
        co_await query;
        if (query->GetStatus() == Delivery::Status::Succeeded) break;
        if (!co_await AskToRetry(query->Error())) co_return false;
    }
    const uint64_t size = query->DownloadSize();
    // Nothing is left to fetch, so this succeeds without a question or any callback.
    if (size == 0) co_return true;
    if (getSizeCallback.IsLiving()) getSizeCallback(size);
    if (consent == Consent::Ask) {
        // The size is shown in units of 1 << 20 bytes, so 5767168 bytes become "5.50".
        const std::string megabytes = fmt::format("{:.2f}", static_cast<double>(size) / (1 << 20));
        const std::string message = Language::Get("download_data_need", {megabytes});
        if (!co_await Ask("download_data_title", message, "ok")) co_return false;
    }
    co_return co_await Download();
}

Routine<bool> DeliverableDownloader::Download() {
    while (true) {
        // Each retry starts a new delivery, so the reported progress can fall back.
        const Shared<Delivery> download = Delivery::Download({key});
        while (!download->IsOver()) {
            Report(download->Progress());
            co_await Frame();
        }
        if (download->GetStatus() == Delivery::Status::Succeeded) break;
        if (!co_await AskToRetry(download->Error())) co_return false;
    }
    // The loop can end before it has seen full progress, so completion is reported explicitly.
    Report(1);
    co_return true;
}

void DeliverableDownloader::Report(double fraction) {
    progress = fraction;
    if (progressCallback.IsLiving()) progressCallback(static_cast<float>(fraction));
}

Routine<bool> DeliverableDownloader::AskToRetry(std::string error) {
    // The message is kept in the member so that Run can log it if the player declines to retry.
    errorMessage = std::move(error);
    const std::string message = Language::Get("download_data_error_1", {errorMessage});
    co_return co_await Ask("download_data_error", message, "try_again");
}

// `title` and `confirm` are language keys.
Routine<bool> DeliverableDownloader::Ask(std::string title, std::string message, std::string confirm) {
    while (DownloadRequestWindow::Instance()) co_await Frame();  // another download is asking
    // An answer left from an earlier question would end the wait below at once. It is cleared
    // after the wait above, just before the new request.
    answer.reset();
    // The window's callback only stores the answer, and the loop below checks for it once per
    // frame.
    DownloadRequestWindow::Request({Language::Get(title), message, Language::Get(confirm), Language::Get("quit")},
                                   Action<bool>(this, [this](bool isAccepted) { answer = isAccepted; }));
    while (!answer) co_await Frame();
    co_return *answer;
}

}  // namespace Tolvar::SDK

/*
 * Watches groups of content and downloads those whose conditions hold. A group raises the static
 * OnReady, OnContentReady puts it in a queue, and after a short delay the whole queue goes into
 * one download. Groups enter `downloaded` only when that download succeeds, and the list is kept
 * when the profile is unloaded.
 */
#include "player/content/DeliverablePreDownloader.h"

#include <algorithm>

#include "engine/assets/Delivery.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<DeliverablePreDownloader::Content&> DeliverablePreDownloader::Content::OnReady;

void DeliverablePreDownloader::Content::Describe(TypeBuilder<Content>& type) {
    type.Name("Tolvar.SDK.DownloadableContent.DeliverablePreDownloader.Content")
        .Field("condition", &Content::condition)
        .Field("assetLabels", &Content::assetLabels)
        .Field("assetReferences", &Content::assetReferences);
}

void DeliverablePreDownloader::Content::Init() {
    if (condition && !std::exchange(isInitialized, true)) {
        condition->Init();
        condition->OnChanged().Add<&Content::OnConditionChanged>(this);
    }
    // Reports a condition that is true already, since no change would announce it. A group without
    // a condition is reported only from here.
    OnConditionChanged();
}

void DeliverablePreDownloader::Content::Deinit() {
    // Without a condition, isInitialized stays false, so this return also keeps the null condition
    // from being used below.
    if (!std::exchange(isInitialized, false)) return;
    condition->OnChanged().Remove<&Content::OnConditionChanged>(this);
    condition->DeInit();
}

void DeliverablePreDownloader::Content::OnConditionChanged() {
    if (!condition || condition->IsTrue()) OnReady.Raise(*this);
}

void DeliverablePreDownloader::Describe(TypeBuilder<DeliverablePreDownloader>& type) {
    type.Name("Tolvar.SDK.DownloadableContent.DeliverablePreDownloader")
        .Base<Component>()
        .Field("contents", &DeliverablePreDownloader::contents);
}

void DeliverablePreDownloader::OnCreate() {
    // The profile may have been loaded before this component was created, and then OnAfterLoaded
    // has already passed.
    if (Player::Current() && Player::Current()->IsLoadedSuccessfully()) Init();
    subscriptions.Add<&DeliverablePreDownloader::Deinit>(Player::OnUnload, this);
    subscriptions.Add<&DeliverablePreDownloader::OnPlayerLoaded>(Player::OnAfterLoaded, this);
}

void DeliverablePreDownloader::OnDestroy() {
    Deinit();
    subscriptions.Clear();
}

void DeliverablePreDownloader::OnPlayerLoaded(Player& player) {
    if (player.IsCurrent()) Init();
}

void DeliverablePreDownloader::Init() {
    // This has to come before the loop, because Content::Init can raise OnReady at once.
    subscriptions.Add<&DeliverablePreDownloader::OnContentReady>(Content::OnReady, this);
    for (const Shared<Content>& content : contents) content->Init();
}

void DeliverablePreDownloader::Deinit() {
    subscriptions.Remove<&DeliverablePreDownloader::OnContentReady>(Content::OnReady, this);
    for (const Shared<Content>& content : contents) content->Deinit();
}

void DeliverablePreDownloader::OnContentReady(Content& content) {
    const Shared<Content> group(&content);
    // A group isn't dropped when its download ends, but the next time it is reported, for example
    // by Init after another profile load.
    if (std::ranges::count(downloaded, group) > 0) return content.Deinit();
    if (std::ranges::count(downloadQueue, group) == 0) downloadQueue.push_back(group);
    if (!delay.IsRunning()) delay = Start(DownloadSoon());
}

// The delay gathers the groups that become ready together into one download.
Routine<> DeliverablePreDownloader::DownloadSoon() {
    co_await Seconds(0.5);
    // Groups that are ready at 0 and 0.3 seconds leave together at 0.5. The download is a routine
    // of its own, so a group that is ready at 0.7 starts a new delay even if the first download is
    // still running.
    Start(Download(std::exchange(downloadQueue, {})));
}

// The groups are passed by value, so that the routine owns them while it waits for the download.
Routine<> DeliverablePreDownloader::Download(Groups groups) {
    Delivery::Keys keys;
    for (const Shared<Content>& group : groups) std::ranges::copy(group->AssetKeys(), std::back_inserter(keys));
    const Shared<Delivery> download = Delivery::Download(std::move(keys));
    co_await download;
    if (download->GetStatus() == Delivery::Status::Succeeded) std::ranges::copy(groups, std::back_inserter(downloaded));
}

}  // namespace Tolvar::SDK

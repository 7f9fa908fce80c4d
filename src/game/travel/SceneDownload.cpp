/*
 * Starts a DeliverableDownloader when a scene load begins, and hands the waiting routine back to
 * PlayerSceneManager through the OnLoadBegin event.
 */
#include "game/travel/SceneDownload.h"

#include "engine/assets/Catalogue.h"
#include "gui/windows/GUIManager.h"
#include "gui/windows/UIAssetLoader.h"
#include "player/content/DeliverableDownloader.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Game {

using Tolvar::SDK::DeliverableDownloader;
using Tolvar::SDK::PlayerSceneManager;
using Tolvar::SDK::UIAssetLoader;

void SceneDownload::Describe(TypeBuilder<SceneDownload>& type) { type.Base<Component>(); }

void SceneDownload::OnEnable() { PlayerSceneManager::OnLoadBegin.Add<&SceneDownload::OnLoadBegin>(this); }

void SceneDownload::OnDisable() { PlayerSceneManager::OnLoadBegin.Remove<&SceneDownload::OnLoadBegin>(this); }

// Takes the name by value, because the routine can outlive the caller's string.
Routine<> SceneDownload::Download(std::string scene) {
    using enum DeliverableDownloader::Consent;
    const Shared<DeliverableDownloader> download =
        DeliverableDownloader::Start(scene, Catalogue::IsRemote() ? Ask : Given);
    if (download->IsOver()) co_return;
    // Captures a plain pointer: a Shared one, stored in the download's own callback, would make
    // the download keep itself alive.
    const auto showProgress = [running = download.Get()] {
        const Ref<UIAssetLoader> window = Tolvar::SDK::GUIManager::GetWindow<UIAssetLoader>();
        // Progress can be reported many times, so the window is opened only if it isn't open yet.
        if (!window || window->IsOpened()) return;
        window->Open({}, UIAssetLoader::Order::Parallel, std::vector{Shared<LoadOperation>(running)});
    };
    download->SetProgressCallback(Action<float>(this, showProgress));
    co_await download;
}

}  // namespace Game

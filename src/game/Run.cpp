#include "game/Run.h"

#include <malloc.h>

#include <stdexcept>

#include "core/config/BundleManager.h"
#include "core/config/CloudContentDelivery.h"
#include "core/data/PlayerPrefs.h"
#include "core/localisation/Language.h"
#include "engine/assets/Assets.h"
#include "engine/chance/Random.h"
#include "engine/device/Device.h"
#include "engine/frame/FrameLoop.h"
#include "engine/frame/Hooks.h"
#include "engine/gpu/Shader.h"
#include "engine/http/PrivateServer.h"
#include "engine/scene/Scene.h"
#include "engine/store/PreferenceStore.h"
#include "game/Types.h"
#include "network/server/BundleDataServer.h"
#include "player/profile/Player.h"
#include "progression/stages/Tutorial.h"

namespace Game {

namespace {

void LoadAlone(const std::string& scene) {
    // Without a profile load, only the scene itself runs.
    Tolvar::SDK::Player::OutLockOnStartLoading.Add([] { return true; });
    Scenes::Load("game");
    if (const Ref<Scene> loaded = Scenes::Load(scene)) Scenes::SetActive(*loaded);
}

// This handler is older than those of the lessons, so it runs before them.
void SkipLessons() {
    using Tolvar::SDK::Tutorial;
    Tolvar::SDK::Player::OnAfterLoaded.Add(nullptr, [] {
        for (const Ref<Tutorial>& lesson : Tutorial::Existing()) lesson->AutoStart = Tutorial::AutoStartType::None;
    });
}

void ChooseServer(const RunSettings& settings) {
    const auto server = Tolvar::SDK::BundleManager::GetData<Tolvar::SDK::Network::BundleDataServer>();
    if (!server) return;
    const std::string usualCertificate = Device::Current().application.dataFolder + '/' + server->certificateFile;
    PrivateServer::Set(settings.serverAddress.empty() ? server->address : settings.serverAddress,
                       settings.serverCertificate.empty() ? usualCertificate : settings.serverCertificate);
}

/// Throws the text with that key in the player's language.
[[noreturn]] void Refuse(std::string_view reason, std::initializer_list<std::string> values = {}) {
    Tolvar::SDK::Language::Init();
    const std::string text = Tolvar::SDK::Language::Get(reason, values);
    Tolvar::SDK::PlayerPrefs::Use(nullptr);
    throw std::runtime_error(text);
}

// By default, the C library keeps the memory of decoded pictures after they have gone to the graphics card.
void ReturnFreedPictures() {
#ifdef M_MMAP_THRESHOLD
    constexpr int LargePicture = 8 << 20, MostKept = 16 << 20;  // in bytes
    mallopt(M_MMAP_THRESHOLD, LargePicture);
    mallopt(M_TRIM_THRESHOLD, MostKept);
#endif
}

}  // namespace

Run::Run(const RunSettings& settings) : store(std::make_unique<PreferenceStore>(settings.storeFolder)) {
    ReturnFreedPictures();
    // A game that was just closed may still be uploading its last save.
    constexpr double LongestQuit = 5;
    const bool isAlone = store->Claim(LongestQuit);
    RegisterGameTypes();
    Assets::SetFolders(settings.contentFolders);
    Gpu::Shader::SetFolders(settings.contentFolders);
    Random::Shared() = Random(settings.seed);
    Tolvar::SDK::PlayerPrefs::Use(store.get());
    if (!isAlone) Refuse("already_running");
    if (const std::string file = store->FindUnreadable(); !file.empty()) Refuse("unreadable_file", {file});
    Tolvar::SDK::PlayerPrefs::ChooseBackend();
    ChooseServer(settings);
    Tolvar::SDK::CloudContentDelivery::OpenCatalogue();
    if (!settings.startsLessons) SkipLessons();
    Hooks::RunBeforeFirstScene();
    if (settings.singleScene.empty()) {
        Scenes::Load("boot");
    } else {
        LoadAlone(settings.singleScene);
    }
    Hooks::RunAfterFirstScene();
    Tolvar::SDK::CloudServices::Start();
}

Run::~Run() {
    store->PrepareRelease();
    FrameLoop::Stop();
    Tolvar::SDK::PlayerPrefs::Use(nullptr);
    store->Flush();
}

void Run::Step(double seconds) { FrameLoop::Step(seconds); }

}  // namespace Game

#include "game/Run.h"

#include "core/data/PlayerPrefs.h"
#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "engine/assets/Assets.h"
#include "engine/chance/Random.h"
#include "engine/frame/FrameLoop.h"
#include "engine/gpu/Shader.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/store/PreferenceStore.h"
#include "engine/text/Split.h"
#include "entities/shop/NewsReport.h"
#include "game/Types.h"
#include "gui/windows/GUIManager.h"
#include "hud/bubbles/FactoryBubbleCreator.h"
#include "items/payment/ItemEvents.h"
#include "items/payment/Payment.h"
#include "player/conditions/PlayerEvents.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "presentation/effects/EffectsImplementation.h"
#include "world/queue/ExQueueConditions.h"

namespace Game {

namespace {

void RunHooksBeforeTheFirstScene() {
    Tolvar::SDK::Delay::Init();
    Tolvar::SDK::ExQueueConditions::InitDefaults();
    Tolvar::SDK::Language::Init();
    Tolvar::SDK::EffectsImplementation::Init();
    Tolvar::SDK::Player::ResetQuitFlag();
    Tolvar::SDK::PlayerData::Reset();
    Tolvar::SDK::Payment::Reset();
    Tolvar::SDK::GUIManager::Reset();
}

void RunHooksAfterTheFirstScene() {
    Tolvar::SDK::PlayerEvents::SubscribeEvents();
    Tolvar::SDK::ItemEvents::SubscribeEvents();
    Tolvar::SDK::FactoryBubbleCreator::Init();
    Tolvar::SDK::NewsReport::Init();
}

void LoadAlone(const std::string& scene) {
    // The profile is left to somebody else, who never comes.
    Tolvar::SDK::Player::OutLockOnStartLoading.Add([] { return true; });
    Scenes::Load("game");
    if (const Ref<Scene> loaded = Scenes::Load(scene)) Scenes::SetActive(*loaded);
}

}  // namespace

void Run::RegisterTypes() {
    RegisterGameTypes();
    Layers::SetNames({"Default", "UI", "Clickable", "Area", "Clicker"});
}

Run::Run(const RunSettings& settings) : store(std::make_unique<PreferenceStore>(settings.storeFolder)) {
    RegisterTypes();
    Assets::SetFolders(settings.contentFolders);
    Gpu::Shader::SetFolder(std::string(SplitAt(settings.contentFolders, ':').first) + "/shaders");
    Random::Shared() = Random(settings.seed);
    Tolvar::SDK::PlayerPrefs::Use(store.get());
    RunHooksBeforeTheFirstScene();
    if (settings.singleScene.empty()) {
        Scenes::Load("boot");
    } else {
        LoadAlone(settings.singleScene);
    }
    RunHooksAfterTheFirstScene();
}

Run::~Run() {
    FrameLoop::Stop();
    Tolvar::SDK::PlayerPrefs::Use(nullptr);
    store->Flush();
}

void Run::Step(double seconds) { FrameLoop::Step(seconds); }

}  // namespace Game

#include "game/Run.h"

#include "core/data/PlayerPrefs.h"
#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "core/Types.h"
#include "engine/assets/Assets.h"
#include "engine/chance/Random.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scene.h"
#include "engine/store/PreferenceStore.h"
#include "engine/Types.h"
#include "game/Types.h"
#include "presentation/Types.h"

namespace Game {

namespace {

void RunHooksBeforeTheFirstScene() {
    Tolvar::SDK::Delay::Init();
    Tolvar::SDK::Language::Init();
}

}  // namespace

Run::Run(const RunSettings& settings) : store(std::make_unique<PreferenceStore>(settings.storeFolder)) {
    RegisterEngineTypes();
    Tolvar::SDK::RegisterCoreTypes();
    Tolvar::SDK::RegisterPresentationTypes();
    RegisterGameTypes();
    Assets::SetFolders(settings.contentFolders);
    Random::Shared() = Random(settings.seed);
    Tolvar::SDK::PlayerPrefs::Use(store.get());
    RunHooksBeforeTheFirstScene();
    Scenes::Load("game");  // what stays while towns come and go
    if (const Ref<Scene> first = Scenes::Load(settings.firstScene)) Scenes::SetActive(*first);
}

Run::~Run() {
    FrameLoop::Stop();
    Tolvar::SDK::PlayerPrefs::Use(nullptr);
    store->Flush();
}

void Run::Step(double seconds) { FrameLoop::Step(seconds); }

}  // namespace Game

#include "game/Run.h"

#include "core/Types.h"
#include "core/runtime/Delay.h"
#include "engine/Types.h"
#include "engine/assets/Assets.h"
#include "engine/chance/Random.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scene.h"
#include "engine/store/PreferenceStore.h"
#include "game/Types.h"

namespace Game {

namespace {

void RunHooksBeforeTheFirstScene() { Tolvar::SDK::Delay::Init(); }

}  // namespace

Run::Run(const RunSettings& settings) : store(std::make_unique<PreferenceStore>(settings.storeFolder)) {
    RegisterEngineTypes();
    Tolvar::SDK::RegisterCoreTypes();
    RegisterGameTypes();
    Assets::SetFolders(settings.contentFolders);
    Random::Shared() = Random(settings.seed);
    RunHooksBeforeTheFirstScene();
    Scenes::Load(settings.firstScene);
}

Run::~Run() {
    FrameLoop::Stop();
    store->Flush();
}

void Run::Step(double seconds) { FrameLoop::Step(seconds); }

}  // namespace Game

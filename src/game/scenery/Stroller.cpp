#include "game/scenery/Stroller.h"

#include "engine/navigation/NavSurface.h"
#include "engine/scene/SceneObject.h"
#include "units/walking/TownUnit.h"
#include "units/walking/UnitPathPosition.h"

namespace Game {

void Stroller::Describe(TypeBuilder<Stroller>& type) {
    type.Name("Game.Stroller").Base<Component>().Field("path", &Stroller::path).Field("area", &Stroller::area);
}

void Stroller::OnCreate() { home = GetObject().Position(); }

void Stroller::OnEnable() { Start(SetOut()); }

Routine<> Stroller::SetOut() {
    co_await Frame();  // Wait until the path has been initialised.
    const Ref<Tolvar::SDK::Unit> unit = Find<Tolvar::SDK::Unit>();
    // Where the scene has a navigation mesh, a place that can't be reached is skipped.
    if (const auto walker = Find<Tolvar::SDK::TownUnit>()) {
        walker->BreakMoveOnNoDestination = NavSurface::LiveMesh(0) != nullptr;
    }
    if (path) {
        unit->MoveAround(path->Path);
    } else {
        unit->MoveAround(home, area);
    }
}

}  // namespace Game

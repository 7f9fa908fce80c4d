/*
 * Registers the sample components and handlers after the game's own types, all through one call. A
 * new sample class needs its include and its line here. This also holds for helper classes such as
 * LongListRow, which is registered separately from the list that it belongs to.
 */
#include "samples/Types.h"

#include "engine/types/Type.h"
#include "game/Types.h"
#include "samples/AvatarYard.h"
#include "samples/DialogDesk.h"
#include "samples/Farmyard.h"
#include "samples/ItemShelf.h"
#include "samples/LongList.h"
#include "samples/Movable.h"
#include "samples/NewProfile.h"
#include "samples/Plot.h"
#include "samples/PromotionHost.h"
#include "samples/PuffButton.h"

namespace Samples {

void RegisterSampleTypes() {
    Game::RegisterGameTypes();
    Engine::Type::Register<AvatarYard>();
    Engine::Type::Register<DialogDesk>();
    Engine::Type::Register<Farmyard>();
    Engine::Type::Register<ItemShelf>();
    Engine::Type::Register<LongList>();
    Engine::Type::Register<LongListRow>();
    Engine::Type::Register<Movable>();
    Engine::Type::Register<NewProfile>();
    Engine::Type::Register<PickFlowers>();
    Engine::Type::Register<Plot>();
    Engine::Type::Register<PromotionHost>();
    Engine::Type::Register<PuffButton>();
}

}  // namespace Samples

#include "game/travel/WayHome.h"

#include "itemgui/widgets/ExItems.h"
#include "items/stacks/Item.h"
#include "player/scenes/PlayerSceneManager.h"
#include "player/scenes/SceneConnections.h"

namespace Game {

using namespace Tolvar::SDK;

namespace {

// Without this, the shop would offer a second bakery on the island.
void AddExits(ExItems::ProducerSearch& search) {
    if (PlayerSceneManager::IsMainScene() || ExItems::GetProducerTypes(Item::Get(search.itemId)).empty()) return;
    for (const Ref<SceneConnectionData>& exit :
         SceneConnectionData::GetConnections(PlayerSceneManager::Instance()->Main())) {
        search.found.push_back({&exit->GetObject(), ExItems::ProducerType::Everything});
    }
}

}  // namespace

void LeadHomeForItems() { ExItems::OnFindProducers.Add<&AddExits>(); }

}  // namespace Game

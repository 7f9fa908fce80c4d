#include "itemgui/widgets/ExItems.h"

#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "entities/map/ExShow.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/toasts/SoaringText.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

namespace {

/// Returns false if `objects` is empty.
bool ShowNearest(const std::vector<Ref<SceneObject>>& objects) {
    ExShow::ShowObject({}, objects);
    return !objects.empty();
}

/// Returns false if none of the records has an entity on the map.
bool ShowOnMap(const std::vector<Ref<EntityData>>& records) {
    std::vector<Ref<SceneObject>> shown;
    for (const Ref<EntityData>& record : records) {
        for (const Ref<EntityBase>& entity : PlayerEntities::Current()->GetEntities(*record)) {
            if (const Ref<SceneObject> view = entity->ViewGameObject()) shown.push_back(view);
        }
    }
    return ShowNearest(shown);
}

void Show(const Ref<DatabaseEntry>& entry) {
    if (auto* entity = dynamic_cast<EntityData*>(entry.Get())) {
        ShowOnMap({entity});
    } else if (entry) {
        const std::vector<Ref<EntityData>>& producers = ComponentJobQueue::GetProducers(entry->ID());
        if (ShowOnMap(producers)) return;
        ExItems::ProducerSearch search{entry->ID(), ExItems::ProducerType::Everything};
        ExItems::OnFindProducers.Raise(search);
        std::vector<Ref<SceneObject>> others;
        for (const ExItems::Producer& producer : search.found) others.push_back(producer.Object);
        if (ShowNearest(others)) return;
        if (producers.empty()) {
            SoaringText::Show(search.notFoundMessage.empty() ? Language::Get("notFound") : search.notFoundMessage,
                              2.5f);
        } else {
            GUIController::ShowShop(producers.front());
        }
    }
}

}  // namespace

constinit StaticEvent<ExItems::ProducerSearch&> ExItems::OnFindProducers;

void ExItems::ShowProducerDefault(const Ref<DatabaseEntry>& entry) {
    GUIManager::CloseAllWindows();
    Delay::Call([entry] { Show(entry); });
}

}  // namespace Tolvar::SDK

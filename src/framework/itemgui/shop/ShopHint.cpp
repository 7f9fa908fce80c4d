#include "itemgui/shop/ShopHint.h"

#include "core/data/NumberShortener.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/time/Time.h"
#include "entities/base/EntityData.h"
#include "entities/production/ComponentJobQueue.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

void ShopHint::Describe(TypeBuilder<ShopHint>& type) {
    type.Name("ShopHint")
        .Base<Component>()
        .Field("descriptionItems", &ShopHint::descriptionItems)
        .Field("hintName", &ShopHint::hintName)
        .Field("produceText", &ShopHint::produceText)
        .Field("hintTransform", &ShopHint::hintTransform)
        .Field("cursorOffset", &ShopHint::cursorOffset)
        .Field("pivotBounds", &ShopHint::pivotBounds);
}

void ShopHint::Init(const Ref<EntityData>& kind, const SceneObject& row) {
    constexpr double ReleaseOfOpeningTap = 0.1;
    if (!kind || kind == currentShown) return Hide();
    currentShown = kind;
    openTime = Time::RealNow() + ReleaseOfOpeningTap;
    GetObject().SetActive(true);
    hintName->SetText(ExLocalization::CapitalLocalize(kind->Title()));

    descriptionItems->Clear();
    const auto jobs = kind->GetData<ComponentJobQueueData>();
    const bool makesAnything = jobs && !jobs->RecipeList.empty();
    produceText->SetActive(makesAnything);
    descriptionItems->GetObject().SetActive(makesAnything);
    if (makesAnything) {
        for (const Shared<ItemCraftData>& recipe : jobs->RecipeList) {
            descriptionItems->GetItem<IconPrefab>()->Init(
                recipe->Item.data->Icon(), Language::Get("shop_yield", {ToStringShortened(recipe->Item.count),
                                                                        Language::SecToTime(recipe->Time)}));
        }
    }
    SetPosition(row);
}

void ShopHint::SetPosition(const SceneObject& row) const {
    const Vec3 place = GetObject().Position();
    GetObject().SetPosition({place.x, row.Position().y, place.z});
    const float height =
        GUIManager::PositionConvert(CoordSpace::UISpace, CoordSpace::ScreenSpace, row.Position()).y / Screen::Size().y;
    const float pivot = Clamp(height, pivotBounds.x, pivotBounds.y);
    hintTransform->SetPivot({0, pivot});
    hintTransform->SetAnchoredPosition({0, (pivot - 0.5f) * 2 * cursorOffset});
}

void ShopHint::Hide() {
    currentShown = nullptr;
    GetObject().SetActive(false);
}

void ShopHint::OnUpdate() {
    if (currentShown && Time::RealNow() > openTime && Input::WentUp()) Hide();
}

}  // namespace Tolvar::SDK

#include "itemgui/shop/ShopHint.h"

#include "core/data/NumberShortener.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/time/Time.h"
#include "entities/base/EntityData.h"
#include "entities/population/ComponentPopulations.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "entities/shop/ComponentShop.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/shop/ShopWindow.h"
#include "presentation/modes/ModeSwitcher.h"
#include "units/animals/EntityAnimal.h"
#include "units/animals/EntityYard.h"

namespace Tolvar::SDK {

void ShopHint::Describe(TypeBuilder<ShopHint>& type) {
    type.Name("ShopHint")
        .Base<Component>()
        .Field("descriptionItems", &ShopHint::descriptionItems)
        .Field("hintName", &ShopHint::hintName)
        .Field("produceText", &ShopHint::produceText)
        .Field("showRelated", &ShopHint::showRelated)
        .Field("animalLink", &ShopHint::animalLink)
        .Field("yardLink", &ShopHint::yardLink)
        .Field("iconContainer", &ShopHint::iconContainer)
        .Field("icon", &ShopHint::icon)
        .Field("hintDescription", &ShopHint::hintDescription)
        .Field("populationContainer", &ShopHint::populationContainer)
        .Field("populationDeltaCount", &ShopHint::populationDeltaCount)
        .Field("populationDeltaPattern", &ShopHint::populationDeltaPattern)
        .Field("hintTransform", &ShopHint::hintTransform)
        .Field("cursorOffset", &ShopHint::cursorOffset)
        .Field("pivotBounds", &ShopHint::pivotBounds);
}

void ShopHint::OnCreate() {
    if (showRelated) showRelated->OnClick.Add(this, [this] { HideAndShow(related); });
}

void ShopHint::Init(const Ref<EntityData>& kind) {
    constexpr double ReleaseOfOpeningTap = 0.1;
    if (!kind || kind == currentShown) return Hide();
    currentShown = kind;
    openTime = Time::RealNow() + ReleaseOfOpeningTap;
    GetObject().SetActive(true);
    hintName->SetText(ExLocalization::CapitalLocalize(kind->Title()));

    const bool isBusiness = kind->GetBehaviour().Is(Type::Of<EntityBusiness>());
    const Ref<ComponentPopulationsData> population = isBusiness ? nullptr : ComponentPopulations::TryGetData(*kind);
    ShowPopulation(*kind, population);

    descriptionItems->Clear();
    const auto jobs = kind->GetData<ComponentJobQueueData>();
    const bool isLinked = ShowRelated(*kind);
    const bool makesAnything = !isLinked && !population && jobs && !jobs->RecipeList.empty();
    produceText->SetActive(makesAnything);
    descriptionItems->GetObject().SetActive(makesAnything || isLinked);
    if (makesAnything) {
        for (const Shared<ItemCraftData>& recipe : jobs->RecipeList) {
            descriptionItems->GetItem<IconPrefab>()->Init(
                recipe->Item.data->Icon(), Language::Get("shop_yield", {ToStringShortened(recipe->Item.count),
                                                                        Language::SecToTime(recipe->Time)}));
        }
    }
    StayOnScreen();
}

void ShopHint::ShowPopulation(const EntityData& kind, const Ref<ComponentPopulationsData>& data) const {
    const bool addsPeople = data && data->AddPopulation > 0;
    const int amount = addsPeople ? data->AddPopulation : data ? data->GetPopulationLimitInfo() : 0;
    if (iconContainer) iconContainer->SetActive(static_cast<bool>(data));
    if (icon) icon->SetSprite(kind.IconGUI());
    if (hintDescription) {
        hintDescription->GetObject().SetActive(amount > 0);
        if (amount > 0) hintDescription->SetText(Language::Get(addsPeople ? "give_population" : "max_people"));
    }
    if (populationContainer) {
        populationContainer->GetObject().SetActive(amount > 0);
        populationContainer->SetMode(addsPeople ? 0 : 1);
    }
    if (populationDeltaCount)
        populationDeltaCount->SetText(Language::Fill(populationDeltaPattern, std::array{std::to_string(amount)}));
}

bool ShopHint::ShowRelated(const EntityData& kind) {
    const auto* yard = dynamic_cast<const EntityYard*>(kind.SerializedBahaviour().Get());
    const Ref<ComponentShopData> shop = kind.GetData<ComponentShopData>();
    related = yard != nullptr ? yard->UnitType() : nullptr;
    if (kind.GetBehaviour().Is(Type::Of<EntityAnimal>()) && shop && !shop->ShopPacks().empty()) {
        related = shop->ShopPacks().front().Parent;
    }
    if (showRelated) showRelated->GetObject().SetActive(static_cast<bool>(related));
    if (!related) return false;

    descriptionItems->GetItem<IconPrefab>()->Init(related->IconGUI(),
                                                  ExLocalization::CapitalLocalize(related->Title()));
    if (hintDescription) {
        hintDescription->GetObject().SetActive(true);
        hintDescription->SetText(yard != nullptr ? animalLink.Get({std::to_string(yard->MaxUnits())})
                                                 : yardLink.Text());
    }
    return true;
}

void ShopHint::HideAndShow(Ref<EntityData> kind) {
    Hide();
    if (const auto shop = GUIManager::GetWindow<ShopWindow>(); shop && kind) shop->changeCategory(kind);
}

void ShopHint::StayOnScreen() const {
    const Vec3 place =
        GUIManager::PositionConvert(CoordSpace::UISpace, CoordSpace::ScreenSpace, GetObject().Position());
    const float height = place.y / Screen::Size().y;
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

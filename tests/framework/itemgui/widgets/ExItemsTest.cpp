#include "entities/components/CustomComponentsController.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/ExShow.h"
#include "gui/windows/GUIController.h"
#include "itemgui/production/TestPanel.h"
#include "itemgui/widgets/ItemSources.h"

namespace Tolvar::SDK {
namespace {

TEST(ExItems, PrefersMarksAndProducersToOtherSourcesAndFallsBackToTheShop) {
    using Kind = ExItems::ProducerType;
    TestPanel town;
    const auto kinds = [&](Kind wanted) {
        std::vector<Kind> found;
        for (const auto& source : ExItems::GetProducers(town.Record("bread"), wanted)) found.push_back(source.Type);
        return found;
    };
    ExItems::OnFindProducers.Add(&town.root, [&](ExItems::ProducerSearch& search) {
        if (search.types == Kind::Everything) search.found.push_back({&town.root, Kind::Clicker});
    });
    town.Add<ShowMeSettings>(R"({"settings": [{"Item": 8, "Mark": {"target": 6, "Mark": "Clearable"}}]})")
        .GetObject()
        .SetActive(true);
    GUIController::Target inShop;
    GUIController::CallShop.Add(&town.root, [&](const GUIController::Target& record) { inShop = record; });
    ExItems::ShowProducerDefault(town.Record("bread"), Kind::Clearable);
    ASSERT_EQ(inShop.Get(), TestEntities::Record("field").Get());
    EXPECT_EQ(ShowMeSettings::GetItemByEntity(*TestEntities::Record("field")), 8);
    EXPECT_EQ(ShowMeSettings::GetItemByEntity(*TestEntities::Record("bakery")), -1);

    EntityBase& bakery = town.Build("bakery");
    EntityBase& field = town.Build("field");
    EXPECT_EQ(kinds(Kind::Everything), (std::vector{Kind::Clearable, Kind::Entity}));
    EXPECT_EQ(kinds(Kind::Entity), std::vector{Kind::Entity});

    for (EntityBase* entity : {&bakery, &field}) {
        entity->GetData<ComponentMapObjectData>()->IsClickableSet(&town.root, false, 1);
    }
    const auto label = MakeShared<CCProducerLabel>();
    town.Fill(*label, R"({"products": ["items#bread"]})");
    CustomComponentsController::AddComponent(field, label);
    EXPECT_EQ(kinds(Kind::Everything), (std::vector{Kind::Everything, Kind::Clicker}));
    EXPECT_EQ(kinds(Kind::Entity), std::vector{Kind::Everything});

    town.Add<ProducerLabel>(R"({"products": ["items#bread"]})").GetObject().SetActive(true);
    EXPECT_EQ(kinds(Kind::Everything), (std::vector{Kind::Everything, Kind::Clicker, Kind::Everything}));
}

TEST(ExShow, PrefersWhatThePlayerCanUseNowToWhatIsNearer) {
    TestPanel town;
    std::vector<EntityBase*> fields;  // The nearest comes first.
    for (const float distance : {1.f, 2.f, 3.f, 4.f}) fields.push_back(&town.Build("field", {distance, 0, 0}));
    int shown = -1;
    ExShow::OverrideShowObject(Action<const ExShow::Request&>(&town.root, [&](const ExShow::Request& request) {
        const auto isShown = [&](const EntityBase* field) { return field->ViewGameObject() == request.target; };
        shown = static_cast<int>(std::ranges::find_if(fields, isShown) - fields.begin());
    }));
    const auto show = [&] {
        ExItems::ShowProducerDefault(town.Record("candy"), ExItems::ProducerType::Everything);
        return std::exchange(shown, -1);
    };
    fields[0]->GetData<ComponentMapObjectData>()->IsClickableSet(&town.root, false, 1);
    fields[1]->SetComplete(false);
    EXPECT_EQ(show(), 2);
    town.JobsOf(*fields[2]).AddJob(town.Record("candy"));
    EXPECT_EQ(show(), 3) << "the nearer one is at work";
    town.JobsOf(*fields[3]).AddJob(town.Record("candy"));
    EXPECT_EQ(show(), 2) << "both are at work";
    town.JobsOf(*fields[3]).DoCurrentJob();
    EXPECT_EQ(show(), 3) << "its harvest is ready";
    fields[1]->SetComplete(true);
    EXPECT_EQ(show(), 3) << "the nearer one is empty";
}

}  // namespace

}  // namespace Tolvar::SDK

/*
 * Checks how sources of an item are found and shown. The first test builds up a town step by step
 * and compares the kinds found after each change, so its steps depend on the ones before. The
 * second takes over the showing itself to see which building was picked.
 */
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
    // Answers just the search for everything, so a Clicker in a result tells that outside sources
    // were asked and let in.
    ExItems::OnFindProducers.Add(&town.root, [&](ExItems::ProducerSearch& search) {
        if (search.types == Kind::Everything) search.found.push_back({&town.root, Kind::Clicker});
    });
    town.Add<ShowMeSettings>(R"({"settings": [{"Item": 8, "Mark": {"target": 6, "Mark": "Clearable"}}]})")
        .GetObject()
        .SetActive(true);
    GUIController::Target inShop;
    GUIController::CallShop.Add(&town.root, [&](const GUIController::Target& record) { inShop = record; });
    // Bread is item 8 and its mark points to the field. No field has been built yet, so the shop
    // is called with the field's record.
    ExItems::ShowProducerDefault(town.Record("bread"), Kind::Clearable);
    ASSERT_EQ(inShop.Get(), TestEntities::Record("field").Get());
    EXPECT_EQ(ShowMeSettings::GetItemByEntity(*TestEntities::Record("field")), 8);
    EXPECT_EQ(ShowMeSettings::GetItemByEntity(*TestEntities::Record("bakery")), -1);

    EntityBase& bakery = town.Build("bakery");
    EntityBase& field = town.Build("field");
    // A mark and a producer are both there now, so the Clicker is left out.
    EXPECT_EQ(kinds(Kind::Everything), (std::vector{Kind::Clearable, Kind::Entity}));
    EXPECT_EQ(kinds(Kind::Entity), std::vector{Kind::Entity});

    // Buildings that can't be clicked no longer count as sources, which makes room for the others.
    for (EntityBase* entity : {&bakery, &field}) {
        entity->GetData<ComponentMapObjectData>()->IsClickableSet(&town.root, false, 1);
    }
    const auto label = MakeShared<CCProducerLabel>();
    town.Fill(*label, R"({"products": ["items#bread"]})");
    CustomComponentsController::AddComponent(field, label);
    // A source from a label has the kind Everything, so it is also found when Entity is asked for.
    // With no mark or producer left, the Clicker comes back.
    EXPECT_EQ(kinds(Kind::Everything), (std::vector{Kind::Everything, Kind::Clicker}));
    EXPECT_EQ(kinds(Kind::Entity), std::vector{Kind::Everything});

    town.Add<ProducerLabel>(R"({"products": ["items#bread"]})").GetObject().SetActive(true);
    EXPECT_EQ(kinds(Kind::Everything), (std::vector{Kind::Everything, Kind::Clicker, Kind::Everything}));
}

TEST(ExShow, ShowsTheNearestBuildingEvenIfItIsAtWork) {
    TestPanel town;
    EntityBase& near = town.Build("field", {1, 0, 0});
    town.Build("field", {2, 0, 0});
    // The nearer field gets a job and the farther one stays idle. Distance must win, so being busy
    // may not rule a building out.
    town.JobsOf(near).AddJob(town.Record("candy"));
    Ref<SceneObject> shown;
    // Catches the request in place of the default showing, so the target can be compared directly.
    ExShow::OverrideShowObject(
        Action<const ExShow::Request&>(&town.root, [&](const ExShow::Request& request) { shown = request.target; }));
    ExItems::ShowProducerDefault(town.Record("candy"), ExItems::ProducerType::Everything);
    EXPECT_EQ(shown, near.ViewGameObject());
}

}  // namespace

}  // namespace Tolvar::SDK

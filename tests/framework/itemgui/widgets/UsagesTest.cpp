/*
 * Checks that Usages answers "what refers to this record" and "what does this record refer to" by
 * asking a list of collectors. A small collector with one fixed link stands for a recipe. The test
 * registers its type, writes two of them as assets and lists both in a Usages asset.
 */
#include "itemgui/widgets/Usages.h"

#include "itemgui/TestItemGui.h"

namespace Tolvar::SDK {
namespace {

/// Knows of a single reference, from `product` to `ingredient`.
class OneRecipeCollector final : public UsageCollector {
public:
    static void Describe(TypeBuilder<OneRecipeCollector>& type) {
        type.Name("OneRecipeCollector")
            .Base<UsageCollector>()
            .Field("product", &OneRecipeCollector::product)
            .Field("ingredient", &OneRecipeCollector::ingredient);
    }

    // Compares addresses, so it matches the one loaded record and not an equal copy. An unset
    // reference matches nothing, since a record's address is not null.
    void FindReferencing(const DatabaseEntry& record, Records& results) const override {
        if (&record == ingredient.Get()) results.push_back(product);
    }
    void FindReferenced(const DatabaseEntry& record, Records& results) const override {
        if (&record == product.Get()) results.push_back(ingredient);
    }

private:
    Ref<DatabaseEntry> product, ingredient;
};

TEST(Usages, JoinsTheAnswersOfAllCollectorsInBothDirections) {
    using testing::ElementsAre;
    TestItemGui game;
    // The type must be known before the JSON files that name it are read.
    Type::Register<OneRecipeCollector>();
    const Ref<DatabaseEntry> wood = game.Record("wood"), axe = game.Record("axe"), plan = game.Record("plan");
    EXPECT_THAT(Usages::FindReferencing(*wood), ElementsAre()) << "the asset is optional";

    game.Write("axes.json", R"({"type": "OneRecipeCollector", "product": "items#axe", "ingredient": "items#wood"})");
    game.Write("plans.json", R"({"type": "OneRecipeCollector", "product": "items#plan", "ingredient": "items#wood"})");
    game.AddDatabase("usages", R"({"type": "Usages", "collectors": ["axes", "plans"]})");
    // Both links lead to wood, and the results follow the order of the collectors list: axes, then
    // plans.
    EXPECT_THAT(Usages::FindReferencing(*wood), ElementsAre(axe, plan));
    EXPECT_THAT(Usages::FindReferenced(*plan), ElementsAre(wood));
    EXPECT_THAT(Usages::FindReferenced(*wood), ElementsAre());
}

}  // namespace
}  // namespace Tolvar::SDK

/*
 * Covers the helpers that reason about types and names: listing subclasses, finding a shared
 * parent, splitting qualified names, converting values and caching an object weakly. The three
 * small types below form one chain with an abstract top, which gives the type helpers a base, a
 * middle and a leaf to tell apart.
 */
#include "core/data/ExType.h"

#include "core/data/CSUtilities.h"
#include "core/data/EngineObjectOwner.h"
#include "core/data/JsonObject.h"
#include "core/data/ScriptInfo.h"
#include "core/TestCore.h"
#include "engine/drawing/Material.h"

namespace Tolvar::SDK {
namespace {

// Abstract through Go, so that the IncludeAbstract filter has something to leave out.
struct Conveyance : Counted {
    static void Describe(TypeBuilder<Conveyance>& type) { type.Name("Pick.Conveyance"); }
    virtual void Go() = 0;
};
struct Wain : Conveyance {
    static void Describe(TypeBuilder<Wain>& type) { type.Name("Pick.Wain").Base<Conveyance>(); }
    void Go() override {}
};
struct Haywain final : Wain {
    static void Describe(TypeBuilder<Haywain>& type) { type.Name("Pick.Haywain").Base<Wain>(); }
};

TEST(ScriptInfo, ListsSubclassesByPath) {
    // The leaf is registered before its parent on purpose: the lists below follow the path, not
    // the order of registration.
    Type::Register<Haywain>();
    Type::Register<Wain>();
    using Names = std::vector<std::string>;
    // IncludeNull and IncludeBase each put one entry in front of the subclasses. In the last row
    // the base is asked for but is abstract, so it drops out again.
    for (const auto& [filter, names] : std::vector<std::pair<ScriptInfo::Filter, Names>>{
             {{.IncludeNull = true}, {"noone", "Wain", "Wain/Haywain"}},
             {{.IncludeBase = true}, {"Conveyance", "Wain", "Wain/Haywain"}},
             {{.IncludeBase = true, .IncludeAbstract = false}, {"Wain", "Wain/Haywain"}}}) {
        const ScriptInfo& info = ScriptInfo::Get(Type::Of<Conveyance>(), filter);
        EXPECT_EQ(info.Names, names);
        // Positions in NamesFlat match those FindIndex gives, and hold just the last part of the
        // path.
        EXPECT_EQ(info.NamesFlat.at(info.FindIndex(&Type::Of<Haywain>())), "Haywain");
        // The lists have three, three and two entries, so 3 is past the end each time and gives
        // null.
        EXPECT_EQ(info[3], nullptr);
    }
}

TEST(ExType, FindsParentsNamesAndDefaults) {
    TestCore core;
    const Type* const related[] = {&Type::Of<Haywain>(), &Type::Of<Wain>()};
    const Type* const unrelated[] = {&Type::Of<Wain>(), &Type::Of<Material>()};
    // The parent lies above all given types: Wain is itself in the list, so the answer is
    // Conveyance.
    EXPECT_EQ(ExType::GetParentType(related), &Type::Of<Conveyance>());
    EXPECT_EQ(ExType::GetParentType(unrelated), nullptr);
    for (const char* name : {"Crate", "Crate (Clone)"})
        EXPECT_EQ(ExType::GetPrefabName(SceneObject::Create(name)), "Crate");
    // An empty value yields a new, empty object instead of null.
    EXPECT_EQ(ExSystemObject::CastNew<Shared<JsonObject>>(Value())->Count(), 0u);
    EXPECT_EQ(ExSystemObject::CastNew<int>("7"), 7);
    // The numbers differ by about 1e-7, which is within 1e-6 but not within the default tolerance.
    EXPECT_TRUE(ExGeneric::IsEqual(1.0, 1.0000001, 1e-6));
    EXPECT_FALSE(ExGeneric::IsEqual(1.0, 1.0000001));
}

TEST(CSUtilities, SplitsQualifiedNames) {
    const auto name = CSUtilities::SeparateAssemblyQualifiedName("A.B.Shop+Page+Tab, Game, Version=1.0, c, k");
    // The last dot before the type ends the namespace, and each plus sign steps into an enclosed
    // type. The module keeps the space that follows its comma.
    EXPECT_EQ(name.nameSpace + '|' + name.type + '|' + name.module, "A.B|Tab| Game");
    EXPECT_THAT(name.enclosing, testing::ElementsAre("Shop", "Page"));
    // Text with only two parts isn't split; it comes back whole as the type.
    EXPECT_EQ(CSUtilities::SeparateAssemblyQualifiedName("Shop, Game").type, "Shop, Game");
}

TEST(WeakEngineObject, FindsTheObjectWhileSomebodyHoldsIt) {
    TestCore core;
    WeakEngineObject<Material> cached;
    // The declarators run from left to right, so Get already finds what Set stored, and both
    // variables share one holder.
    auto first = cached.Set(MakeOwned<Material>()), second = cached.Get();
    const Ref<Material> material = first->Get();
    first = nullptr;
    EXPECT_TRUE(cached && material);
    second = nullptr;
    // The cache is empty as soon as the last holder lets go; the material itself is checked after
    // an engine step.
    EXPECT_FALSE(cached);
    core.Step();
    EXPECT_FALSE(material);
}

}  // namespace
}  // namespace Tolvar::SDK

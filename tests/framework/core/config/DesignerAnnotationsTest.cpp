/*
 * Checks how annotations tidy the arguments they are given, and how names and modes are derived
 * from types and enumerations.
 */
#include "core/config/DesignerAnnotations.h"

#include "core/config/AssetAnnotations.h"
#include "core/config/DataManager.h"
#include "core/enums/AutoEnum.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

TEST(Annotations, NormaliseTheirArguments) {
    // A depth of 0 is raised to 1, and below the leading "$" of a property name is dropped.
    EXPECT_EQ(LabelFromParentAttribute(0).Depth, 1);
    EXPECT_EQ(FoldoutClassAttribute("Foldout", "$Name").PropertyName, "Name");
    EXPECT_FALSE(TypeSelectorAttribute("GetTypes").AllowNull);
    EXPECT_EQ(SettingsAttribute(SettingsUsage::EditorUser, "Map").displayPath, "Preferences/Map");
    EXPECT_EQ(PluginAttribute(std::vector{PlatformGroup::ANDROID, PlatformGroup::IOS, PlatformGroup::ANDROID})
                  .Platforms.size(),
              7u);
    const Type& owner = Type::Of<DataManager>();
    // The space is removed from the given name. Without a name, as in the last check, the name of
    // the owning type is used.
    EXPECT_EQ(AutoEnumElementAttribute("Queue", "No Dragging", true).GetValueName(owner), "NoDragging");
    const ModeSwitcherHintAttribute groups(Enumeration::Of<PlatformGroup>());
    EXPECT_EQ(groups.Modes.size(), 5u);
    EXPECT_EQ(groups.Modes[2].Description, "IOS");
    EXPECT_EQ(ModeSwitcherHintAttribute(PlatformGroup::WEBGL).Modes[0].Mode, 3);
    EXPECT_EQ(AutoEnumElementAttribute("Queue", true).GetValueName(owner), "DataManager");
}

}  // namespace
}  // namespace Tolvar::SDK

/*
 * Holds the options of field annotations as plain data. Most types are aggregates, so the order of
 * their fields is part of how they are used: inserting or moving a field changes what positional
 * initialisers mean. The few constructors choose between alternative forms or normalise their
 * input. Methods and properties are referred to by text, which the compiler doesn't check when
 * something is renamed.
 */
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

// Annotations tell editing tools how to draw, group and pick fields. The game itself reads none of them.

// Lists

struct GridListAttribute {
    explicit GridListAttribute(float cellWidth, bool fixedSize = false) : CellWidth(cellWidth), FixedSize(fixedSize) {}
    // The argument's type picks the constructor: 4 sets the column count and leaves CellWidth at
    // -1, while 4.0f sets the width and leaves ColumntCount at -1. A plain 4.0 is ambiguous and
    // doesn't compile.
    explicit GridListAttribute(int columnCount) : ColumntCount(columnCount) {}

    int ColumntCount = -1;
    float CellWidth = -1;
    bool FixedSize = false;
};

struct ListItemSelectorAttribute {
    std::string SetSelectedMethod;
};

struct SingleItemListAttribute {
    std::string OnSelectionChanged;
    bool IsReadOnly = false;
};

struct FixedCollectionAttribute {
    bool DrawListBorder = true, DrawItemBG = true, DrawHeader = false;
};

struct PagedListAttribute {
    std::string CustomAddFunction, CustomRemoveFunction, SelectionChangedFunction, SelectionGetFunction;
    std::string DrawHeaderBeginFunction, DrawHeaderEndFunction, NameSource;
    bool CanDisableSelection = false;
};

// Pickers

struct TypeRestrictionAttribute {
    // The namespace is needed because the field itself is called Type and would otherwise clash
    // with the class name.
    const Engine::Type* Type = nullptr;
    bool AllowSceneObjects = true, SetToNull = true;
};

struct ObjectByIdAttribute {
    const Type* ObjectType = nullptr;
};

struct ObjectTypeFilterAttribute {
    const Type* TargetType = nullptr;
    bool AllowRoomObjects = true;
};

struct TypeSelectorAttribute {
    explicit TypeSelectorAttribute(bool allowNull = true) : AllowNull(allowNull) {}
    // The parameter is a `const char*` for a reason: with std::string, a literal would convert to
    // bool and select the constructor above. Here "GetTypes" is stored as the getter and AllowNull
    // becomes false.
    explicit TypeSelectorAttribute(const char* getter) : AllowedTypesGetter(getter), AllowNull(false) {}

    std::string AllowedTypesGetter;
    bool AllowNull = true, FlattenHierarchy = false;
};

struct TypeSelectorPathAttribute {
    std::string Path, Name;
    bool IsHidden = false;
};

struct TypeSerialisedFilterAttribute {
    const Type* FilterType = nullptr;
    // Designated initialisers must keep this order, so IncludeBase has to come before Flat.
    bool IncludeBase = false, IncludeAbstract = false, Flat = false;
};

struct GetParentAttribute {
    bool GetRootFirst = true, DrawField = false;
};

struct IEnumAttribute {
    const Type* IEnumType = nullptr;
};

struct IEnumFlagsAttribute {
    const Type* EnumType = nullptr;
};

struct PopupWindowAttribute {
    // The label is stored with three leading spaces, so "Edit" becomes "   Edit". Code that
    // compares labels must allow for them.
    PopupWindowAttribute(const std::string& label, const Type* windowType, float width, float height)
        : Label("   " + label), WindowType(windowType), Size{width, height} {}

    std::string Label;
    const Type* WindowType;
    Vec2 Size;
};

// Values

struct LogRangeAttribute {
    float Min = 0, Center = 0, Max = 0;
    int Precision = 3;
};

struct TimeAttribute {
    bool PreviewOnly = false;
};

struct ToggleFieldAttribute {
    std::string IsEnabledMethod, OnEnabledChangedMethod, DisabledLabel;
};

struct ManualApplyAttribute {
    std::string OnApplyAction;
};

struct PropertyBackingField {
    std::string BackingField;
};

struct ExpressionArgumentAttribute {
    std::string Key;
    double DefaultValue = 0;
    std::string Tooltip;
};

struct ExpressionOptionalAttribute {
    std::string DefaultValue;
};

/// Describes the modes of a ModeSwitcher, which designers otherwise see only as numbers.
struct ModeSwitcherHintAttribute {
    struct ModeInfo {
        int Mode = 0;
        std::string Description;
    };

    // The constructor for a single enumeration member delegates to this one: a member Open with
    // the value 2 gives the one entry {2, "Open"}.
    ModeSwitcherHintAttribute(int mode, std::string description) : Modes{{mode, std::move(description)}} {}
    /// Describes a single mode by the name of its member.
    template<class E>
        requires std::is_enum_v<E>
    explicit ModeSwitcherHintAttribute(E mode)
        : ModeSwitcherHintAttribute(static_cast<int>(mode), Value(mode).To<std::string>()) {}
    /// Describes each member of an enumeration by its name.
    explicit ModeSwitcherHintAttribute(const Enumeration& modes) {
        // The cast is explicit because braces reject a narrowing conversion to int. Members A = 0
        // and B = 5 give the entries {0, "A"} and {5, "B"}.
        for (const auto& [name, number] : modes.Members())
            Modes.push_back({static_cast<int>(number), std::string(name)});
    }

    std::vector<ModeInfo> Modes;
};

// Groups and labels

struct FoldoutClassAttribute {
    explicit FoldoutClassAttribute(std::string groupName = "$ToString", std::string propertyName = {})
        : GroupName(std::move(groupName)), PropertyName(std::move(propertyName)) {
        // This removes the sign wherever it occurs, so "$Name" becomes "Name". GroupName keeps its
        // own, as the default "$ToString" shows.
        std::erase(PropertyName, '$');
    }

    std::string GroupName, PropertyName;
};

struct PropertyFoldoutGroupAttribute {
    std::string GroupName;
    bool Expanded = false;
    int Order = 0;
    // These two follow Expanded and Order, so a positional initialiser has to give both of those
    // first, as in {"Sound", false, 0, "volume"}.
    std::string PropertyName, Title;
};

struct ToolbarGroupAttribute {
    std::string Group = "_DefaultToolbarGroup";
    float Order = 0;
};

struct LabelFromParentAttribute {
    // Depths below 1 are raised to 1: 0 and -2 both give 1, while 3 stays 3.
    explicit LabelFromParentAttribute(int depth = 1) : Depth(std::max(depth, 1)) {}

    int Depth;
};

struct LabelTextListAttribute {
    std::string LabelName;
};

struct NullSuffixLabelAttribute {
    std::string Label;
};

// Markers

struct DoNotDrawAttribute {};
// Like the marker above, the types from here on have no fields; their presence is all they convey.
struct OnEditorCreateAttribute {};
struct OnEditorDestroyAttribute {};
struct VectorPositionerAttribute {};
struct SoundAttribute {};
struct ToggleButtonAttribute {};
struct UnixTimeAttribute {};
struct ShowInTablesAttribute {};
struct ReferencePickerButtonAttribute {};
struct SceneGUIAttribute {};
struct ExpressionHideArgumentsAttribute {};
struct LocaleTagAttribute {};
struct LanguageCodeFilterAttribute {};

}  // namespace Tolvar::SDK

#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

// Declarations from which a tool generates enumerations. The game itself reads none of them.

enum class AutoEnumType { Enum, EnumFlags, CustomEnum };

/// Marks a generated enumeration.
struct AutoEnumAttribute {
    AutoEnumType EnumType = AutoEnumType::EnumFlags;
};

/// Declares a class as one value of a generated enumeration.
struct AutoEnumElementAttribute {
    AutoEnumElementAttribute(std::string enumName, bool isDefault)
        : EnumName(std::move(enumName)), IsDefault(isDefault) {}
    AutoEnumElementAttribute(std::string enumName, std::string name, bool isDefault)
        : EnumName(std::move(enumName)), valueName(std::move(name)), IsDefault(isDefault) {
        std::erase(*valueName, ' ');
    }

    std::string GetValueName(const Type& owner) const { return valueName.value_or(std::string(owner.ShortName())); }

    std::string EnumName;
    std::optional<std::string> valueName;
    bool IsDefault;
};

/// Exposes a method through the accessors of a generated enumeration.
struct AutoEnumMethodAttribute {
    std::string EnumName;
    bool IsExtension = true;
};

/// Contributes declarations from code.
class AutoEnumDynamic {
public:
    struct ValueData {
        AutoEnumElementAttribute Attribute;
        std::string DefineLine;  // the source text that creates the value
        const Type* ValueType = nullptr;
    };
    struct MethodData {
        AutoEnumMethodAttribute Attribute;
        const Operation* Method = nullptr;
    };
    struct Settings {
        std::string EnumName;
        AutoEnumAttribute Attribute;
    };

    virtual ~AutoEnumDynamic() = default;
    /// Appends to the three lists.
    virtual void GetValues(std::vector<ValueData>& values, std::vector<MethodData>& methods,
                           std::vector<Settings>& settings) const = 0;
};

/// An enumeration that designers list in data.
struct EnumGenerator {
    static void Describe(TypeBuilder<EnumGenerator>& type) {
        type.Field("Names", &EnumGenerator::Names)
            .Field("asFlags", &EnumGenerator::asFlags)
            .Field("enumName", &EnumGenerator::enumName)
            .Field("assetPath", &EnumGenerator::assetPath);
    }

    std::string enumName;
    bool asFlags = false;
    std::vector<std::string> Names;
    std::string assetPath;
};

struct EnumGeneratorAttribute {};

struct IEnumEditorAttribute {
    bool HideField = false;
};

struct CustomEnumEditorAttribute : IEnumEditorAttribute {
    CustomEnumEditorAttribute() { HideField = true; }
};

}  // namespace Tolvar::SDK

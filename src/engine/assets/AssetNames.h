#pragma once

#include "engine/assets/Assets.h"
#include "engine/types/Field.h"

namespace Engine {

/// Resolves references to assets, such as "views/bakery" or "items#bread", in values that don't come from a content
/// file.
class AssetNames final : public FieldContext {
public:
    Object* Find(std::string_view reference, const Type&) override { return Assets::Get<Asset>(reference).Get(); }
};

}  // namespace Engine

#include "engine/assets/ContentHold.h"

#include <algorithm>

#include "engine/assets/AssetEntry.h"
#include "engine/assets/Assets.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/Component.h"
#include "engine/types/Fields.h"

namespace Engine {

namespace {

/// Content that is kept only because something shows it.
struct Shown {
    AssetEntry* asset;
    Ref<Component> by;
    ContentHold hold;
};

struct State {
    std::vector<AssetEntry*> unused;
    std::vector<Shown> shown;
};

State& The() {
    static auto* state = new State;
    return *state;
}

/// Looks through the fields of components for references to some assets, their parts, or materials that use them.
class ReferenceSearch final : public FieldContext {
public:
    explicit ReferenceSearch(std::vector<AssetEntry*> wanted) : missing(std::move(wanted)) {}

    /// Those that this component refers to; each is found once.
    std::vector<AssetEntry*> Search(const Component& component) {
        found.clear();
        WriteFields(component, *this);
        return found;
    }

    // Writing fields asks for the name of each object that they refer to.
    std::string NameOf(const Object& object) override {
        if (const auto* material = dynamic_cast<const Material*>(&object); material && material->GetTexture()) {
            NameOf(*material->GetTexture());
        }
        const auto* const asset = dynamic_cast<const Asset*>(&object);
        if (asset == nullptr || asset->AssetId().empty()) return {};
        const std::string_view id = asset->AssetId();
        const auto entry = std::ranges::find(missing, id.substr(0, id.find('#')), &AssetEntry::id);
        if (entry != missing.end()) {
            found.push_back(*entry);
            missing.erase(entry);
        }
        return {};
    }

private:
    std::vector<AssetEntry*> missing, found;
};

void KeepWhatIsShown(const std::vector<AssetEntry*>& unused) {
    ReferenceSearch search(unused);
    for (const Type* type : Type::WithComponents()) {
        for (Component* component : type->Living()) {
            for (AssetEntry* asset : search.Search(*component)) {
                The().shown.push_back({asset, component, {}});
                The().shown.back().hold.Add(*asset);
            }
        }
    }
}

}  // namespace

ContentHold::ContentHold(ContentHold&& other) noexcept : held(std::move(other.held)) {}

ContentHold& ContentHold::operator=(ContentHold other) noexcept {
    held.swap(other.held);
    return *this;
}

ContentHold::~ContentHold() {
    for (AssetEntry* asset : held) {
        if (--asset->holds == 0) The().unused.push_back(asset);
    }
}

void ContentHold::Add(AssetEntry& asset) {
    if (!asset.isDelivered || std::ranges::find(held, &asset) != held.end()) return;
    held.push_back(&asset);
    ++asset.holds;
    for (AssetEntry* used : asset.uses) Add(*used);
}

void ContentHold::UnloadUnused() {
    State& state = The();
    std::erase_if(state.shown, [](const Shown& shown) {
        return !shown.by || ReferenceSearch({shown.asset}).Search(*shown.by).empty();
    });
    if (state.unused.empty()) return;
    std::vector<AssetEntry*> unused = std::exchange(state.unused, {});
    std::erase_if(unused, [](const AssetEntry* asset) { return asset->holds > 0 || !asset->asset; });
    KeepWhatIsShown(unused);
    for (AssetEntry* asset : unused) {
        if (asset->holds == 0) Assets::UnloadDelivered(*asset);
    }
}

void ContentHold::Reset() {
    The().shown.clear();
    The().unused.clear();
}

}  // namespace Engine

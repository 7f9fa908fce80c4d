#include "engine/assets/ContentHold.h"

#include <algorithm>

#include "engine/assets/AssetEntry.h"
#include "engine/assets/Assets.h"
#include "engine/drawing/Drawable.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Sprite.h"
#include "engine/time/Time.h"
#include "engine/types/Fields.h"

namespace Engine {

namespace {

/// Content that is kept only because something shows it.
struct Shown {
    AssetEntry* asset;
    Ref<Component> by;
    ContentHold hold;
};

struct HoldState {
    std::vector<Shown> shown;
    bool mayHaveUnused = false;  // something lost its last hold
};

HoldState& TheHolds() {
    static auto* state = new HoldState;
    return *state;
}

/// Searches components for references to given assets or their parts, including references through materials and
/// sprites created at run time.
class ReferenceSearch final : public FieldContext {
public:
    explicit ReferenceSearch(std::vector<AssetEntry*> wanted) : missing(std::move(wanted)) {}

    /// Returns the assets that this component refers to, each only once.
    std::vector<AssetEntry*> Search(Component& component) {
        found.clear();
        if (Drawable* const drawable = Type::Cast<Drawable>(&component)) NoteTextures(drawable->Values());
        WriteFields(component, *this);
        return found;
    }

    // Writing fields asks for the name of each object that they refer to.
    std::string NameOf(const Object& object) override {
        Note(&object);
        return {};
    }
    void Report(const std::string&, std::string_view) override {}

private:
    void Note(const Object* object) {
        const auto* const asset = dynamic_cast<const Asset*>(object);
        if (asset == nullptr) return;
        if (const auto* material = dynamic_cast<const Material*>(asset)) {
            Note(material->GetTexture().Get());
            NoteTextures(material->Values());
        }
        const std::string_view id = asset->AssetId();
        if (const auto* sprite = dynamic_cast<const Sprite*>(asset); sprite != nullptr && id.empty()) {
            Note(sprite->Picture().Get());
        }
        const auto entry = std::ranges::find(missing, id.substr(0, id.find('#')), &AssetEntry::id);
        if (entry == missing.end()) return;
        found.push_back(*entry);
        missing.erase(entry);
    }
    void NoteTextures(const ShaderValues& values) {
        for (const Ref<Texture>& texture : values.Textures()) Note(texture.Get());
    }

    std::vector<AssetEntry*> missing, found;
};

/// Removes `asset` and its dependencies from `unused`.
void Keep(const AssetEntry& asset, std::vector<AssetEntry*>& unused) {
    if (std::erase(unused, &asset) == 0) return;
    for (const AssetEntry* used : asset.uses) Keep(*used, unused);
}

void KeepWhatIsShown(std::vector<AssetEntry*>& unused) {
    ReferenceSearch search(unused);
    for (const Type* type : Type::WithComponents()) {
        for (Component* component : type->Living()) {
            if (unused.empty()) return;
            for (AssetEntry* asset : search.Search(*component)) {
                TheHolds().shown.push_back({asset, component, {}});
                TheHolds().shown.back().hold.Add(*asset);
                Keep(*asset, unused);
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
        if (--asset->holds == 0) TheHolds().mayHaveUnused = true;
    }
}

void ContentHold::Add(AssetEntry& asset) {
    if (!asset.isDelivered) return;
    held.push_back(&asset);
    ++asset.holds;
}

void ContentHold::UnloadUnused() {
    // Components don't report reference changes, and searching in every frame would be too slow.
    constexpr uint64_t FramesBetweenLooks = 60;
    const bool looksAgain = Time::FrameNumber() % FramesBetweenLooks == 0;
    std::erase_if(TheHolds().shown, [&](const Shown& shown) {
        return !shown.by || (looksAgain && ReferenceSearch({shown.asset}).Search(*shown.by).empty());
    });
    if (!std::exchange(TheHolds().mayHaveUnused, false)) return;

    std::vector<AssetEntry*> unused = Assets::Delivered();
    for (const AssetEntry* asset : std::vector(unused)) {
        if (asset->holds > 0 || asset->load != nullptr) Keep(*asset, unused);
    }
    KeepWhatIsShown(unused);
    for (AssetEntry* asset : unused) Assets::UnloadDelivered(*asset);
}

void ContentHold::Reset() { TheHolds().shown.clear(); }

}  // namespace Engine

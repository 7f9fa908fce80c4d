/*
 * Loads an asset and what it refers to in small steps. Start creates the asset object and queues
 * pieces, which pair an object with its stored fields. Step fills one piece at a time, and
 * references met on the way go through Refer, which starts further assets in the same load.
 * Because objects exist before their fields are filled, assets can refer to each other in a
 * circle. When no piece is left, Complete finishes the other loads this one depends on and
 * announces the new assets.
 */
#include "engine/assets/ContentLoad.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/ContentReader.h"
#include "engine/assets/Template.h"
#include "engine/log/Log.h"
#include "engine/text/JsonReader.h"
#include "engine/types/Fields.h"

namespace Engine {

// Complete empties `started`, so this only affects a load that is dropped early. Its half-filled
// assets are discarded, and their entries stop pointing to this load.
ContentLoad::~ContentLoad() {
    for (AssetEntry* entry : started) {
        entry->load = nullptr;
        entry->asset = {};
    }
}

AssetEntry* ContentLoad::Start(std::string_view id, Source source) {
    AssetEntry* const known = Assets::Find(id);
    if (known != nullptr && known->asset) {
        // Another load is still filling this asset. It can be referred to already, but Complete
        // must finish that load before it announces anything here.
        if (known->load != nullptr && known->load != this) awaited.push_back(known);
        return known;
    }
    const std::string path = PathOf(id, source);
    if (path.empty()) return nullptr;
    AssetEntry& entry = Assets::FindOrAdd(id);
    // A file in a content folder takes precedence, so the asset counts as delivered only if no
    // such folder has it.
    entry.isDelivered = source == Source::Delivered && Assets::PathOf(id).empty();
    try {
        Make(entry, path);
    } catch (...) {
        Assets::Report(fmt::format("{}: {}", path, Describe(std::current_exception())));
    }
    // Tests the asset because Make can fail after storing it, for example while making parts. Such
    // an asset stays in the load.
    if (!entry.asset) return nullptr;
    entry.load = this;
    started.push_back(&entry);
    return &entry;
}

std::string ContentLoad::PathOf(std::string_view id, Source source) {
    std::string path = Assets::PathOf(id);
    return path.empty() && source == Source::Delivered ? Catalogue::PathOf(id) : path;
}

void ContentLoad::Make(AssetEntry& entry, const std::string& path) {
    if (const auto make = Assets::MakerOf(entry.id)) {
        Assets::Adopt(entry, Owned<Asset>(make(path)));
    } else {
        MakeFromValues(entry, path);
    }
}

const ContentFile* ContentLoad::Open(std::string_view id, const std::string& path) {
    const auto known = files.find(id);
    if (known != files.end()) return &known->second;
    try {
        return &files.emplace(id, path).first->second;
    } catch (const JsonError& error) {
        Assets::Report(fmt::format("{}: {}", path, error.what()));
        return nullptr;
    }
}

void ContentLoad::MakeFromValues(AssetEntry& entry, const std::string& path) {
    const ContentFile* const file = Open(entry.id, path);
    if (file == nullptr) return;
    const ValueMap& stored = *file->values.Map();
    // Kept in the load because the pieces point to these keys long after this function has
    // returned.
    ContentKeys& keys = allKeys.emplace_back(*file, entry);
    ContentReader reader(*this, keys, stored);
    const Value* const id = stored.Find("id");
    if (id != nullptr && id->Text() != entry.id) reader.Report("id", entry.id);

    if (const ValueMap* object = file->Object()) {
        auto made = MakeOwned<Template>();
        made->root = Owned<SceneObject>(&MakeObject(*object, nullptr, keys));
        return Assets::Adopt(entry, std::move(made));
    }
    const Type* const type = FindClass(&stored, Type::Of<Asset>(), nullptr, reader);
    if (type == nullptr) return;
    Assets::Adopt(entry, Owned<Asset>(static_cast<Asset*>(type->Make())));
    // Parts are queued before the asset's own fields, so they are filled first in the normal
    // order.
    if (const Value* parts = stored.Find("parts")) MakeParts(*entry.asset, *parts, keys);
    // The piece holds only a raw pointer to this filtered copy, so `ownFields` has to keep it
    // alive.
    Shared<ValueMap>& fields = ownFields.emplace_back(MakeShared<ValueMap>());
    for (const auto& [name, value] : stored) {
        if (name != "id" && name != "parts") fields->Set(name, value);
    }
    pieces.push_back({fields.Get(), &keys, entry.asset.Get()});
}

void ContentLoad::MakeParts(Asset& asset, const Value& parts, ContentKeys& keys) {
    ContentReader reader(*this, keys, *keys.file.values.Map());
    const FieldContext::Step inParts(reader, "parts");
    if (parts.Map() == nullptr) return reader.Expect("assets by their names, in braces");
    for (const auto& [name, value] : *parts.Map()) {
        const FieldContext::Step step(reader, name);
        // A part without a "type" gets the class that its asset names as the default.
        const Type* const type = FindClass(value.Map(), Type::Of<Asset>(), asset.PartType(), reader);
        if (type == nullptr) continue;
        Asset& part = asset.AddPart(name, *type);
        keys.objects.emplace_back(name, &part);
        pieces.push_back({value.Map(), &keys, &part});
    }
}

/// The class that a map names, if it can be made and derives from the base.
const Type* ContentLoad::FindClass(const ValueMap* stored, const Type& base, const Type* otherwise,
                                   ContentReader& reader) {
    if (stored == nullptr) {
        reader.Expect("fields in braces");
        return nullptr;
    }
    const Value* const name = stored->Find("type");
    const Type* const type = name != nullptr ? Type::Find(name->Text()) : otherwise;
    if (type != nullptr && type->Is(base) && !type->IsAbstract()) return type;
    const FieldContext::Step step(reader, "type");
    reader.Expect(fmt::format("a kind of {}", base.ShortName()));
    return nullptr;
}

// References ----------------------------------------------------------------------------------------------------------

Object* ContentKeys::Find(std::string_view path) const {
    // For "door/handle/knob", "door" is looked up in `placed` and its keys then resolve
    // "handle/knob". Only the last name is looked up in `objects`.
    const size_t slash = path.find('/');
    const auto isWanted = [&](const auto& entry) { return entry.first == path.substr(0, slash); };
    if (slash != std::string_view::npos) {
        const auto found = std::ranges::find_if(placed, isWanted);
        return found != placed.end() ? found->second->Find(path.substr(slash + 1)) : nullptr;
    }
    const auto found = std::ranges::find_if(objects, isWanted);
    return found != objects.end() ? found->second : nullptr;
}

Object* ContentLoad::Refer(AssetEntry& user, std::string_view id, std::string_view part, const Type& wanted) {
    AssetEntry* const entry = Start(id, SourceFor(user));
    if (entry == nullptr) {
        if (part.empty() || !Catalogue::MayOffer(id)) return nullptr;
        Asset* const standIn = Assets::StandInFor(Assets::FindOrAdd(id), part, wanted);
        if (standIn != nullptr) Assets::AskFor(*standIn);
        return standIn;
    }
    // ContentHold follows `uses` to keep dependencies loaded. Shipped assets are never unloaded,
    // so they need no record.
    if (entry->isDelivered && user.isDelivered) user.uses.push_back(entry);
    if (!part.empty()) return FindPart(*entry, part);
    // Where an object or component is expected, a template stands for its root or the root's component.
    auto* const asTemplate = dynamic_cast<Template*>(entry->asset.Get());
    if (asTemplate != nullptr && !Type::Of<Template>().Is(wanted)) return &asTemplate->Root();
    return entry->asset.Get();
}

// Some classes make their parts when their fields are filled.
Asset* ContentLoad::FindPart(AssetEntry& entry, std::string_view name) {
    if (const Ref<Asset> part = entry.asset->FindPart(name)) return part.Get();
    if (entry.load == nullptr) return nullptr;
    std::vector<Piece>& waiting = entry.load->pieces;
    // Looks only at pieces that haven't started. If the asset is being filled right now, nothing
    // is found, which ends circular references instead of filling it twice.
    const auto own = std::find_if(waiting.begin() + static_cast<std::ptrdiff_t>(entry.load->next), waiting.end(),
                                  [&](const Piece& piece) { return piece.object == entry.asset.Get(); });
    if (own == waiting.end()) return nullptr;
    // The slot is emptied, not erased, so `next` and the other positions stay valid. Step skips it
    // later.
    const Piece piece = std::exchange(*own, {});
    entry.load->Fill(piece);
    return entry.asset->FindPart(name).Get();
}

// Pieces --------------------------------------------------------------------------------------------------------------

double ContentLoad::Progress() const {
    // Can fall, because filling a piece may queue more: 3 of 4 is 0.75, and if the fourth adds
    // four pieces, 4 of 8 is 0.5.
    return pieces.empty() ? 1 : static_cast<double>(next) / static_cast<double>(pieces.size());
}

bool ContentLoad::Step() {
    if (next < pieces.size()) {
        // A copy, since Fill can append to `pieces` and move its elements. `next` advances first,
        // so a nested FindPart doesn't pick this piece again.
        const Piece piece = pieces[next++];
        if (piece.object != nullptr) Fill(piece);
        return true;
    }
    if (started.empty() && awaited.empty()) return false;
    Complete();
    return true;
}

void ContentLoad::Fill(const Piece& piece) {
    ContentReader reader(*this, *piece.keys, *piece.stored);
    try {
        // Without `placed`, the keys are the object's own fields. Otherwise each key is a path
        // that FillInside resolves.
        if (piece.placed == nullptr) return ReadFields(*piece.object, *piece.stored, reader);
        for (const auto& [path, value] : *piece.stored) FillInside(piece, path, value, reader);
    } catch (...) {
        // An exception ends only this piece; the load goes on with the next.
        reader.ReportException();
    }
}

void ContentLoad::Complete() {
    // The list is emptied before the loop, so a nested call of Complete doesn't go through it
    // again. A load that has completed in the meantime has cleared `load` and is skipped.
    for (const AssetEntry* entry : std::exchange(awaited, {})) {
        if (entry->load != nullptr) entry->load->Finish();
    }
    const std::vector<AssetEntry*> loaded = std::exchange(started, {});
    // Cleared for all assets before the first is announced, so a listener that requests any of
    // them finds it finished and doesn't wait for this load.
    for (AssetEntry* entry : loaded) entry->load = nullptr;
    // Announce in reverse order, so that dependencies come first.
    for (size_t i = loaded.size(); i-- > 0;) Assets::Announce(*loaded[i]);
}

}  // namespace Engine

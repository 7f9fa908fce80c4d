/*
 * Gives tests a temporary content folder with a DataManager and one item database, plus helpers to
 * write further assets, fill objects from JSON and make items by name. The constructor points the
 * asset system at the folder, and assets are then loaded from there on request. Types have to be
 * registered first, because each file names its own.
 */
#pragma once

#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "items/records/ItemDatabase.h"
#include "items/stacks/Item.h"
#include "items/Types.h"

namespace Tolvar::SDK {

/// Provides a small item database as the only content. Use it together with a TestCore.
class TestItems {
public:
    TestItems() {
        RegisterItemTypes();
        Assets::SetFolders(folder.path);
        Write("DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["items"]})");
        // Tests rely on these numbers, so a change here reaches far. The coin has id 0, which
        // makes zero a real id and not a sign for "none".
        Write("items.json", R"({
            "type": "Tolvar.SDK.ItemDatabase",
            "records": {
                "money/": {
                    "settings": {"category": "money", "isCurrency": true},
                    "coin": {"id": 0, "weight": "Weightless"},
                    "gem": {"id": 1, "price": 100, "weight": "Weightless"},
                    "candy": {"id": 2, "weight": "Weightless"}
                },
                "experience": {"id": 3, "weight": "Weightless"},
                "goods/": {
                    "settings": {"category": "goods"},
                    "wood": {"id": 5, "price": 250, "level": 3, "time": 60, "experience": 2},
                    "axe": {"id": 6, "weight": "SingleSlot", "tags": ["tool", "rare"]},
                    "plan": {"id": 7, "weight": "Unstorable", "tags": ["tool"]},
                    "bread": {"id": 8, "tags": ["food"], "price": 20, "experience": 4},
                    "cake": {"id": 10, "tags": ["food", "sweet", "epic"], "price": 50, "descriptions": {"info": {"tag": "yum_{1}"}}}
                }
            },
            "tags": ["food", "sweet", "tool", "common", "rare", "epic"],
            "rarityTags": ["common", "rare", "epic"],
            "basicCurrency": "#coin", "bankCurrency": "#gem", "secondaryCurrency": "#candy", "exp": "#experience"
        })");
    }

    void Write(const std::string& file, const std::string& text) const {
        // The name may contain folders, which are made first.
        Files::MakeFolder(std::filesystem::path(folder / file).parent_path());
        Files::Write(folder / file, text);
    }

    /// Writes the data asset `name` and lists it in the DataManager.
    void AddDatabase(const std::string& name, const std::string& text) const {
        // The file must exist before Fill runs, since Fill loads each listed asset by its name.
        Write(name + ".json", text);
        std::string listed;
        // Setting the field replaces the whole list, so the assets already listed are written out
        // again. With "items" present and the name "usages", the result is ["items", "usages"].
        // Names are not escaped and must not contain quotes.
        for (const Ref<Asset>& asset : DataManager::Instance()->AllAssets()) listed += '"' + asset->AssetId() + "\", ";
        Fill(*DataManager::Instance(), R"({"allAssets": [)" + listed + '"' + name + "\"]}");
    }

    /// Sets the fields of `object` from JSON, as loading a content file would.
    static void Fill(Tracked& object, const std::string& fields) {
        // Resolves each reference in the JSON by asking the asset system for it.
        struct Names final : FieldContext {
            Object* Find(std::string_view reference, const Type&) override {
                return Assets::Get<Asset>(reference).Get();
            }
        } context;
        // The text must be a JSON object, because the map is dereferenced unchecked. The parsed
        // value is a temporary that lives until ReadFields has returned.
        ReadFields(object, *Json::Read(fields).Map(), context);
    }

    static const Ref<ItemData>& Record(std::string_view name) {
        // Goes from the name to the id and from there to the shared reference. The name must exist
        // in the database.
        return Item::Get(ItemDatabase::Instance()->Get(name)->ID());
    }
    static Shared<Item> Some(std::string_view name, double count) { return MakeShared<Item>(Record(name), count); }

    // Although declared last, the folder is ready when the constructor's body runs, as members are
    // initialised before it.
    TemporaryFolder folder;
};

/// Formats items as "wood x5, bread x1".
inline std::string Names(const ItemList& items) {
    std::string names;
    for (const Shared<Item>& item : items) names += (names.empty() ? "" : ", ") + item->ToString();
    return names;
}

}  // namespace Tolvar::SDK

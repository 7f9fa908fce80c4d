/*
 * Describes entity records to the serialiser and completes them once the database is filled.
 * ByShortNameKind reads and writes the lists of component data and settings as maps keyed by short
 * name. OnFilled then calls Complete on each record, which derives the behaviour, the data list
 * and the level from the values read and the category settings. GetBehaviour and GetByBehaviour
 * depend on that step, because the prototype is null before it.
 */
#include "entities/base/EntityData.h"

#include <algorithm>

#include "engine/assets/Template.h"
#include "engine/drawing/Sprite.h"
#include "engine/types/Copier.h"
#include "engine/types/Fields.h"
#include "entities/base/EntityBase.h"
#include "entities/components/ComponentsManager.h"

namespace Tolvar::SDK {

namespace {

/// Returns the element of exactly this class, or null.
template<class List>
auto FindExactly(const List& list, const Type& type) {
    // Compares the addresses of the Type objects, so an element of a derived class doesn't match.
    // Elements must not be null, as they are dereferenced.
    const auto found = std::ranges::find(list, &type, [](const auto& item) { return &Type::Of(*item); });
    return found != list.end() ? found->Get() : nullptr;
}

/// Serialises a list with at most one element per kind of component. Reading merges into the existing elements.
template<class List, const Type& (ComponentController::*ItemType)() const>
class ByShortNameKind final : public FieldKind {
public:
    void Read(void* field, const Value& value, FieldContext& context) const override {
        if (value.Map() == nullptr) return context.Expect("kinds of components by their short names, in braces");
        for (const auto& [name, stored] : *value.Map()) {
            const FieldContext::Step step(context, name);
            const ComponentController* kind = ComponentsManager::Find(name);
            if (kind == nullptr) {
                context.Expect("the short name of a kind of component");
            } else if (stored.Map() == nullptr) {
                context.Expect("fields in braces");
            } else {
                // An element that is already in the list is passed on as it is, which makes
                // reading a merge. Otherwise a new one joins the list first.
                ReadFields(*FindOrAdd(ListIn(field), (kind->*ItemType)()), *stored.Map(), context);
            }
        }
    }
    Value Write(const void* field, FieldContext& context) const override {
        const auto stored = MakeShared<ValueMap>();
        // Goes through the registered kinds rather than the list, because the short name comes
        // from the controller. An element whose class matches no registered kind is left out.
        for (const Shared<ComponentController>& kind : ComponentsManager::GetComponents()) {
            const auto* item = FindExactly(*static_cast<const List*>(field), (*kind.*ItemType)());
            if (item != nullptr) stored->Set(kind->NameShort(), WriteFields(*item, context));
        }
        return stored;
    }
    void Copy(void* to, const void* from, Copier& copier) const override {
        ListIn(to).clear();
        for (const auto& item : *static_cast<const List*>(from)) Add(ListIn(to), copier.Copy(item.Get()));
    }

private:
    using Item = std::remove_reference_t<decltype(*std::declval<typename List::value_type>())>;

    static List& ListIn(void* field) { return *static_cast<List*>(field); }
    // The cast is unchecked, so the item must be of the list's element class: here a copy of an
    // element or an instance of the type that ItemType returned.
    static Item* Add(List& list, const Shared<Counted>& item) {
        return list.emplace_back(static_cast<Item*>(item.Get())).Get();
    }
    static Item* FindOrAdd(List& list, const Type& type) {
        Item* const found = FindExactly(list, type);
        return found != nullptr ? found : Add(list, type.MakeCounted());
    }
};

}  // namespace

}  // namespace Tolvar::SDK

// A template of Engine can't be specialised inside Tolvar::SDK, so that namespace is closed here.
// Both specialisations must come before the Describe methods below, which use the list types as
// fields.
template<>
struct Engine::FieldTraits<Tolvar::SDK::ComponentDataList> {
    static constexpr Tolvar::SDK::ByShortNameKind<Tolvar::SDK::ComponentDataList,
                                                  &Tolvar::SDK::ComponentController::GetDataType>
        Kind{};
};
template<>
struct Engine::FieldTraits<Tolvar::SDK::ComponentSettingsList> {
    static constexpr Tolvar::SDK::ByShortNameKind<Tolvar::SDK::ComponentSettingsList,
                                                  &Tolvar::SDK::ComponentController::GetSettingsType>
        Kind{};
};

namespace Tolvar::SDK {

void EntityCategorySettings::Describe(TypeBuilder<EntityCategorySettings>& type) {
    type.Base<DatabaseSettings>()
        .Field("componentSettings", &EntityCategorySettings::ComponentSettings)
        .Field("behaviour", &EntityCategorySettings::CustomBehaviour)
        .Field("notification", &EntityCategorySettings::Notification)
        .Field("paymentTag", &EntityCategorySettings::PaymentTag);
}

// The keys "behaviour" and "components" are bound to the values as read, not to the completed
// ones, so defaults added by Complete don't become part of the described fields.
void EntityData::Describe(TypeBuilder<EntityData>& type) {
    type.Name("Tolvar.SDK.EntityData")
        .Base<DatabaseEntry>()
        .Field("iconGUI", &EntityData::iconGUI)
        .Field("title", &EntityData::title)
        .Field("view", &EntityData::viewTemplate)
        .Field("behaviour", &EntityData::ownBehaviour)
        .Field("components", &EntityData::ownData);
}

EntityData::EntityData() = default;
EntityData::~EntityData() = default;

const Type& EntityData::GetBehaviour() const { return Type::Of(*behaviour); }

// Fills in the defaults, links each kind of component data to its settings and computes the unlock level.
void EntityData::Complete() {
    const Type* const usual = Settings().CustomBehaviour;
    behaviour = ownBehaviour;
    // A custom class that isn't an EntityBase makes the cast null, and the next line then falls
    // back to a plain EntityBase.
    if (!behaviour && usual != nullptr) behaviour = Shared(dynamic_cast<EntityBase*>(usual->MakeCounted().Get()));
    if (!behaviour) behaviour = MakeShared<EntityBase>();

    dataList.clear();
    for (const Shared<ComponentController>& kind : ComponentsManager::GetComponents()) {
        // An item from the record's own data is shared, not copied, so the links set below also
        // land on the object in ownData.
        Shared<ComponentData> item(FindExactly(ownData, kind->GetDataType()));
        if (!item) item = Shared(static_cast<ComponentData*>(kind->GetDataType().MakeCounted().Get()));
        item->owner = kind;
        item->data = this;
        item->settings = FindExactly(Settings().ComponentSettings, kind->GetSettingsType());
        if (!item->settings) item->settings = &kind->DefaultSettings();
        dataList.push_back(std::move(item));
    }

    std::vector<int> levels;
    const auto note = [&](const Counted& part) {
        if (const auto* leveled = dynamic_cast<const ILeveled*>(&part)) levels.push_back(leveled->Level());
    };
    note(*behaviour);
    for (const Shared<ComponentData>& item : dataList) note(*item);
    // The last level is only a starting value. The loop replaces it with the lowest level that
    // isn't negative, so a negative one survives only if all are negative. For 5 and -1 it starts
    // at -1, takes 5, then skips -1 and ends with 5.
    level = levels.empty() ? Unleveled : levels.back();
    for (const int each : levels) {
        if (each >= 0 && (level < 0 || each < level)) level = each;
    }
}

void EntityDatabase::Describe(TypeBuilder<EntityDatabase>& type) {
    type.Name("Tolvar.SDK.EntityDatabase").Base<Database>();
}

void EntityDatabase::OnFilled() {
    for (const Ref<EntityData>& record : Entries()) record->Complete();
}

std::vector<Ref<EntityData>> EntityDatabase::GetByBehaviour(const Type& type) const {
    std::vector<Ref<EntityData>> found;
    std::ranges::copy_if(Entries(), std::back_inserter(found),
                         [&](const Ref<EntityData>& record) { return record->GetBehaviour().Is(type); });
    return found;
}

}  // namespace Tolvar::SDK

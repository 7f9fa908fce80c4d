/*
 * Loads quest records and turns a short list of objectives into a full scene template of acts.
 * Reading the "objectives" field goes through ShortFormKind, which builds the object tree; Holder
 * falls back on that tree when the record names no template, and Order looks up the component in
 * it and keeps it. Stages and GetStage go through Order, so calling them also makes this quest the
 * template's owner. Once the database has loaded, its entries are checked for cycles in their
 * required quests.
 */
#include "progression/quests/QuestData.h"

#include <unordered_set>

#include "engine/assets/AssetNames.h"
#include "engine/log/Log.h"
#include "engine/types/Fields.h"
#include "engine/values/ValueList.h"
#include "entities/base/EntityData.h"
#include "items/experience/PlayerExperience.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestActionPutReward.h"
#include "progression/quests/QuestActionsOrder.h"
#include "progression/quests/QuestLogic.h"
#include "progression/stages/TutorialParallel.h"

namespace Tolvar::SDK {

namespace {

/// Reads a list of quest logics and builds the act template around them.
class ShortFormKind final : public FieldKind {
public:
    void Read(void* field, const Value& stored, FieldContext& context) const override {
        const ValueList* const list = stored.List();
        if (list == nullptr) return context.Expect("a list of objectives");
        Owned<SceneObject>& root = static_cast<QuestData::ShortForm*>(field)->root;
        // Dropped after the type check, so a value that isn't a list leaves the former template in
        // place, while an empty list leaves none.
        root = {};
        if (list->empty()) return;

        root = SceneObject::CreateTemplate("quest");
        auto& order = root->Add<QuestActionsOrder>();
        auto& act = SceneObject::Create("act", root.Get()).Add<QuestActions>();
        auto& parallel = SceneObject::Create("objectives", &act.GetObject()).Add<TutorialParallel>();
        SceneObject::Create("reward", &act.GetObject()).Add<QuestActionPutReward>();
        for (size_t i = 0; i < list->size(); ++i) {
            const FieldContext::Step step(context, i);
            // A parallel doesn't end a stage that has completed, so each objective gets a linear branch that does.
            auto& branch = SceneObject::Create("branch", &parallel.GetObject()).Add<TutorialPrefab>();
            ReadLogic((*list)[i].Map(), branch.GetObject(), context);
            branch.OnFilled();
        }
        // Goes from the inside out: the branches were filled in the loop, so each of these three
        // is told once the objects below it are in place.
        parallel.OnFilled();
        act.OnFilled();
        order.OnFilled();
    }
    Value Write(const void* field, FieldContext& context) const override {
        auto list = MakeShared<ValueList>();
        const Owned<SceneObject>& root = static_cast<const QuestData::ShortForm*>(field)->root;
        if (!root) return list;
        // The objectives alone are written. The branches, the act and the reward are the same for
        // each short form, and Read builds them again.
        for (const Ref<QuestLogic>& logic : root->FindAllBelow<QuestLogic>(Search::All)) {
            const Shared<ValueMap> fields = WriteFields(*logic, context, Defaults::Omitted);
            // ReadLogic needs this name to pick the class to create.
            fields->Set("type", logic->GetType().Name());
            list->push_back(fields);
        }
        return list;
    }
    // Writes the objectives out and reads them back, so the copy builds a tree of its own instead
    // of sharing objects with the source.
    void Copy(void* to, const void* from, Copier&) const override {
        AssetNames context;
        Read(to, Write(from, context), context);
    }

private:
    static void ReadLogic(const ValueMap* fields, SceneObject& parent, FieldContext& context) {
        const Type* const type = fields != nullptr ? Type::Find(fields->Get("type").Text()) : nullptr;
        if (type == nullptr || type->IsAbstract() || !type->Is(Type::Of<QuestLogic>())) {
            return context.Expect("a kind of QuestLogic");
        }
        ReadFields(SceneObject::Create("objective", &parent).Add(*type), *fields, context);
    }
};

// Walks the required quests depth-first, starting from the direct ones. The quest itself isn't put
// into `seen` at the start, so finding it there afterwards means that a chain leads back to it. If
// A requires B and B requires A, the walk from A sees B, then A, and returns true. A quest that
// requires a member of a cycle without being part of it gets false.
bool RequiresItself(const QuestData& quest) {
    std::vector<Ref<QuestData>> open = quest.RequiredQuests;
    std::unordered_set<const QuestData*> seen;
    while (!open.empty()) {
        const QuestData* const next = open.back().Get();
        open.pop_back();
        // Passing over quests already seen is what ends the walk on a cycle.
        if (next == nullptr || !seen.insert(next).second) continue;
        open.insert(open.end(), next->RequiredQuests.begin(), next->RequiredQuests.end());
    }
    return seen.contains(&quest);
}

}  // namespace

}  // namespace Tolvar::SDK

// Must stand before Describe, because a specialization has to be declared before the first use
// that would instantiate it.
template<>
struct Engine::FieldTraits<Tolvar::SDK::QuestData::ShortForm> {
    static constexpr Tolvar::SDK::ShortFormKind Kind{};
};

namespace Tolvar::SDK {

void QuestData::Describe(TypeBuilder<QuestData>& type) {
    type.Base<DatabaseEntry>()
        .Field("Title", &QuestData::Title)
        .Field("Description", &QuestData::Description)
        .Field("GiverPrefab", &QuestData::GiverPrefab)
        .Field("RequiredQuests", &QuestData::RequiredQuests)
        .Field("Reward", &QuestData::Reward)
        .Field("Level", &QuestData::Level)
        .Field("UsePending", &QuestData::UsePending)
        .Field("LevelBinding", &QuestData::LevelBinding)
        .Field("holder", &QuestData::holder)
        .Field("objectives", &QuestData::objectives);
}

void QuestData::Init() {
    if (!Title.IsAssigned()) Title = "quest_" + Name();
    if (!Description.IsAssigned()) Description = "quest_" + Name() + "_text";
}

ItemList QuestData::RewardItems() const {
    ItemList items;
    AddItemsToListWithoutDuplicates(ItemLight::AsItems(Reward), items);
    // Looks at the merged list, not at the single entries of Reward. The missing experience is
    // worked out for the current player at the moment of the call, so two calls may give different
    // amounts.
    for (const Shared<Item>& item : items) {
        if (item->ID() == Item::ExperienceID() && item->Count() <= 0) {
            item->SetCount(PlayerExperienceHelper::ExpNeedToLevel(*Player::Current()));
        }
    }
    return items;
}

// The search is repeated until it finds a component, which is then kept. The owner is set anew on
// each call and the last quest to ask wins, so a caller that instantiates a shared template has to
// do it straight after this call.
Ref<QuestActionsOrder> QuestData::Order() {
    if (!order && Holder()) order = Holder()->Find<QuestActionsOrder>();
    if (order) {
        order->SetOwnerQuest(this);  // Several quests may share one template.
    } else {
        Log::Error("Quest {} (act{}) lost it's action order! Prefab is {}", Name(), ID(),
                   Holder() ? "present." : "missing!");
    }
    return order;
}

// Calling Order() fills the member `order`, which is read next. A missing template has been logged
// by then and gives an empty list.
std::vector<Ref<QuestActions>> QuestData::Stages() { return Order() ? order->Acts : std::vector<Ref<QuestActions>>(); }

Ref<QuestActions> QuestData::GetStage(int position) { return Order() ? order->GetAct(position) : nullptr; }

Ref<QuestData> QuestDatabase::GetQuest(int64_t id) {
    // Ids beyond the range of int are refused rather than narrowed: 4294967297 would otherwise
    // turn into 1 and find the wrong quest.
    return Instance() && std::in_range<int>(id) ? Instance()->Get(static_cast<int>(id)) : nullptr;
}

void QuestDatabase::OnLoaded() {
    DatabaseOf::OnLoaded();
    for (const Ref<QuestData>& quest : Entries()) {
        // Each member of a cycle is reported by itself, so two quests that require each other give
        // two reports.
        if (RequiresItself(*quest)) Assets::Report(fmt::format("{}: the quest requires itself", quest->AssetId()));
    }
}

}  // namespace Tolvar::SDK

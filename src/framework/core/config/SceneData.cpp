/*
 * Keeps a list of the enabled SceneData components, at most one per scene, and serves their values
 * by key. OnEnable appends and OnDisable erases, so the front of the list is the main instance
 * until it is disabled and the next oldest takes over. Listeners hear of a new main instance
 * before they hear that an instance was enabled or disabled.
 */
#include "core/config/SceneData.h"

#include <algorithm>
#include <stdexcept>

#include "engine/types/Copier.h"
#include "engine/values/ValueMap.h"

namespace Tolvar::SDK {

namespace {

// The first one is the main one.
std::vector<Ref<SceneData>>& Instances() {
    // Never deleted, so that no destructor removes the list at exit while other code may still use
    // it.
    static auto* instances = new std::vector<Ref<SceneData>>;
    return *instances;
}

/// Any value; a map with a "type" becomes an object of that class.
class EntryKind final : public FieldKind {
public:
    void Read(void* field, const Value& stored, FieldContext& context) const override {
        Value& value = ValueIn(field);
        if (stored.Map() == nullptr || stored.Map()->Find("type") == nullptr) {
            return FieldTraits<Value>::Kind.Read(&value, stored, context);
        }
        Shared<Counted> object;
        FieldTraits<Shared<Counted>>::Kind.Read(&object, stored, context);
        value = object;
    }
    Value Write(const void* field, FieldContext& context) const override {
        const Value& value = ValueIn(const_cast<void*>(field));
        // The counterpart of Read: a held object is written by the object kind, which Read also
        // uses for maps with a "type". Other values are written as they are.
        if (value.GetKind() != Value::Kind::Shared) return FieldTraits<Value>::Kind.Write(&value, context);
        const auto object = value.To<Shared<Counted>>();
        return FieldTraits<Shared<Counted>>::Kind.Write(&object, context);
    }
    void Copy(void* to, const void* from, Copier& copier) const override {
        ValueIn(to) = copier.Copy(ValueIn(const_cast<void*>(from)));
    }

private:
    static Value& ValueIn(void* field) { return static_cast<SceneData::Entry*>(field)->value; }
};

}  // namespace

}  // namespace Tolvar::SDK

// Must come before Describe registers the map of entries, because a template can't be specialized
// after its first implicit use.
template<>
struct Engine::FieldTraits<Tolvar::SDK::SceneData::Entry> {
    static constexpr Tolvar::SDK::EntryKind Kind{};
};

namespace Tolvar::SDK {

constinit StaticEvent<Ref<SceneData>> SceneData::OnInstanceMainChanged;
constinit StaticEvent<Ref<SceneData>> SceneData::OnInstanceEnabled;
constinit StaticEvent<Ref<SceneData>> SceneData::OnInstanceDisabled;

void SceneData::Describe(TypeBuilder<SceneData>& type) {
    type.Name("Tolvar.SDK.SceneData")
        .Base<Component>()
        .Order(-1000)
        .Field("key", &SceneData::key)
        .Field("data", &SceneData::data);
}

Ref<SceneData> SceneData::InstanceMain() { return Instances().empty() ? nullptr : Instances().front(); }

Ref<SceneData> SceneData::InstanceGet(const Ref<Scene>& scene) {
    for (const Ref<SceneData>& instance : Instances()) {
        if (instance->GetObject().GetScene() == scene) return instance;
    }
    return nullptr;
}

// Returned by value, so a caller can loop over the result while instances are enabled or disabled.
std::vector<Ref<SceneData>> SceneData::InstanceGetAll() { return Instances(); }

Ref<Scene> SceneData::GetMainScene() {
    const Ref<SceneData> main = InstanceMain();
    return main ? main->GetObject().GetScene() : nullptr;
}

// The pointer stays valid as long as the entry exists, since map nodes don't move. Set overwrites
// the value behind it.
const Value* SceneData::Find(std::string_view name) const {
    const auto found = data.find(name);
    return found != data.end() ? &found->second.value : nullptr;
}

bool SceneData::Set(const Ref<SceneData>& data, std::string_view name, Value value) {
    if (!data) return false;
    data->data.insert_or_assign(std::string(name), Entry{std::move(value)});
    return true;
}

void SceneData::OnEnable() {
    // Checked before the list is touched, so a rejected instance is never registered and its
    // OnDisable returns without raising events.
    if (InstanceGet(GetObject().GetScene())) throw std::logic_error("the scene has other scene data already");
    Instances().emplace_back(this);
    // This holds only if the list was empty before, as new instances go to the back.
    if (InstanceMain() == this) OnInstanceMainChanged.Raise(this);
    OnInstanceEnabled.Raise(this);
}

void SceneData::OnDisable() {
    // Must be read before the erasure, which can change the front. With A and B enabled in that
    // order, disabling A announces B as main, and disabling B after that announces none.
    const bool wasMain = InstanceMain() == this;
    if (std::erase(Instances(), Ref(this)) == 0) return;
    if (wasMain) OnInstanceMainChanged.Raise(InstanceMain());
    OnInstanceDisabled.Raise(this);
}

}  // namespace Tolvar::SDK

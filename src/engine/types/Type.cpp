#include "engine/types/Type.h"

#include <algorithm>
#include <stdexcept>
#include <typeindex>
#include <unordered_map>

#include "engine/objects/TypeName.h"

namespace Engine {

namespace {

struct Registry {
    std::vector<const Type*> registered, withComponents;
    std::unordered_map<std::string_view, const Type*> byName;
    std::unordered_map<std::type_index, const Type*> byClass;
};

// Never destroyed: types are asked for until the last object is gone.
Registry& TheRegistry() {
    static auto* registry = new Registry;
    return *registry;
}

std::string DefaultName(const std::type_info& info) {
    std::string name = ReadableName(info.name());
    if (name.starts_with("Engine::")) name.erase(0, 8);
    for (size_t at = name.find("::"); at != std::string::npos; at = name.find("::")) name.replace(at, 2, ".");
    return name;
}

}  // namespace

Type::Type(const std::type_info& typeInfo) : name(DefaultName(typeInfo)), info(&typeInfo) {
    TheRegistry().byClass.emplace(typeInfo, this);
}

const Type* Type::Find(std::string_view storedName) {
    const auto& byName = TheRegistry().byName;
    const auto found = byName.find(storedName);
    return found != byName.end() ? found->second : nullptr;
}

const std::vector<const Type*>& Type::All() { return TheRegistry().registered; }

void Type::Register(const Type& type) {
    Registry& registry = TheRegistry();
    const auto [entry, added] = registry.byName.emplace(type.Name(), &type);
    if (added) {
        registry.registered.push_back(&type);
    } else if (entry->second != &type) {
        throw std::logic_error("Two classes are stored as " + type.Name());
    }
}

// An object of a class that nobody described or asked for: it has a name and no more.
const Type& Type::OfUnknown(const Object& object) {
    auto& byClass = TheRegistry().byClass;
    const auto found = byClass.find(typeid(object));
    return found != byClass.end() ? *found->second : *new Type(typeid(object));
}

std::string_view Type::ShortName() const {
    const std::string_view whole = name;
    return whole.substr(whole.rfind('.') + 1);
}

const std::vector<const Type*>& Type::WithComponents() { return TheRegistry().withComponents; }

void Type::AddLiving(Component* component) const {
    if (!hadComponents) {
        hadComponents = true;
        TheRegistry().withComponents.push_back(this);
    }
    living.push_back(component);
}

bool Type::Is(const Type& other) const {
    for (const Type* type = this; type != nullptr; type = type->base) {
        if (type == &other) return true;
    }
    return false;
}

std::vector<const Type*> Type::ConcreteHeirs() const {
    std::vector<const Type*> heirs;
    std::ranges::copy_if(All(), std::back_inserter(heirs),
                         [this](const Type* type) { return !type->IsAbstract() && type->Is(*this); });
    return heirs;
}

Object* Type::Make() const {
    if (create == nullptr || asObject == nullptr) return nullptr;
    Object* object = asObject(create());
    object->type = this;
    return object;
}

}  // namespace Engine

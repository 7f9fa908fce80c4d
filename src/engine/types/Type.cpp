/*
 * Keeps the program-wide table of types and the parts of Type that don't depend on a template
 * argument. A type starts as an entry with only a default name, is filled through its TypeBuilder,
 * and can be found by name only once it is registered. Members are copied down from the base when
 * a class names it, while constants are looked up along the chain of bases on demand.
 */
#include "engine/types/Type.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "engine/objects/TypeName.h"

namespace Engine {

namespace {

// The names used as keys are views into the Type objects, so a type must keep its name once it is
// registered. Entries are never deleted, which keeps these views and pointers valid.
struct Registry {
    std::vector<const Type*> registered, withComponents;
    std::unordered_map<std::string_view, const Type*> byName;
    std::unordered_map<std::string_view, const Type*> byShortName;  // null if the name is ambiguous
    std::unordered_map<const std::type_info*, Type*> byClass;
};

// Never destroyed: types are asked for until the last object is gone.
Registry& TheRegistry() {
    static auto* registry = new Registry;
    return *registry;
}

// Turns Engine::World::Area into World.Area: the first 8 characters go, then each "::" becomes a
// dot.
std::string DefaultName(const std::type_info& info) {
    std::string name = ReadableName(info.name());
    if (name.starts_with("Engine::")) name.erase(0, 8);
    for (size_t at = name.find("::"); at != std::string::npos; at = name.find("::")) name.replace(at, 2, ".");
    return name;
}

// The result points into the vector, so it is valid only until a member is added.
template<class T>
const T* FindByName(const std::vector<T>& members, std::string_view name) {
    const auto found = std::ranges::find(members, name, &T::name);
    return found != members.end() ? &*found : nullptr;
}

// A subclass may have its own member under an inherited name.
template<class T>
void AddOrReplace(std::vector<T>& members, const T& member) {
    if (const T* old = FindByName(members, member.name)) {
        // Overwrites in place, so the subclass's member keeps the position of the inherited one.
        members[static_cast<size_t>(old - members.data())] = member;
    } else {
        members.push_back(member);
    }
}

}  // namespace

Type::Type(const std::type_info& info) : name(DefaultName(info)) {}

// Creates the entry on first request but doesn't describe it. A class reached only through its
// type_info has no fields or factory until Of has run for it.
Type& Type::Entry(const std::type_info& info) {
    Type*& type = TheRegistry().byClass[&info];
    if (type == nullptr) type = new Type(info);
    return *type;
}

const Type* Type::Find(std::string_view storedName) {
    const Registry& registry = TheRegistry();
    // Whole names go first, so a class stored as "Area" is found even if "World.Area" is
    // registered too. An ambiguous short name is present with a null, which is returned as
    // unknown.
    for (const auto* names : {&registry.byName, &registry.byShortName}) {
        if (const auto found = names->find(storedName); found != names->end()) return found->second;
    }
    return nullptr;
}

const std::vector<const Type*>& Type::All() { return TheRegistry().registered; }

// Registering the same type again changes nothing; a different type under a taken name throws.
void Type::Register(const Type& type) {
    Registry& registry = TheRegistry();
    const auto [entry, added] = registry.byName.emplace(type.Name(), &type);
    if (added) {
        registry.registered.push_back(&type);
        const auto [same, isFirst] = registry.byShortName.emplace(type.ShortName(), &type);
        // The entry stays as a null instead of being erased, so a third class with this short name
        // can't claim it.
        if (!isFirst) same->second = nullptr;
    } else if (entry->second != &type) {
        throw std::logic_error("Two classes are stored as " + type.Name());
    }
}

std::string_view Type::ShortName() const {
    const std::string_view whole = name;
    // Without a dot, rfind gives npos, and adding 1 wraps to 0, which yields the whole name. In
    // "World.Area" the dot is at 5, so the result starts at 6.
    return whole.substr(whole.rfind('.') + 1);
}

const std::vector<const Type*>& Type::WithComponents() { return TheRegistry().withComponents; }

void Type::AddLiving(Component* component) const {
    // The flag outlasts the components, so a class is listed once even if its living ones come and
    // go.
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
    if (make == nullptr || !isObject) return nullptr;
    auto* object = static_cast<Object*>(make());
    // Set after the constructor has run, so a constructor can't rely on this assignment.
    object->type = this;
    return object;
}

Shared<Counted> Type::MakeCounted() const {
    return Shared<Counted>(make == nullptr || isObject ? nullptr : static_cast<Counted*>(make()));
}

// Members -------------------------------------------------------------------------------------------------------------

void Type::Inherit(const Type& newBase, std::ptrdiff_t offset) {
    // The lists below are assigned whole, which would discard members declared earlier, and
    // inherited fields have to come first.
    if (!fields.empty() || !operations.empty()) throw std::logic_error(name + " names its base after its own members");
    base = &newBase;
    // 0 counts as not set: an Order(0) given before Base is replaced by the base's order, one
    // given after it stays.
    if (order == 0) order = base->order;
    // Base offsets count from the start of the base. If that lies 16 bytes into this struct, a
    // field at 4 ends up at 20.
    for (const Field& field : base->fields) fields.emplace_back(field.Name(), field.Kind(), field.Offset() + offset);
    operations = base->operations;
    properties = base->properties;
    companions = base->companions;
}

void Type::AddField(const char* fieldName, const FieldKind& kind, std::ptrdiff_t offset) {
    const bool isTaken = std::ranges::find(fields, fieldName, &Field::Name) != fields.end();
    // Unlike operations and properties, a field can't replace an inherited one of the same name.
    if (isTaken) throw std::logic_error(name + " has two fields called " + fieldName);
    fields.emplace_back(fieldName, kind, offset);
}

void Type::Add(const Operation& operation) { AddOrReplace(operations, operation); }

void Type::Add(const Property& property) { AddOrReplace(properties, property); }

std::optional<Field> Type::FindField(std::string_view path) const { return Field::Find(fields, path); }

const Operation* Type::FindOperation(std::string_view operationName) const {
    return FindByName(operations, operationName);
}

const Property* Type::FindProperty(std::string_view propertyName) const { return FindByName(properties, propertyName); }

const Value& Type::Constant(std::string_view constantName) const {
    const Value& own = OwnConstant(constantName);
    // A constant that holds a none value counts as undefined, so a subclass can't use one to hide
    // its base's constant.
    return own.IsNone() && base != nullptr ? base->Constant(constantName) : own;
}

const Value& Type::OwnConstant(std::string_view constantName) const {
    static const Value none;
    const auto found = std::ranges::find(constants, constantName, &std::pair<std::string_view, Value>::first);
    return found != constants.end() ? found->second : none;
}

}  // namespace Engine

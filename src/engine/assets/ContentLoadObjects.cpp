/*
 * Builds the tree of scene objects and components that a content file describes, and queues the
 * values that are filled in afterwards. MakeObject walks one map: it places a nested template
 * first, if there is one, then reads the object's own fields at once and creates components and
 * children, calling itself for children and templates. Component values and a template's overrides
 * go into pieces instead, because they may refer to objects that don't exist yet. FillInside
 * applies one such override to an inner object or component. Mistakes are reported through the
 * reader, and the rest is still built.
 */
#include <algorithm>

#include "engine/assets/ContentLoad.h"
#include "engine/assets/ContentReader.h"
#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Split.h"
#include "engine/values/ValueList.h"

namespace Engine {

namespace {

// Reads into a copy of the current value, so whatever the read leaves untouched stays as it was.
template<class T>
T ReadAs(const Value& value, T otherwise, FieldContext& context) {
    FieldTraits<T>::Kind.Read(&otherwise, value, context);
    return otherwise;
}

// Takes an index or a layer name. Anything that gives neither becomes -1, which fails the range
// check, so the mistake is reported and the old layer stays.
int ReadLayer(const Value& value, int otherwise, FieldContext& context) {
    const int64_t layer = value.IsNumber() ? value.Whole().value_or(-1) : Layers::Find(value.Text()).value_or(-1);
    if (layer >= 0 && layer < Layers::Most) return static_cast<int>(layer);
    context.Expect("a layer");
    return otherwise;
}

// Reads a field of the scene object itself. Returns false if there is no such field.
bool ReadOwnField(SceneObject& object, std::string_view name, const Value& value, FieldContext& context) {
    if (name == "name") {
        object.SetName(ReadAs(value, object.Name(), context));
    } else if (name == "active") {
        object.SetActive(ReadAs(value, object.IsActive(), context));
    } else if (name == "layer") {
        object.SetLayer(ReadLayer(value, object.Layer(), context));
    } else if (name == "tag") {
        object.SetTag(ReadAs(value, object.Tag(), context));
    } else if (name == "position") {
        object.SetLocalPosition(ReadAs(value, object.LocalPosition(), context));
    } else if (name == "rotation") {
        // The file holds Euler angles. The read starts from zeros and not from the present
        // rotation, so an angle that isn't read becomes 0.
        object.SetLocalRotation(Quaternion::Euler(ReadAs(value, Vec3(), context)));
    } else if (name == "scale") {
        object.SetLocalScale(ReadAs(value, object.LocalScale(), context));
    } else {
        return false;
    }
    return true;
}

}  // namespace

SceneObject& ContentLoad::MakeObject(const ValueMap& stored, SceneObject* parent, ContentKeys& keys) {
    ContentReader reader(*this, keys, stored);
    // If the template can't be placed, inner is null and a plain object is made from the remaining
    // fields.
    ContentKeys* const inner = stored.Find("template") != nullptr ? PlaceTemplate(stored, keys, reader) : nullptr;
    // Compares addresses: only the root map of the file gets the file's name, while inner objects
    // stay unnamed until a "name" field is read.
    const std::string name = &stored == keys.file.Object() ? keys.file.Name() : std::string();
    // With a template, the object is the root of the inner file, built with the inner keys. The
    // loop below then applies this map's fields on top of it, so they override the template's.
    SceneObject& object = inner != nullptr    ? MakeObject(*inner->file.Object(), parent, *inner)
                          : parent != nullptr ? SceneObject::Create(name, parent)
                                              : *SceneObject::CreateTemplate(name).Release();
    AddKey(stored, object, keys);
    for (const auto& [field, value] : stored) {
        const FieldContext::Step step(reader, field);
        if (field == "components") {
            MakeComponents(value, object, keys, reader);
        } else if (field == "children") {
            MakeChildren(value, object, keys, reader);
        } else if (field == "set" && inner != nullptr && value.Map() != nullptr) {
            // The call for the template has already queued its own pieces, so these overrides come
            // after them in the queue.
            pieces.push_back({value.Map(), &keys, &object, inner});
        } else if (field != "key" && field != "template" && !ReadOwnField(object, field, value, reader)) {
            reader.Expect("a known field");
        }
    }
    return object;
}

/// Returns the keys of a nested template, or null if it can't be instantiated.
ContentKeys* ContentLoad::PlaceTemplate(const ValueMap& stored, ContentKeys& keys, ContentReader& reader) {
    const std::string_view id = stored.Get("template").Text();
    const std::string path = PathOf(id, SourceFor(keys.asset));
    // Compares the path with every file that encloses this place. If A places B and B places A,
    // the chain at the second step is B, A, so A is found and the recursion ends there.
    for (const ContentKeys* outer = &keys; outer != nullptr; outer = outer->outer) {
        if (outer->file.path != path) continue;
        reader.Report("template", "one that doesn't contain this one");
        return nullptr;
    }
    const ContentFile* const file = path.empty() ? nullptr : Open(id, path);
    if (file == nullptr || file->Object() == nullptr) {
        reader.Report("template", "a template");
        return nullptr;
    }
    // A deque keeps its elements in place when it grows at the end, which matters because pieces,
    // placed and inner keys all point to these. The asset stays the one being loaded, not the
    // template.
    ContentKeys& inner = allKeys.emplace_back(*file, keys.asset, &keys);
    keys.placed.emplace_back(stored.Get("key").Text(), &inner);
    return &inner;
}

void ContentLoad::MakeChildren(const Value& list, SceneObject& object, ContentKeys& keys, ContentReader& reader) {
    if (list.List() == nullptr) return reader.Expect("a list");
    for (size_t i = 0; i < list.List()->size(); ++i) {
        const FieldContext::Step step(reader, i);
        if (const ValueMap* child = (*list.List())[i].Map()) {
            MakeObject(*child, &object, keys);
        } else {
            reader.Expect("fields in braces");
        }
    }
}

void ContentLoad::AddKey(const ValueMap& stored, Object& object, ContentKeys& keys) {
    const std::string_view key = stored.Get("key").Text();
    if (key.empty()) return;
    // The first object keeps a key that is used twice; the later one is created all the same but
    // can't be found by it.
    if (keys.Find(key) != nullptr) return ContentReader(*this, keys, stored).Report("key", "a key of its own");
    keys.objects.emplace_back(key, &object);
}

void ContentLoad::MakeComponents(const Value& list, SceneObject& object, ContentKeys& keys, ContentReader& reader) {
    if (list.List() == nullptr) return reader.Expect("a list");
    std::vector<Component*> companions;  // added automatically; the file may still list them
    for (size_t i = 0; i < list.List()->size(); ++i) {
        const FieldContext::Step step(reader, i);
        const ValueMap* const stored = (*list.List())[i].Map();
        const Type* const type = FindClass(stored, Type::Of<Component>(), nullptr, reader);
        // The code below dereferences stored, so it relies on getting no type for an entry that
        // isn't a map.
        if (type == nullptr) continue;
        // If adding B also brought in A, a later entry for A takes over that component. It is then
        // erased from the list, so a second entry for A adds another one.
        const auto companion = std::ranges::find(companions, type, [](const Component* c) { return &c->GetType(); });
        Component* component = nullptr;
        if (companion != companions.end()) {
            component = *companion;
            companions.erase(companion);
        } else {
            const size_t before = object.Components().size();
            component = &object.Add(*type);
            const auto added = object.Components().subspan(before);
            // The requested component counts as the last one added, and all those before it are
            // companions. If Add turns 2 components into 4, the third is a companion and the
            // fourth is the result.
            companions.insert(companions.end(), added.begin(), added.end() - 1);
        }
        AddKey(*stored, *component, keys);
        pieces.push_back({stored, &keys, component});
    }
}

// "#label.text" is a field of an inner object, "order" one of the template's own object.
void ContentLoad::FillInside(const Piece& piece, std::string_view path, const Value& value, ContentReader& reader) {
    const FieldContext::Step step(reader, path);
    Object* target = piece.object;
    if (path.starts_with('#')) {
        const auto [key, field] = SplitAt(path.substr(1), '.');
        // An unknown key gives null. Both casts below then give null too, the loop has nothing to
        // visit, and the mistake is reported at the end.
        target = piece.placed->Find(key);
        path = field;
    }
    auto* const object = dynamic_cast<SceneObject*>(target);
    // The object's own fields come first, so a component field called "name" or "scale" can only
    // be reached through the key of the component.
    if (object != nullptr && ReadOwnField(*object, path, value, reader)) return;
    // A field of an object is that of its first component that has one.
    Component* const single = dynamic_cast<Component*>(target);
    // A target that is itself a component becomes a span of one, and a null target a span of none,
    // so one loop serves every case.
    for (Component* component : object != nullptr ? object->Components() : std::span(&single, single != nullptr)) {
        const std::optional<Field> field = component->GetType().FindField(path);
        if (!field) continue;
        field->Kind().Read(field->In(static_cast<Tracked*>(component)), value, reader);
        return component->OnFilled();
    }
    reader.Expect("an inner key and a field that is there");
}

}  // namespace Engine

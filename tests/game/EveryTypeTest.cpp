#include <cmath>
#include <memory>
#include <set>

#include "engine/device/DeviceStandIn.h"
#include "engine/TestEngine.h"
#include "engine/types/Copier.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "engine/values/ValueList.h"
#include "samples/Types.h"

namespace Engine {
namespace {

/// Records the fields for which errors were reported.
class Reports final : public FieldContext {
public:
    void Report(const std::string& path, std::string_view) override {
        fields.insert(path.substr(0, path.find_first_of(".[")));
    }
    std::set<std::string, std::less<>> fields;
};

/// A default-constructed instance of any registered class.
class Sample {
public:
    explicit Sample(const Type& type) {
        if (type.Is(Type::Of<Component>())) {
            sample = &place->Add(type);
        } else if (Object* made = type.Make()) {
            object = Owned(made);
            sample = made;
        } else {
            counted = type.MakeCounted();
            sample = counted.Get();
        }
    }
    Tracked& operator*() const { return *sample; }

private:
    Owned<SceneObject> place = SceneObject::CreateTemplate("sample");
    Owned<Object> object;
    Shared<Counted> counted;
    Tracked* sample = nullptr;
};

// Returns different values of the same kinds, so that a field that reading fails to restore is detected.
Value Changed(const Value& value) {
    switch (value.GetKind()) {
        case Value::Kind::Bool:
            return !value.To<bool>();
        case Value::Kind::Integer:
            return value.To<int64_t>() == 1 ? 2 : 1;
        case Value::Kind::Float:
            return value.To<float>() + 1;
        case Value::Kind::Double:
            return std::floor(value.To<double>()) + 1;  // a whole number, which a float holds too
        case Value::Kind::Text:
            return std::string(value.Text()) + "x";
        case Value::Kind::List: {
            auto list = MakeShared<ValueList>();
            for (const Value& item : *value.List()) list->push_back(Changed(item));
            return list;
        }
        case Value::Kind::Map: {
            auto map = MakeShared<ValueMap>();
            for (const auto& [name, member] : *value.Map()) map->Set(name, Changed(member));
            return map;
        }
        default:
            return value;
    }
}

/// Checks every registered class of the engine, the framework, the features, the game and the samples.
class EveryType : public testing::Test {
protected:
    EveryType() { Samples::RegisterSampleTypes(); }

    static void ForEach(const std::function<void(const Type&)>& check) {
        ASSERT_FALSE(Type::All().empty());
        for (const Type* type : Type::All()) {
            SCOPED_TRACE(type->Name());
            if (!type->IsAbstract()) check(*type);
        }
    }

    DeviceStandIn device{{}};
    TestEngine engine;
};

TEST_F(EveryType, ComesBackFromItsTextAsItWas) {
    ForEach([](const Type& type) {
        Reports context, ignored;
        const Sample sample(type);
        const std::string text = Json::Write(WriteFields(*sample, context), JsonWriter::Layout::Readable);

        // Overwrite the fields with other values, then restore them. Some values are invalid, such as altered
        // enumerator names.
        const Value changed = Changed(WriteFields(*sample, context));
        ReadFields(*sample, *changed.Map(), ignored);
        const Shared<ValueMap> stored = WriteFields(*sample, context);
        for (const auto& [name, value] : *changed.Map()) {
            if (ignored.fields.contains(name.View())) continue;
            EXPECT_EQ(Json::Write(stored->Get(name)), Json::Write(value)) << name.View();
        }

        ReadFields(*sample, *Json::Read(text).Map(), context);
        EXPECT_EQ(Json::Write(WriteFields(*sample, context), JsonWriter::Layout::Readable), text);
        EXPECT_THAT(context.fields, testing::IsEmpty());
    });
}

TEST_F(EveryType, IsCopiedWithAllItsFields) {
    ForEach([](const Type& type) {
        Reports context, ignored;
        const Sample original(type), copy(type);
        ReadFields(*original, *Changed(WriteFields(*original, context)).Map(), ignored);
        Copier copier;
        copier.CopyFields(*original, *copy);
        copier.Finish();
        EXPECT_EQ(Json::Write(WriteFields(*copy, context)), Json::Write(WriteFields(*original, context)));
    });
}

TEST_F(EveryType, TakesCallsOfItsOperations) {
    // A component with default fields may log that something is missing; it must not crash or leak.
    engine.AllowErrors("");
    Scenes::Create("scene");
    ForEach([](const Type& type) {
        if (!type.Is(Type::Of<Component>())) return;
        for (const Operation& operation : type.Operations()) {
            SCOPED_TRACE(operation.name);
            SceneObject& object = SceneObject::Create("object");
            Component& component = object.Add(type);
            try {
                operation.Call(component);
            } catch (const NoneError&) {  // a null object was accessed
            }
            object.DestroyNow();
        }
    });
}

TEST_F(EveryType, HasNoNameTwice) {
    for (const Type* type : Type::All()) {
        SCOPED_TRACE(type->Name());
        std::set<std::string_view> names{"type"};  // reserved for the class name in data files
        for (const Field& field : type->Fields()) EXPECT_TRUE(names.insert(field.Name()).second) << field.Name();
    }
}

}  // namespace
}  // namespace Engine

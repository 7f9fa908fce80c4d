/*
 * Tests what is known of classes and enumerations at run time: members of an enumeration, types by
 * name, and the operations, properties and constants of a class. Stall describes such members and
 * logs its calls, Bakery replaces some of them and Kiosk describes nothing, which shows what heirs
 * take over. Arguments come as a Value and are converted to the type of the parameter. Designer
 * events use the same operations, found by name on an object or a component.
 */
#include "engine/types/Type.h"

#include "engine/TestEngine.h"
#include "engine/types/DesignerEvent.h"
#include "engine/values/ValueList.h"

namespace Engine {
namespace {

// The values lie far apart and partly below zero, so they can't serve as places in a list.
enum class Mood { Good, Bad = 100, Awful = -3, Flag = 1 << 20 };

TEST(Enumeration, KnowsItsMembers) {
    const Enumeration& moods = Enumeration::Of<Mood>();
    EXPECT_EQ(moods.Name(), "Mood");
    // Sorted by value and not as declared: Awful (-3) comes before Good (0).
    EXPECT_THAT(moods.Members(),
                testing::ElementsAre(testing::FieldsAre("Awful", -3), testing::FieldsAre("Good", 0),
                                     testing::FieldsAre("Bad", 100), testing::FieldsAre("Flag", 1 << 20)));
    // A number without a member has an empty name, and a name in the wrong case finds nothing.
    EXPECT_EQ(moods.NameOf(5), "");
    EXPECT_EQ(moods.Find("Bad"), 100);
    EXPECT_EQ(moods.Find("bad"), std::nullopt);
}

/// An observable, as bindings look for them.
class Price final : public Counted {
public:
    double value = 5;
};

class Stall : public Component {
public:
    static void Describe(TypeBuilder<Stall>& type) {
        type.Base<Component>()
            .Operation("Open", &Stall::Open)
            .Operation("SetPrice", &Stall::SetPrice)
            .Operation("Rename", &Stall::Rename)
            .Operation("SetMood", &Stall::SetMood)
            .Operation("Follow", &Stall::Follow)
            .Operation("MoveTo", &Stall::MoveTo)
            .Property("Price", &Stall::price)
            .Property("Label", &Stall::Label)
            .Property("Next", &Stall::next)
            .Constant("NameShort", "st")
            .Constant("NameFull", "Stall");
    }
    void Open() { log += "open "; }
    void SetPrice(int value) { log += fmt::format("{} ", value); }
    void Rename(const std::string& value) { log += value + " "; }
    void SetMood(Mood mood) { log += mood == Mood::Bad ? "bad " : "good "; }
    void Follow(Stall& other) { log += other.Name() + " "; }
    void MoveTo(Vec2 place) { log += fmt::format("{},{} ", place.x, place.y); }
    // Virtual, so the property described for Stall reads "a bakery" from a Bakery, which doesn't
    // describe it again.
    virtual std::string Label() const { return "a stall"; }

    // Part of the stall itself. Reading the property gives a reference to this very object, not to
    // a copy.
    Price price;
    Ref<Stall> next;
    std::string log;
};

class Bakery final : public Stall {
public:
    static void Describe(TypeBuilder<Bakery>& type) {
        // Takes the place of what Stall has under the same names: "Open" now leads to Bake,
        // although Open is not virtual.
        type.Base<Stall>().Constant("NameShort", "bk").Operation("Open", &Bakery::Bake);
    }
    void Bake() { log += "bake "; }
    std::string Label() const override { return "a bakery"; }
};

/// Says nothing of itself.
class Kiosk final : public Stall {};

class GardenLamp final : public Counted {
public:
    static void Describe(TypeBuilder<GardenLamp>& type) { type.Name("Garden.Lamp"); }
};
class StreetLamp final : public Counted {
public:
    static void Describe(TypeBuilder<StreetLamp>& type) { type.Name("Street.Lamp"); }
};

TEST(Type, IsFoundByTheLastPartOfItsNameWhileNoOtherHasIt) {
    Type::Register<GardenLamp>();
    // The order matters: the short name works while GardenLamp alone has it, and finds nothing
    // once StreetLamp shares it.
    EXPECT_EQ(Type::Find("Lamp"), &Type::Of<GardenLamp>());
    Type::Register<StreetLamp>();
    EXPECT_EQ(Type::Find("Lamp"), nullptr);
    EXPECT_EQ(Type::Find("Garden.Lamp"), &Type::Of<GardenLamp>());
}

class TypeMembers : public testing::Test {
protected:
    void Call(Stall& stall, std::string_view operation, const Value& argument = {}) {
        // The operation must exist, since FindOperation gives null for an unknown name.
        stall.GetType().FindOperation(operation)->Call(stall, argument);
    }

    TestEngine engine;
    Scene& scene = Scenes::Create("scene");
    SceneObject& object = SceneObject::Create("object");
    Bakery& bakery = object.Add<Bakery>();
};

TEST_F(TypeMembers, TakeValuesOfAnyKind) {
    Call(bakery, "Open");
    Call(bakery, "SetPrice", "12");
    // A half is rounded to the even neighbour, so 2 is logged. The call without an argument below
    // logs 0.
    Call(bakery, "SetPrice", 2.5);
    Call(bakery, "SetPrice");
    Call(bakery, "Rename", 7);
    Call(bakery, "SetMood", "Bad");
    Call(bakery, "Follow", Ref(&bakery));
    Call(bakery, "MoveTo", MakeShared<ValueList>(std::initializer_list<Value>{1, 2}));
    EXPECT_EQ(bakery.log, "bake 12 2 0 7 bad object 1,2 ");
    // A reference can't be empty, so a missing argument throws here instead of turning into a
    // default.
    EXPECT_THROW(Call(bakery, "Follow"), NoneError);
    EXPECT_EQ(bakery.GetType().FindOperation("Close"), nullptr);
}

TEST_F(TypeMembers, AreReadByName) {
    const Type& type = bakery.GetType();
    EXPECT_EQ(type.FindProperty("Price")->Read(bakery).To<Ref<Price>>(), &bakery.price);
    EXPECT_EQ(type.FindProperty("Label")->Read(bakery), Value("a bakery"));
    EXPECT_EQ(type.FindProperty("Next")->Read(bakery).Target(), nullptr);
    EXPECT_EQ(type.Constant("NameShort"), Value("bk"));
    EXPECT_EQ(type.Constant("NameFull"), Value("Stall"));
    // OwnConstant doesn't look at the base, where NameFull stands.
    EXPECT_EQ(type.OwnConstant("NameFull"), Value());
}

TEST_F(TypeMembers, PassToHeirsWithoutADescription) {
    Kiosk& kiosk = object.Add<Kiosk>();
    EXPECT_EQ(kiosk.GetType().Base(), &Type::Of<Stall>());
    Call(kiosk, "Open");
    EXPECT_EQ(kiosk.log, "open ");
}

TEST_F(TypeMembers, AreCalledByDesignerEvents) {
    Kiosk& kiosk = object.Add<Kiosk>();
    // An entry with an argument of its own keeps it, so the bakery gets 3; an empty one takes that
    // of Raise, so the kiosk gets 8. SetPrice is looked for on the object's components and reaches
    // the bakery, which was added before the kiosk. Follow gets 8 too, which is no stall.
    const DesignerEvent event{{&object, "SetPrice", 3},
                              {&object, "Follow", {}},
                              {&kiosk, "SetPrice", {}},
                              {&object, "Unknown", {}},
                              {&object, "SetActive", false}};
    event.Raise(8);
    EXPECT_EQ(bakery.log, "3 ");
    EXPECT_EQ(kiosk.log, "8 ");
    EXPECT_FALSE(object.IsActive());
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("There is no"));  // Follow failed, the others ran
    object.DestroyNow();
    // The targets are gone by now, and raising the event must not throw.
    event.Raise();
    EXPECT_EQ(event, DesignerEvent(event));
}

}  // namespace
}  // namespace Engine

#pragma once

#include <list>

#include "engine/scene/Place.h"

namespace Engine {

class Pool;

/// Implemented by components that want to know when their object leaves or enters a pool. The pool resets only the
/// transform; reset any other state here.
class Pooled {
public:
    virtual ~Pooled() = default;
    /// Called before the object is activated.
    virtual void OnTaken(Pool&) {}
    /// Called after the object is deactivated.
    virtual void OnReturned() {}
};

/// Reuses objects such as effects, citizens and sounds. Idle objects are inactive children of the pool's object, and
/// the pool is found by that object's name.
class Pool final : public Component {
public:
    static void Describe(TypeBuilder<Pool>& type);
    static Ref<Pool> Find(std::string_view poolName);
    static Pool& FindOrMake(std::string_view poolName);

    /// Registers `original` under its name, in place of an earlier one, and creates `madeAhead` copies in advance.
    void Register(const SceneObject& original, int madeAhead = 0);
    /// Returns whether a living object is registered under this name.
    bool Has(std::string_view name) const;
    /// Returns an active copy at `place` with the original's scale, parented to the pool unless `place` names a parent.
    /// Returns none if the name isn't registered.
    Ref<SceneObject> Take(std::string_view name, const Place& place = {});
    /// Like Take, but returns a copy of `original`, even if another object is registered under the same name.
    SceneObject& TakeCopyOf(const SceneObject& original, const Place& place = {});
    bool Owns(const SceneObject& object) const;
    /// Returns the object to the pool. Does nothing if it isn't in use.
    void Return(SceneObject& object);
    /// Returns the object after `seconds` of game time. An earlier return cancels this, even if the object is taken
    /// again.
    void Return(SceneObject& object, double seconds);

    void OnCreate() override;

private:
    /// What a designer has registered.
    struct Supply {
        static void Describe(TypeBuilder<Supply>& type);
        Ref<SceneObject> original;
        int madeAhead = 0;
    };
    struct Stock {
        std::string name;
        Ref<SceneObject> original;
        std::vector<Ref<SceneObject>> resting;
    };
    class Mark;

    Stock* FindStock(std::string_view name);
    static void Use(Stock& stock, const SceneObject& original);
    SceneObject& Make(Stock& stock);
    SceneObject& TakeFrom(Stock& stock, const Place& place);
    Routine<> ReturnLater(Ref<SceneObject> object, int use, double seconds);

    std::vector<Supply> supplies;
    std::list<Stock> stocks;  // A name refers to the first stock that has it.
};

}  // namespace Engine

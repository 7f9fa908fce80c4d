#pragma once

#include <map>

#include "engine/scene/Place.h"

namespace Engine {

class Pool;

/// Components of pooled objects that want to know when they are used. What a user changed stays changed, but for the
/// place: who minds resets it here.
class Pooled {
public:
    virtual ~Pooled() = default;
    /// Before it goes on.
    virtual void OnTaken(Pool&) {}
    /// After it went off.
    virtual void OnReturned() {}
};

/// Hands out objects and takes them back, instead of making and destroying them each time: effects, citizens, sounds.
/// Resting ones are switched off below its own object, by whose name others find it.
class Pool final : public Component {
public:
    static void Describe(TypeBuilder<Pool>& type);
    static Ref<Pool> Find(std::string_view poolName);
    static Pool& FindOrMake(std::string_view poolName);

    /// Copies of this object can be taken by its name from now on.
    void Register(const SceneObject& original, int madeAhead = 0);
    bool Has(std::string_view name) const { return stocks.contains(name); }
    /// On, in its place, and as large as its original; below the pool unless another parent is given. None when there
    /// is no original of this name.
    Ref<SceneObject> Take(std::string_view name, const Place& place = {});
    bool Owns(const SceneObject& object) const;
    /// Harmless when it isn't out.
    void Return(SceneObject& object);
    /// After so many seconds of game time, unless it was returned meanwhile, also if somebody has taken it again.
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
        Ref<SceneObject> original;
        std::vector<Ref<SceneObject>> resting;
    };
    class Mark;

    SceneObject& Make(Stock& stock);
    Routine<> ReturnLater(Ref<SceneObject> object, int use, double seconds);

    std::vector<Supply> supplies;
    std::map<std::string, Stock, std::less<>> stocks;
};

}  // namespace Engine

/*
 * Lends out copies of template objects and takes them back for reuse. Each template has a stock
 * with a list of resting copies: taking pops one, or makes one if none is left, then places and
 * activates it, and returning deactivates it and puts it back under the pool. A Mark on each copy
 * ties it to its pool and stock, and holds the state by which repeated or outdated returns are
 * ignored.
 */
#include "engine/pools/Pool.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/scene/Lifecycle.h"

namespace Engine {

/// Records which pool an object belongs to.
class Pool::Mark final : public Component {
public:
    Ref<Pool> pool;
    // Points into the pool's `stocks`, so an entry must keep its address while copies of it exist.
    Stock* stock = nullptr;
    // Counts how often the object was taken, which tells one loan from the next.
    int uses = 0;
    // Set from taking to returning. Without it, a second return would list the object twice and
    // two takers could get it.
    bool isOut = false;
};

void Pool::Supply::Describe(TypeBuilder<Supply>& type) {
    type.Field("object", &Supply::original).Field("madeAhead", &Supply::madeAhead);
}

// The pool runs early, because other components may use it in their first hooks.
void Pool::Describe(TypeBuilder<Pool>& type) { type.Base<Component>().Order(-100).Field("supplies", &Pool::supplies); }

Ref<Pool> Pool::Find(std::string_view poolName) {
    for (Component* pool : Type::Of<Pool>().Living()) {
        // A pool about to be destroyed is passed over, so FindOrMake creates a new one instead.
        if (pool->Name() == poolName && !pool->GetObject().IsMarkedForDestruction()) return static_cast<Pool*>(pool);
    }
    return nullptr;
}

Pool& Pool::FindOrMake(std::string_view poolName) {
    const Ref<Pool> found = Find(poolName);
    return found ? *found : SceneObject::Create(std::string(poolName)).Add<Pool>();
}

void Pool::OnCreate() {
    for (const Supply& supply : supplies) {
        if (supply.original) Register(*supply.original, supply.madeAhead);
    }
}

Pool::Stock* Pool::FindStock(std::string_view name) {
    const auto found = std::ranges::find(stocks, name, &Stock::name);
    return found != stocks.end() ? &*found : nullptr;
}

bool Pool::Has(std::string_view name) const {
    return std::ranges::any_of(stocks, [&](const Stock& stock) { return stock.name == name && stock.original; });
}

// A known name keeps its stock. The copies made ahead are added to those already resting:
// registering the same template twice with 5 makes 10.
void Pool::Register(const SceneObject& original, int madeAhead) {
    Stock* const known = FindStock(original.Name());
    Stock& stock = known != nullptr ? *known : stocks.emplace_back(original.Name());
    Use(stock, original);
    for (int i = 0; i < madeAhead; ++i) stock.resting.emplace_back(&Make(stock));
}

void Pool::Use(Stock& stock, const SceneObject& original) {
    // The same template keeps its resting copies. Another one makes them outdated, so they are
    // destroyed below.
    if (stock.original == &original) return;
    for (const Ref<SceneObject>& copy : std::exchange(stock.resting, {})) {
        if (copy) copy->Destroy();
    }
    stock.original = const_cast<SceneObject*>(&original);
}

SceneObject& Pool::Make(Stock& stock) {
    SceneObject& made = stock.original->Copy(&GetObject());
    Mark& mark = made.Add<Mark>();
    mark.pool = this;
    mark.stock = &stock;
    return made;
}

Ref<SceneObject> Pool::Take(std::string_view name, const Place& place) {
    Stock* const stock = FindStock(name);
    // An unknown name or a template that no longer exists gives null; nothing is registered on the
    // way, unlike in TakeCopyOf.
    return stock != nullptr && stock->original ? &TakeFrom(*stock, place) : nullptr;
}

SceneObject& Pool::TakeCopyOf(const SceneObject& original, const Place& place) {
    // Templates are matched by identity first, so two living ones that share a name get separate
    // stocks here.
    const auto isOwn = [&](const Stock& each) { return each.original == &original; };
    // A template that was unloaded and loaded again replaces the earlier one.
    const auto isFree = [&](const Stock& each) { return each.name == original.Name() && !each.original; };
    auto stock = std::ranges::find_if(stocks, isOwn);
    if (stock == stocks.end()) stock = std::ranges::find_if(stocks, isFree);
    if (stock == stocks.end()) stock = stocks.emplace(stock, original.Name());
    Use(*stock, original);
    return TakeFrom(*stock, place);
}

SceneObject& Pool::TakeFrom(Stock& stock, const Place& place) {
    Ref<SceneObject> object;
    while (!object && !stock.resting.empty()) {  // idle objects may have been destroyed
        object = stock.resting.back();
        stock.resting.pop_back();
    }
    if (!object) object = &Make(stock);
    const Ref<Mark> mark = object->Find<Mark>();
    mark->isOut = true;
    ++mark->uses;

    object->SetParent(place.parent != nullptr ? place.parent : &GetObject(), SceneObject::Keep::LocalPlace);
    // The previous user may have moved, turned or scaled the object, so it starts from the
    // template's values before `place` is applied.
    object->SetLocalPosition(stock.original->LocalPosition());
    object->SetLocalRotation(stock.original->LocalRotation());
    object->SetLocalScale(stock.original->LocalScale());
    place.Put(*object);
    // The hooks run before activation, so components can reset themselves before they are enabled,
    // with the object already in its place.
    for (const Ref<Pooled>& pooled : object->FindAllBelow<Pooled>(Search::All)) {
        Guard(object.Get(), [&] { pooled->OnTaken(*this); });
    }
    object->SetActive(true);
    return *object;
}

bool Pool::Owns(const SceneObject& object) const {
    const Ref<Mark> mark = object.Find<Mark>();
    return mark && mark->pool == this;
}

void Pool::Return(SceneObject& object) {
    if (!Owns(object)) return;
    const Ref<Mark> mark = object.Find<Mark>();
    if (!mark->isOut) return;
    // Cleared before any hook can run, so that a nested return of the same object stops at the
    // check above.
    mark->isOut = false;
    // This must be read before the object is deactivated, which would make it false in any case.
    const bool wasActive = object.IsActiveInScene();
    object.SetActive(false);
    if (!wasActive) {
        // A parent is being deactivated, and these components have not been disabled yet.
        for (const Ref<Component>& component : object.FindAllBelow<Component>(Search::All)) {
            Lifecycle::Refresh(*component);
        }
    }
    object.SetParent(&GetObject(), SceneObject::Keep::LocalPlace);
    for (const Ref<Pooled>& pooled : object.FindAllBelow<Pooled>(Search::All)) {
        Guard(&object, [&] { pooled->OnReturned(); });
    }
    // The object is listed last, so a hook that takes from the pool can't receive it halfway
    // through its return.
    mark->stock->resting.emplace_back(&object);
}

void Pool::Return(SceneObject& object, double seconds) {
    // The current use count is remembered with the timer. If the object was on its third use, came
    // back early and was taken again, the count is 4 when the timer ends, and the new user keeps
    // it.
    if (Owns(object)) Start(ReturnLater(&object, object.Find<Mark>()->uses, seconds));
}

Routine<> Pool::ReturnLater(Ref<SceneObject> object, int use, double seconds) {
    co_await Seconds(seconds);
    // If it was returned but not taken again, the count still matches, and Return stops because
    // the object isn't out.
    if (object && object->Find<Mark>()->uses == use) Return(*object);
}

}  // namespace Engine

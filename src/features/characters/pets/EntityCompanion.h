#pragma once

#include "characters/people/EntityNPC.h"
#include "characters/pets/CompanionState.h"

namespace Tolvar::SDK {

/// A pet. It cycles through its list of states, moving on whenever the active one is done. The pets of other profiles
/// have no active state.
class EntityCompanion : public EntityNPC {
public:
    static void Describe(TypeBuilder<EntityCompanion>& type);

    /// Raised with the new state, which is null when the pet is destroyed.
    static StaticEvent<EntityCompanion&, const Ref<CompanionState>&> OnCompanionStateChanged;

    const Ref<CompanionState>& ActiveState() const { return activeState; }
    /// Setting the state that is already active restarts it without raising the event.
    void SetActiveState(Ref<CompanionState> state);
    void NextState();
    /// Returns false if there is no state of this name.
    bool TrySetState(std::string_view name);

    /// Returns the state of exactly this class, or null.
    Ref<CompanionState> GetState(const Type& type) const;
    template<class T>
    Ref<T> GetState() const {
        return static_cast<T*>(GetState(Type::Of<T>()).Get());
    }
    /// Returns the last state with this name, or null.
    Ref<CompanionState> GetState(std::string_view name) const;

    bool IsRepaired() const;
    /// Returns whether a saved record may still replace what the active state sets up.
    bool IsRestoring() const { return isRestoring; }

    void Start() override { FinishRestoring(); }
    void Destroy(EntityDestruction destruction = {}) override;
    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;

private:
    bool IsOwn() const;
    /// Reads the older format, which has the state's keys at the top level. Returns false for any other record.
    bool TryDeserializeLegacy(const Shared<JsonObject>& saved);
    void FinishRestoring();

    std::vector<Shared<CompanionState>> states;  // At most one of each class.
    Ref<CompanionState> activeState;
    bool isRestoring = false;
};

}  // namespace Tolvar::SDK

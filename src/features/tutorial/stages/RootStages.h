#pragma once

#include <unordered_map>

#include "core/config/PlatformType.h"
#include "core/data/StringHashed.h"
#include "progression/stages/TutorialStage.h"

// Stages that act on saving and on the running roots.

namespace Tolvar::SDK {

class Tutorial;

/// Saves the profile in spite of every veto.
class TutorialActionSave final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSave>& type);

private:
    void Begin() override;
};

/// Forbids saving until the same root allows it again or its run ends.
class TutorialActionSaveAllow final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSaveAllow>& type);

    bool IsAllowed = false;

    static void SubscribeEvents();
    static void Reset() { users.clear(); }

private:
    void Begin() override;
    static std::string BlockSave(bool& canSave);

    static inline std::vector<Ref<Component>> users;  // the roots that forbid saving, oldest first
};

/// Takes or releases a named lock, so that roots take turns. Waiting stages get the lock in the order of their arrival.
/// A lock is also released when its root's run ends.
class TutorialActionInterlock final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionInterlock>& type);

    StringHashed lockTag = "lock";
    /// Frees the lock, whichever root holds it.
    bool isRelease = false;

    static void SubscribeEvents();
    static void Reset() { lockers.clear(); }

private:
    void Begin() override;
    void End() override;
    static void TryNext(int32_t hash);
    static void ReleaseOnStop(const Ref<TutorialStage>& stage, int32_t hash);

    struct Lock {
        std::vector<Ref<TutorialStage>> queue;
        bool isHeld;  // by the first stage in the queue
    };

    static inline std::unordered_map<int32_t, Lock> lockers;  // by the hash of the tag
};

/// Makes its tutorial weak from the beginning up to this stage, so that the game is saved while the tutorial waits for
/// its preconditions. It has no effect unless it stands directly in the tutorial's own list.
class TutorialActionConditionsEnd final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionConditionsEnd>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Begin() override;
    void OnBegin(Tutorial& tutorial);
};

/// Ends the quest that the stage belongs to, without a reward.
class TutorialActionAbandon final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionAbandon>& type);

private:
    void Begin() override;
};

/// Abandons the quest if the build is for one of `platforms`.
class TutrorialActionSkipOnPlatform final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutrorialActionSkipOnPlatform>& type);

    std::vector<PlatformType> platforms;

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK

#pragma once

#include <map>

#include "player/profile/PlayerStored.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

class Tutorial;

/// Counts how often the player has played each tutorial, lists the running ones, and vetoes saving while one runs.
class Tutorials final : public PlayerStored<Tutorials> {
public:
    static constexpr const char* NameShort = "tut";
    static constexpr const char* NameFull = "Tutorials";
    static void Describe(TypeBuilder<Tutorials>& type);
    static void SubscribeEvents();
    static void Reset();

    /// Raised with the tutorial and its play count. OnEnd isn't raised for tutorials that a profile load stops.
    static StaticEvent<Tutorial&, int> OnBegin, OnEnd;
    /// Raised in every frame, for stages that have called EnableUpdate.
    static StaticEvent<> OnStageUpdate;

    /// Returns the running tutorials in the order in which they began.
    static const std::vector<Ref<Tutorial>>& ActiveTutorials() { return activeTutorials; }
    static bool IsPlaying(const Tutorial& tutorial);
    /// Returns 0 for a missing tutorial.
    static int PlayCount(const Ref<const Tutorial>& tutorial);
    static void PlayeCountSet(const Tutorial& tutorial, int count);

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    void OnUpdate() override { OnStageUpdate.Raise(); }

private:
    friend class Tutorial;

    static void Begin(Tutorial& tutorial);
    static void Stop(Tutorial& tutorial);
    static void Forget(const Tutorial& tutorial);
    static std::string PlayerOnCanSave(bool& canSave);
    static void StopAllForLoad();

    static inline std::vector<Ref<Tutorial>> activeTutorials;
    static inline bool executeEvents = true;

    std::map<std::string, int, std::less<>> playCount;
};

/// Waits until a tutorial isn't running and its play count passes a test.
class TutorialConditionPlayCount final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionPlayCount>& type);

    enum class ConditionType { NotPlayed, Played, ExactValue, MoreThan, LessThan };

    bool CheckCondition(int plays) const;

private:
    void Begin() override;

    Ref<Tutorial> target;
    ConditionType conditionType = ConditionType::NotPlayed;
    int16_t count = 0;
};

}  // namespace Tolvar::SDK

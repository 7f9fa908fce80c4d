#pragma once

#include "progression/stages/TutorialBase.h"

namespace Tolvar::SDK {

class Player;

/// The root of a scripted lesson. Its plays are counted under `SavegameKey`, and the game isn't saved while it runs,
/// unless it is weak. A weak run doesn't count as a play until it stops.
class Tutorial : public TutorialBase {
public:
    static void Describe(TypeBuilder<Tutorial>& type);

    /// When the tutorial begins after a profile load: never, always, or only while its play count is 0.
    enum class AutoStartType { None, EveryTime, Once };

    /// Raised with the tutorial's save key.
    static StaticEvent<const std::string&> OnGlobalTutorialBegin, OnGlobalTutorialEnd;

    /// Returns the enabled tutorials.
    static const std::vector<Ref<Tutorial>>& Existing() { return existing; }

    std::string SavegameKey;
    AutoStartType AutoStart = AutoStartType::None;

    /// Begins the tutorial if it isn't playing and `AutoStart` would start it.
    void TryBegin();

    bool IsPlaying() const override;
    void SetWeak(bool weak) override;
    void OnEndlessLoop() override { Stop(); }

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    void OnBegin() override;
    void OnStop() override;

private:
    void OnLoad(Player& player);

    static inline std::vector<Ref<Tutorial>> existing;
};

}  // namespace Tolvar::SDK

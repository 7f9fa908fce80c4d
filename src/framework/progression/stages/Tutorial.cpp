/*
 * Ties a root's runs to the player's profile. A profile load or TryBegin leads to OnLoad, which
 * decides by `AutoStart` and the play count whether to call Begin. The base class then calls
 * OnBegin and OnStop, which report the run to Tutorials under this object.
 */
#include "progression/stages/Tutorial.h"

#include "engine/log/Log.h"
#include "player/profile/Player.h"
#include "progression/stages/Tutorials.h"

namespace Tolvar::SDK {

constinit StaticEvent<const std::string&> Tutorial::OnGlobalTutorialBegin, Tutorial::OnGlobalTutorialEnd;

void Tutorial::Describe(TypeBuilder<Tutorial>& type) {
    type.Base<TutorialBase>()
        .Field("SavegameKey", &Tutorial::SavegameKey)
        .Field("AutoStart", &Tutorial::AutoStart)
        .Operation("TryBegin", &Tutorial::TryBegin);
}

void Tutorial::TryBegin() {
    if (!IsPlaying() && Player::Current()) OnLoad(*Player::Current());
}

bool Tutorial::IsPlaying() const { return TutorialBase::IsPlaying() || Tutorials::IsPlaying(*this); }

void Tutorial::SetWeak(bool weak) {
    // Must run before the base call, which overwrites the old value compared here. A count of 3
    // drops to 2 when the run turns weak and returns to 3 when it turns strong; repeating the same
    // value changes nothing.
    if (weak != IsWeak() && Tutorials::IsPlaying(*this)) {
        Tutorials::PlayeCountSet(*this, Tutorials::PlayCount(this) + (weak ? -1 : 1));
    }
    TutorialBase::SetWeak(weak);
}

void Tutorial::OnEnable() {
    Player::OnAfterLoaded.Add<&Tutorial::OnLoad>(this);
    existing.push_back(this);
    TutorialBase::OnEnable();
}

void Tutorial::OnDisable() {
    Player::OnAfterLoaded.Remove<&Tutorial::OnLoad>(this);
    std::erase(existing, this);
}

void Tutorial::OnDestroy() {
    Tutorials::Forget(*this);
    TutorialBase::OnDestroy();
}

void Tutorial::OnBegin() {
    // The base OnBegin isn't called, so this root doesn't enter TutorialBase::Active().
    OnGlobalTutorialBegin.Raise(SavegameKey);
    Tutorials::Begin(*this);
}

void Tutorial::OnStop() {
    OnGlobalTutorialEnd.Raise(SavegameKey);
    Tutorials::Stop(*this);
}

// An exception would mark the profile's load as failed, and the game would never be saved again.
void Tutorial::OnLoad(Player& player) {
    if (!player.IsCurrent()) return;
    // With Once, a count of 0 begins the tutorial and a count of 1 doesn't. None is never due,
    // even through TryBegin.
    const bool isDue =
        AutoStart == AutoStartType::EveryTime || (AutoStart == AutoStartType::Once && Tutorials::PlayCount(this) == 0);
    if (isDue) Guard(this, [this] { Begin(); });
}

}  // namespace Tolvar::SDK

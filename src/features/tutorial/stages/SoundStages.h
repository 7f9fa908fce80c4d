#pragma once

#include "progression/stages/TutorialStage.h"

// Stages that play sounds and music. Their changes stay after the lesson.

namespace Tolvar::SDK {

/// Cross-fades to other music. An empty name means the default music.
class TutorialActionChangeMusic final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionChangeMusic>& type);

    std::string musicName;

private:
    void Begin() override;
};

class TutorialActionPlaySound final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionPlaySound>& type);

    std::string SoundName;

    std::string Autoname() const override { return "PlaySound: " + SoundName; }

private:
    void Begin() override;
};

/// Mutes the sound effects, or brings them back and plays `Sound`.
class TutorialActionSFX final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSFX>& type);

    bool MuteSFX = false;
    std::string Sound;

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK

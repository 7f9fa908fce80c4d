#pragma once

#include <cstdint>

#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "items/stacks/Item.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class ItemPrefab;
class ModeSwitcher;

/// A box that invites the player to earn a reward outside the game, for example by watching a video.
class UIQuestBox final : public Component {
public:
    static void Describe(TypeBuilder<UIQuestBox>& type);

    enum class Modes : uint8_t { NotReady, Ready, Finish, Collect };

    Event<> QuestButtonTap;

    Modes Mode() const;
    void SetMode(Modes newMode);
    Label& Title() const;
    Label& Description() const;
    /// Shows ten gems if `item` is null.
    void SetReward(const Shared<Item>& item);
    void TapButton() { QuestButtonTap.Raise(); }

    void OnCreate() override;

private:
    Ref<Button> questButton;
    Ref<Label> title, description;
    Ref<ItemPrefab> reward;
    Ref<ModeSwitcher> mode;
};

}  // namespace Tolvar::SDK

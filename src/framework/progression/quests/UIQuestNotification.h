#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class MobPrefabPool;
class QuestData;

/// Shows the giver of the quest that is on offer. A tap starts the quest. The panel hides while a window is open.
class UIQuestNotification final : public Component {
public:
    static void Describe(TypeBuilder<UIQuestNotification>& type);

    static const Ref<UIQuestNotification>& Instance() { return instance; }
    static bool CanShow();

    /// Returns the announced quest, or null.
    const Ref<QuestData>& Quest() const { return quest; }
    void HideAll();
    void OnTap();

    void OnCreate() override;

private:
    void HandlePending(QuestData& pending);
    Routine<> AnnounceSoon(Ref<QuestData> pending);
    void Announce(const Ref<QuestData>& pending);
    void SetPanelShown(bool isShown) const;
    void ShowAgain() const;

    static inline Ref<UIQuestNotification> instance;

    Ref<MobPrefabPool> Panel;
    Ref<QuestData> quest;
};

}  // namespace Tolvar::SDK

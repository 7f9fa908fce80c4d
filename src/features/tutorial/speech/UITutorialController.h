#pragma once

#include <map>

#include "gui/windows/GUIController.h"
#include "progression/stages/TutorialStage.h"
#include "tutorial/speech/UITutorialParts.h"

namespace Tolvar::SDK {

/// A window made of keyed parts, which fill themselves from the records of a UITutorialShow stage.
class UITutorialController final : public WindowBase {
public:
    static void Describe(TypeBuilder<UITutorialController>& type) { type.Base<WindowBase>(); }
    static void Reset() { index.clear(); }

    static void RegPart(UITutorialPart& part) { index[part.key].emplace_back(&part); }
    static void UnregPart(const UITutorialPart& part);

    using WindowBase::Open;
    /// Opens the window, clears all parts, and passes each record to the parts that have its key.
    /// If the window can't be opened, the stage that shows it completes at once.
    void Open(GUIController::TutorialData records);

    void OnCreate() override;

private:
    void OnOpen() override;
    void OnClose() override { GUIController::UITutorialNext(); }

    static inline std::map<std::string, std::vector<Ref<UITutorialPart>>> index;
};

/// Opens the keyed window and waits until it closes, or until a UITutorialInstantComplete part gets its record.
class UITutorialShow final : public TutorialAction {
public:
    static void Describe(TypeBuilder<UITutorialShow>& type);

    std::vector<Shared<UITutorialData>> data;

private:
    void Begin() override;
};

/// Closes the keyed window.
class UITutorialHide final : public TutorialAction {
public:
    static void Describe(TypeBuilder<UITutorialHide>& type);

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK

/*
 * Builds a small interface from JSON and lets tests drive its dialog as text. A request passed to
 * GUIController fills the dialog with copies of the inactive templates. Read then joins the
 * visible labels, Press clicks a button by its label, and callbacks made by Note collect their
 * names in one string until TakeHeard empties it.
 */
#pragma once

#include "core/localisation/Language.h"
#include "engine/assets/Template.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/windows/GUIManager.h"
#include "hud/dialogs/UIDialog.h"
#include "hud/Types.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {

/// Displays a dialog's items as one line of text.
class ItemsInWords final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<ItemsInWords>& type) { type.Name("ItemsInWords").Base<UIDialogPart>(); }

    void Init(UIDialog&, const GUIController::DialogElement& element) override {
        // The cast to a reference throws if this part is ever linked to an element other than an
        // item list.
        Find<Label>()->SetText(Names(dynamic_cast<const GUIController::ItemList&>(element).Items));
    }
};

/// A fixture with a dialog made of plain labels and buttons. Tests can add other windows.
class TestDialog : public TestInventory {
public:
    explicit TestDialog(const std::string& others = "{}") {
        // The types have to be known before the template that names them is spawned.
        RegisterHudTypes();
        Type::Register<ItemsInWords>();
        // The inactive child holds one template for each kind of element, and "links" says which
        // one serves which element; the four button styles share one. The text in `others` follows
        // a comma inside the "children" array, so it must hold at least one JSON object, which is
        // why the default is "{}" and not an empty string.
        Write("interface.json", R"({"object": {
            "components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
            "children": [
                {"name": "dialog", "components": [{"type": "UIDialog", "titleText": "#title", "elementPanel": "#elements",
                    "buttonPanel": "#buttons", "links": {"TextLabel": "#text", "ItemList": "#items",
                    "ButtonDefault": "#button", "ButtonConfirm": "#button", "ButtonRed": "#button", "ButtonBlue": "#button",
                    "TimerProgressbar": "#timer"}}],
                 "children": [
                    {"key": "elements", "children": [{"components": [{"type": "Label", "key": "title"}]}]},
                    {"key": "buttons"},
                    {"active": false, "children": [
                        {"components": [{"type": "Label", "key": "words"}, {"type": "UIDialogText", "key": "text", "Text": "#words"}]},
                        {"components": [{"type": "Label"}, {"type": "ItemsInWords", "key": "items"}]},
                        {"components": [{"type": "Button", "key": "press"}, {"type": "Label", "key": "face"},
                                        {"type": "UIDialogButton", "key": "button", "Button": "#press", "Text": "#face"}]},
                        {"components": [{"type": "UIValueSlider", "key": "slider"}, {"type": "Label", "key": "left"},
                                        {"type": "UIDialogProgressbar", "key": "timer", "slider": "#slider", "FillText": "#left"}]}
                    ]}
                 ]},
                )" + others + "]}}");
        Assets::Get<Template>("interface")->Spawn();
        Step(10);
    }

    static UIDialog& Dialog() { return *GUIManager::GetWindow<UIDialog>(); }
    /// Returns the dialog's text from top to bottom, or an empty string if it is closed.
    static std::string Read() {
        std::string text;
        if (!Dialog().IsOpened()) return text;
        for (const Ref<Label>& label : Dialog().GetObject().FindAllBelow<Label>()) {
            // An empty label after the first text still gets its bar, as in "Storm | Is all well?
            // |  | no", while an empty one at the very start leaves no trace.
            text += (text.empty() ? "" : " | ") + label->Text();
        }
        return text;
    }
    static void Press(std::string_view text) {
        for (const Ref<Button>& button : Dialog().GetObject().FindAllBelow<Button>()) {
            // The label must sit on the same object as the button. The search ends with the click,
            // because that may close the dialog or fill it anew.
            if (button->Find<Label>()->Text() == text) return button->Click();
        }
        ADD_FAILURE() << "no button " << text << " in " << Read();
    }

    Action<> Note(const char* what) {
        // The callback keeps `this` and the bare pointer `what`, so the fixture and the text must
        // outlive it; a literal does.
        return Action<>(&Items(), [this, what] { heard += std::string(what) + "; "; });
    }
    std::string TakeHeard() { return std::exchange(heard, {}); }

    std::string heard;
};

}  // namespace Tolvar::SDK

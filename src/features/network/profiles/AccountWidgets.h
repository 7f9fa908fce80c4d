#pragma once

#include "core/localisation/StringLocale.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/TextureImage.h"
#include "engine/canvas/widgets/Button.h"
#include "network/profiles/ProfileInfo.h"

namespace Tolvar::SDK::Network {

/// Shows a string from the server. Markup in it is not interpreted.
void ShowPlainText(const Ref<Label>& label, std::string text);
/// Shows `picture`, or hides the image if there is none.
void ShowAvatar(const Ref<TextureImage>& image, const Ref<Texture>& picture);

/// The texts of the dialog that asks before something is deleted.
struct DeleteQuestion {
    StringLocale deleteTitleTag = {}, deleteTextTag = {}, deleteConfirmButtonTag = {};

    template<class T>
    static void DescribeFields(TypeBuilder<T>& type) {
        type.Field("deleteTitleTag", &DeleteQuestion::deleteTitleTag)
            .Field("deleteTextTag", &DeleteQuestion::deleteTextTag)
            .Field("deleteConfirmButtonTag", &DeleteQuestion::deleteConfirmButtonTag);
    }
    void AskToDelete(const Action<>& onConfirm) const;
};

/// Shows the values of a save's summary in labels.
class UIInfoItems final : public Component {
public:
    static void Describe(TypeBuilder<UIInfoItems>& type);

    /// A missing value is shown as "?".
    void Init(const SaveSummary& summary);
    /// Shows "?" for all values.
    void Init();

private:
    struct DataItem {
        static void Describe(TypeBuilder<DataItem>& type);

        std::string key;  // "level" or the name of an item
        Ref<Label> value;
    };

    std::vector<DataItem> dataItems;
    bool hideIfEmpty = false;
};

/// A button for testers that replaces the game with the profile text on the clipboard. It is shown only to users whom
/// the server gives a rules level.
class UploadSaveFromClipboard final : public Component {
public:
    static void Describe(TypeBuilder<UploadSaveFromClipboard>& type);

    void OnCreate() override;

private:
    void Refresh();
    void Upload();

    Ref<Button> button;
};

/// A component without data or behaviour that scenes may name.
class HotLoadController final : public Component {
public:
    static void Describe(TypeBuilder<HotLoadController>& type) { type.Base<Component>(); }
};

}  // namespace Tolvar::SDK::Network

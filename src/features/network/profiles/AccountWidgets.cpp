/*
 * Fills small interface parts with account data: server texts, avatars, save summaries and a
 * delete dialog, plus a button that swaps the game for a pasted profile. The Describe methods
 * register fields by name, so those strings must stay in step with the scenes that use them. The
 * button's path runs from Refresh, which attaches the click handler, through Upload, which opens
 * the archive, to PlayPastedProfile, which replaces the game.
 */
#include "network/profiles/AccountWidgets.h"

#include "core/data/StringUtils.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "network/profiles/ProfileDispatcher.h"
#include "player/archive/ZipFile.h"

namespace Tolvar::SDK::Network {

namespace {

Routine<> PlayPastedProfile(ProfileDictionary profile) {
    // Saves only after a successful replacement, and looks up the player after the wait, since the
    // one from before may be gone.
    if (co_await ProfileDispatcher::ReplaceOwnGame(std::move(profile))) Player::Current()->Save();
}

}  // namespace

void ShowPlainText(const Ref<Label>& label, std::string text) {
    if (!label) return;
    label->SetMarkup(false);
    label->SetText(std::move(text));
}

void ShowAvatar(const Ref<TextureImage>& image, const Ref<Texture>& picture) {
    if (!image) return;
    image->SetTexture(picture);
    image->SetEnabled(static_cast<bool>(picture));
}

void DeleteQuestion::AskToDelete(const Action<>& onConfirm) const {
    GUIController::ShowDialog(deleteTitleTag.Text(),
                              {GUIController::AddTextLabel(deleteTextTag.Text()),
                               GUIController::AddButtonRed(deleteConfirmButtonTag.Text(), onConfirm)});
}

void UIInfoItems::Describe(TypeBuilder<UIInfoItems>& type) {
    type.Base<Component>().Field("dataItems", &UIInfoItems::dataItems).Field("hideIfEmpty", &UIInfoItems::hideIfEmpty);
}

void UIInfoItems::DataItem::Describe(TypeBuilder<DataItem>& type) {
    type.Field("key", &DataItem::key).Field("value", &DataItem::value);
}

void UIInfoItems::Init(const SaveSummary& summary) {
    for (const DataItem& item : dataItems) {
        const auto found = summary.find(item.key);
        const bool isKnown = found != summary.end();
        ShowPlainText(item.value, isKnown ? found->second : "?");
        // With hideIfEmpty, the label's visibility follows isKnown. Without it, an unknown value
        // turns the label on so that "?" can be seen, and a known value leaves its visibility
        // alone.
        if (hideIfEmpty || !isKnown) item.value->GetObject().SetActive(isKnown || !hideIfEmpty);
    }
}

void UIInfoItems::Init() {
    for (const DataItem& item : dataItems) ShowPlainText(item.value, "?");
}

void UploadSaveFromClipboard::Describe(TypeBuilder<UploadSaveFromClipboard>& type) {
    type.Base<Component>().Field("button", &UploadSaveFromClipboard::button);
}

void UploadSaveFromClipboard::OnCreate() {
    ProfileDispatcher::OnAddDataAsCurrent.Add<&UploadSaveFromClipboard::Refresh>(this);
    Refresh();
}

void UploadSaveFromClipboard::Refresh() {
    const bool isTester = ProfileDispatcher::UserRules > 0;
    // Refresh runs again on each OnAddDataAsCurrent, so the old handler goes first. Otherwise one
    // click would start several uploads.
    button->OnClick.Clear();
    if (isTester) button->OnClick.Add<&UploadSaveFromClipboard::Upload>(this);
    GetObject().SetActive(isTester);
}

void UploadSaveFromClipboard::Upload() {
    ZipFile archive;
    archive.Load(StringUtils::Decode(Device::Current().Clipboard()), PlayerProfile::GetPassword());
    // Checked before the windows close, so a clipboard without a usable archive changes nothing on
    // screen.
    if (!archive.IsWhole() || archive.empty()) return Log::Error("The clipboard holds no profile");
    GUIManager::CloseAllWindows();
    Delay::Coroutine(PlayPastedProfile(std::move(archive)));
}

}  // namespace Tolvar::SDK::Network

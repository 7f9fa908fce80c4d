#pragma once

#include <string>
#include <vector>

#include "gui/windows/GUIController.h"
#include "gui/windows/WindowBase.h"

namespace Engine {
class Button;
class Label;
class ScrollView;
class Template;
}  // namespace Engine

namespace Tolvar::SDK {

class GoodsData;
class GUIList;
class IOffersPanel;
class TabItem;

/// Names a goods record that a page of the bank lists, and its picture.
struct BankLink {
    static void Describe(TypeBuilder<BankLink>& type);

    int tag = -1;  // the record's id
    Ref<Template> Prefab;

    /// Returns the record's bundle id, or an empty string if there is no such record.
    std::string Tag() const;
};

/// The page of the bank that sells one item.
struct BankPage {
    static void Describe(TypeBuilder<BankPage>& type);

    int pageName = 0;  // the index of the page's category in the goods database
    std::string titleLocaleKey;
    Ref<TabItem> button;  // optional
    int itemId = 0;
    Ref<Sprite> icon;
    /// Records of the category that have no link here aren't listed.
    std::vector<BankLink> prefabs;
    /// These are shown only while the page is.
    std::vector<Ref<SceneObject>> extraElements;

    /// Returns the `pageName` of the category with this name, or 0 if there is none.
    static int PageNameOf(std::string_view category);
    /// Returns the picture of a bundle, or none if the page doesn't list it.
    Ref<Template> GetPrefab(std::string_view bundleId) const;
};

/// The window that sells currency through the store. It opens on request, and when a payment lacks a currency.
class UIBank final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIBank>& type);

    using Link = BankLink;
    using AdsSticker = GUIController::AdsSticker;

    /// A badge such as "Best value", and the ids of the bundles that carry it.
    struct BundleBadge {
        static void Describe(TypeBuilder<BundleBadge>& type);

        Ref<Template> badge;
        std::vector<std::string> key;

        std::string Name() const;
    };

    using WindowBase::Open;
    void Open(int itemId, AdsSticker sticker) { showPage(itemId, sticker); }
    /// Opens the window at the page that sells the item. Does nothing if there is no such page.
    void showPage(int itemId, AdsSticker sticker);
    /// Opens the special offer if that contains the item, and otherwise the item's page.
    void OnItemRequested(int itemId);
    /// Closes the bank and starts the store's purchase.
    static void Buy(const Ref<GoodsData>& goods);

    void OnCreate() override;

private:
    void OnOpen() override;
    void OnClose() override;
    void SwitchPage(int itemId) { showPage(itemId, adsSticker); }
    Routine<> LoadItems(BankPage page);
    Ref<Template> GetBadge(const std::string& bundleId) const;

    Ref<Button> closeButton;  // optional
    Ref<GUIList> items;
    Ref<Label> titleText;
    Ref<ScrollView> scrollRect;  // optional
    std::vector<BankPage> pages;
    std::vector<BundleBadge> badges;

    Ref<IOffersPanel> offersPanel;
    AdsSticker adsSticker = AdsSticker::Hidden;
    RoutineRef<> loading;
};

}  // namespace Tolvar::SDK

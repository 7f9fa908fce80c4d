/*
 * Registers the GUI classes with the type system and hooks three reset functions, all in one
 * function without parameters or result. The item classes go first, through a registration
 * function of their own; then come the GUI classes, one line each, and last the hooks. The list
 * spans bindings, buttons, sliders, texts, lists and windows. Nothing is stored here: whatever the
 * calls leave behind is held by Type and Hooks.
 */
#include "gui/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "gui/binding/BindGUIList.h"
#include "gui/binding/BindingConverterKinds.h"
#include "gui/binding/BindText.h"
#include "gui/binding/BindTextAnimated.h"
#include "gui/binding/BindViews.h"
#include "gui/controls/ButtonKinds.h"
#include "gui/controls/DeliverableSpriteLoader.h"
#include "gui/controls/EnhancedButton.h"
#include "gui/controls/EnhancedButtonSettings.h"
#include "gui/controls/HoldableButton.h"
#include "gui/controls/ScrollbarEdgeScaling.h"
#include "gui/controls/ShowHidePanel.h"
#include "gui/controls/SpriteToggle.h"
#include "gui/controls/TightImage.h"
#include "gui/controls/UIAwait.h"
#include "gui/controls/ViewHelpers.h"
#include "gui/controls/WindowBlocker.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/fonts/FontPrecache.h"
#include "gui/fonts/FontSizeSettings.h"
#include "gui/fonts/LanguageFontSwapper.h"
#include "gui/fonts/LanguageFontSwapperSettings.h"
#include "gui/indicators/RenewableItemIndicator.h"
#include "gui/indicators/ResourceIndicator.h"
#include "gui/lists/EnhancedScrollRect.h"
#include "gui/lists/GUIItem.h"
#include "gui/lists/GUIItemAnimDelay.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/GUIListDelayed.h"
#include "gui/lists/GUIModeItem.h"
#include "gui/lists/IconPrefab.h"
#include "gui/lists/LayoutGroups.h"
#include "gui/lists/PooledScrollPanel.h"
#include "gui/lists/PooledScrollPanelItem.h"
#include "gui/lists/RowPooledScrollPanel.h"
#include "gui/lists/TabItem.h"
#include "gui/pointers/FloatingGUI.h"
#include "gui/pointers/FloatingKinds.h"
#include "gui/sliders/CompositeSlider.h"
#include "gui/sliders/SliderKinds.h"
#include "gui/sliders/SliderTrack.h"
#include "gui/sliders/UIExpSlider.h"
#include "gui/sliders/UIMultistageItem.h"
#include "gui/sliders/UIMultistageSlider.h"
#include "gui/sliders/UITimeSlider.h"
#include "gui/sliders/UIValueSlider.h"
#include "gui/texts/SpriteText.h"
#include "gui/texts/TextKinds.h"
#include "gui/toasts/SoaringText.h"
#include "gui/toasts/SoaringTextItems.h"
#include "gui/videos/ButtonsBox.h"
#include "gui/videos/SmartVideoButton.h"
#include "gui/windows/ConditionWindowOpened.h"
#include "gui/windows/GUIManager.h"
#include "gui/windows/GUIVignette.h"
#include "gui/windows/ScreenShapeSize.h"
#include "gui/windows/ShowHintController.h"
#include "gui/windows/UIAssetLoader.h"
#include "gui/windows/WindowBackground.h"
#include "gui/windows/WindowBackgroundLayered.h"
#include "gui/windows/WindowBackgroundLayeredElement.h"
#include "gui/windows/WindowLink.h"
#include "gui/windows/WindowModeSwitcher.h"
#include "items/Types.h"

namespace Tolvar::SDK {

// A new class needs its header among the includes and a line in this list. A misspelt or deleted
// class stops the build, since it is named as a template argument, but a class that was left out
// compiles without any message.
void RegisterGuiTypes() {
    // Covers the item classes too, so a caller of this function needs no separate call for them.
    RegisterItemTypes();
    // The list is roughly alphabetical and ignores case, which is why BindingNumberToString comes
    // before BindModeSwitcher. A few lines break the order, such as RenewableItemIndicator ahead
    // of PriceButton, so search for a name before adding it. A class without a header of its own
    // name, such as this one, is declared in a header that it shares.
    Type::Register<AnchorSlider>();
    Type::Register<AnimateWhenShow>();
    Type::Register<AutoSizingText>();
    Type::Register<BindActiveStatus>();
    Type::Register<BindAnimationsComplete>();
    Type::Register<BindButton>();
    Type::Register<BindColor>();
    // Only the view side of a list binding is registered here. BDList is a template, so each
    // element type makes a separate class, and none of them has a line in this list.
    Type::Register<BindGUIList>();
    Type::Register<BindImage>();
    Type::Register<BindingCastConverter>();
    Type::Register<BindingDefaultSprite>();
    // The stores are nested in BindingDefaultValue, hence the qualified names. Each is a type of
    // its own and gets its own line, next to the one for the enclosing class.
    Type::Register<BindingDefaultValue::CustomStore>();
    Type::Register<BindingDefaultValue::NumberStore>();
    Type::Register<BindingDefaultValue::ObjectStore>();
    Type::Register<BindingDefaultValue::StringStore>();
    Type::Register<BindingDefaultValue>();
    Type::Register<BindingDefinedConverter>();
    Type::Register<BindingExpressionConverter>();
    Type::Register<BindingNumberToString>();
    Type::Register<BindModeSwitcher>();
    Type::Register<BindNumber>();
    Type::Register<BindRawImage>();
    Type::Register<BindSlider>();
    Type::Register<BindSpriteRenderer>();
    Type::Register<BindText>();
    Type::Register<BindTextAnimated>();
    Type::Register<BindValueSlider>();
    Type::Register<BindViewModel>();
    Type::Register<ButtonsBox>();
    Type::Register<ChangeMode>();
    Type::Register<CheckBoxButton>();
    Type::Register<ColorChanger>();
    Type::Register<CompositeSlider>();
    Type::Register<ConditionWindowOpened>();
    Type::Register<ConfirmButton>();
    Type::Register<CounterText>();
    Type::Register<CurvedLayout>();
    Type::Register<CustomCursor>();
    Type::Register<CustomScrollRect>();
    Type::Register<DeliverableSpriteLoader>();
    Type::Register<EditableText>();
    Type::Register<EmojiData>();
    Type::Register<EnhancedButton>();
    // A settings class has its own line beside the class it is named after, as with
    // LanguageFontSwapperSettings below. Removing or renaming one of the two means looking at both
    // lines.
    Type::Register<EnhancedButtonSettings>();
    Type::Register<EnhancedScrollRect>();
    Type::Register<FillSlider>();
    Type::Register<FixedLayoutGroup>();
    Type::Register<FlexibleGridLayoutGroup>();
    Type::Register<FloatingElement>();
    Type::Register<FloatingFrame>();
    Type::Register<FloatingGUI>();
    Type::Register<FontColorSettings>();
    Type::Register<FontPrecache>();
    Type::Register<FontSizeSettings>();
    Type::Register<GUIItem>();
    Type::Register<GUIItemAnimDelay>();
    Type::Register<GUIList>();
    Type::Register<GUIListDelayed>();
    // EntityGUIManager and EntityWindowBase get their windows from this class. It is also one of
    // the three whose Reset is hooked at the end.
    Type::Register<GUIManager>();
    Type::Register<GUIModeItem>();
    Type::Register<GUIVignette>();
    Type::Register<HoldableButton>();
    Type::Register<IconPrefab>();
    Type::Register<ItemListProvider>();
    Type::Register<LanguageFontSwapper>();
    Type::Register<LanguageFontSwapperSettings>();
    Type::Register<LongPressButton>();
    // ModeSwitcher itself, which EntityStateViewController drives, has no line here; its header
    // belongs to the presentation code.
    Type::Register<ModeSwitcherReseter>();
    Type::Register<NeedLevelNotificator>();
    Type::Register<PartedSlider>();
    Type::Register<PlayTweenOnEnable>();
    Type::Register<PooledScrollGridPanel>();
    Type::Register<PooledScrollPanel>();
    Type::Register<PooledScrollPanelItem>();
    Type::Register<RenewableItemIndicator>();
    Type::Register<PriceButton>();
    Type::Register<ResourceIndicator>();
    Type::Register<Rounded>();
    Type::Register<RowPooledScrollPanel>();
    Type::Register<ScaleSlider>();
    Type::Register<ScreenShapeSize>();
    Type::Register<ScrollbarEdgeScaling>();
    Type::Register<ScrollRectElement>();
    Type::Register<ShiftSlider>();
    Type::Register<ShowHidePanel>();
    Type::Register<ShowHintController>();
    Type::Register<ShowOnPlatform>();
    Type::Register<SimpleImageButton>();
    Type::Register<SimpleTextButton>();
    Type::Register<SizeSlider>();
    Type::Register<SliderTrack>();
    Type::Register<SmartVideoButton>();
    Type::Register<SoaringText>();
    Type::Register<SoaringTextItems>();
    Type::Register<SpriteOutline>();
    Type::Register<SpriteSlider>();
    Type::Register<SpriteText>();
    Type::Register<SpriteToggle>();
    Type::Register<TabItem>();
    Type::Register<TextExtended>();
    Type::Register<TextSlave>();
    Type::Register<TightImage>();
    Type::Register<TiledLayoutElement>();
    Type::Register<TiledLayoutGroup>();
    Type::Register<ToggleSlider>();
    Type::Register<TutorialArrow>();
    Type::Register<TutorialHand>();
    Type::Register<UIAwait>();
    Type::Register<UIAssetLoader>();
    Type::Register<UIExpSlider>();
    Type::Register<UIMultistageItem>();
    Type::Register<UIMultistageSlider>();
    Type::Register<UITimeSlider>();
    Type::Register<UIValueSlider>();
    Type::Register<UIVideoButton>();
    Type::Register<VideoRotatingButton>();
    Type::Register<WindowBackground>();
    Type::Register<WindowBackgroundLayered>();
    Type::Register<WindowBackgroundLayeredElement>();
    // The base that EntityWindowBase names in its Describe. That derived class has no line here,
    // as it belongs to the entity code.
    Type::Register<WindowBase>();
    Type::Register<WindowBlocker>();
    Type::Register<WindowLink>();
    Type::Register<WindowModeSwitcher>();

    // The function is passed by name and not called here. BindingConverter has a hook but no
    // registration above, whereas FloatingGUI and GUIManager have both, so the two lists must be
    // maintained separately.
    Hooks::Reset(BindingConverter::Reset);
    Hooks::Reset(FloatingGUI::Reset);
    Hooks::Reset(GUIManager::Reset);
}

}  // namespace Tolvar::SDK

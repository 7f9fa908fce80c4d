#pragma once

#include <optional>

#include "gui/lists/GUIItem.h"
#include "gui/lists/IBindableViewModel.h"

namespace Engine {
class Image;
class Material;
class Sprite;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class ILabeledIcon;

/// A list item with an icon and a label.
class IconPrefab : public GUIItem, public IBindableViewModel {
public:
    static void Describe(TypeBuilder<IconPrefab>& type);

    using GUIItem::Init;
    /// An empty `label` hides the text panel. The text keeps its colour unless `textColor` is given, which is usually
    /// FontColorSettings::StandartColor().
    virtual void Init(Ref<Sprite> icon, const std::string& label, std::optional<Color> textColor = {});
    /// A null `icon` is shown as "?".
    void Init(const Shared<ILabeledIcon>& icon, std::optional<Color> textColor = {});
    void SetImage(Ref<Sprite> sprite);

    /// An inactive icon is drawn in grey.
    bool IsActive() const { return active; }
    void SetActive(bool isActive);
    float TextSize() const;
    void SetTextSize(float size);

    const Value& DataContext() const override { return dataContext; }
    void SetDataContext(const Value& data) final;

    void OnEnable() override;

protected:
    /// Displays `data`. Overrides handle their own kinds of data first, then call the base.
    virtual void ApplyDataContext(const Value& data);
    virtual void SetAnimSpeed(float speed);
    /// If the appear animation is delayed, the sound is played when that starts.
    void BeginInit();

    Ref<Image> image;
    Ref<Label> text;             // optional
    Ref<SceneObject> textPanel;  // the text's frame; if null, only the text is hidden
    Ref<StateAnimator> itemAnim;
    bool useAnimDelay = false;

private:
    Routine<> Appear();

    bool active = true;
    Ref<Material> ownMaterial;  // the original material, saved while greyed out
    Value dataContext;
};

}  // namespace Tolvar::SDK

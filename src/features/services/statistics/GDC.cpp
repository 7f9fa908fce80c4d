/*
 * Examines the images and sprite views in the scene, pass after pass, while
 * Statistics::isFirstWaveLog holds. Track drives it: Collect fills `users`, `_textures` and
 * `_atlases` through Examine, Report turns them into one error message, and the three lists are
 * emptied for the next pass. `_reported` outlives the passes, so that a finding isn't logged
 * again. The routines pause between pieces of work, which is why objects are held by Ref and
 * tested again before use.
 */
#include "services/statistics/GDC.h"

#include <algorithm>

#include "core/facades/Statistics.h"
#include "engine/assets/Catalogue.h"
#include "engine/canvas/Image.h"
#include "engine/drawing/SpriteView.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"

namespace Tolvar::SDK {

namespace {

// Limits on a texture's width plus height, in pixels.
constexpr int LeastPageSize = 1537, MostStandAloneSize = 3000;
constexpr int ViewsPerFrame = 12;
constexpr double ScanPauseSeconds = 0.001;

bool IsInAtlasFolder(const Texture& texture) { return texture.AssetId().starts_with("atlas/"); }
bool IsPacked(const Texture& texture) { return IsInAtlasFolder(texture) || texture.Name().starts_with("atlas-"); }

/// Returns an empty string unless the texture is an atlas page. In a name with dashes, the atlas is the last field but
/// one.
std::string AtlasNameOf(const Texture& texture) {
    if (IsInAtlasFolder(texture)) return texture.Name();
    // An unpacked texture counts as a page by size alone: 1024 by 1024 gives 2048 and passes, 1024
    // by 512 gives 1536 and doesn't.
    if (!IsPacked(texture) && texture.Width() + texture.Height() < LeastPageSize) return {};
    // "atlas-ui-0" is cut to "atlas-ui" and then to "ui". A name without dashes comes through
    // whole, because rfind's npos keeps all of it here and wraps to 0 below.
    const std::string head = texture.Name().substr(0, texture.Name().rfind('-'));
    return head.substr(head.rfind('-') + 1);
}

}  // namespace

void GDC::Describe(TypeBuilder<GDC>& type) {
    type.Name("Tolvar.SDK.GDC").Base<Component>().Field("firstScene", &GDC::firstScene);
}

void GDC::CreateCheckObject() {
    if (Scenes::FindFirst<GDC>(Search::All)) return;
    SceneObject& counter = SceneObject::Create("Atlas Counter");
    // Track runs on this object and has to continue across scene changes.
    counter.SurviveSceneLoads();
    counter.Add<GDC>();
}

bool GDC::DeliverableResourceExists(std::string_view key) { return !Catalogue::FindAll(key).empty(); }

std::string GDC::Hierarchy(const SceneObject& target) {
    return target.Parent() != nullptr ? Hierarchy(*target.Parent()) + '.' + target.Name() : target.Name();
}

void GDC::OnStart() { Start(Track()); }

Routine<> GDC::Track() {
    while (!Scenes::Active() || Scenes::Active()->Name() == firstScene) co_await RealSeconds(1);
    co_await RealSeconds(1);
    // Tested between passes only, so a pass that has begun is finished after the log is switched
    // off.
    while (Statistics::isFirstWaveLog) {
        co_await Collect();
        // Examine adds at most one atlas per texture. Equal counts therefore mean that each
        // texture gave a different atlas name, and the report is skipped.
        if (_atlases.size() < _textures.size()) co_await Report();
        users.clear();
        _textures.clear();
        _atlases.clear();
        co_await RealSeconds(0.1);
    }
    GetObject().Destroy();
}

Routine<> GDC::Collect() {
    std::vector<Ref<Component>> views;
    for (const Ref<Image>& image : Scenes::FindAll<Image>()) views.emplace_back(image.Get());
    for (const Ref<SpriteView>& view : Scenes::FindAll<SpriteView>()) views.emplace_back(view.Get());
    for (size_t i = 0; i < views.size(); ++i) {
        // The view may have been destroyed during a pause since the list was made.
        if (views[i]) Examine(*views[i]);
        // With 30 views it pauses after the 12th and the 24th.
        if ((i + 1) % ViewsPerFrame == 0) co_await RealSeconds(ScanPauseSeconds);
    }
}

void GDC::Examine(Component& view) {
    const auto* image = dynamic_cast<const Image*>(&view);
    if (image != nullptr && !image->IsEnabled()) return;
    // The cast relies on Collect, which passes nothing but images and sprite views.
    const Ref<Sprite> sprite = image != nullptr ? image->GetSprite() : static_cast<SpriteView&>(view).GetSprite();
    const Ref<Texture> texture = sprite ? sprite->Picture() : Ref<Texture>();
    if (!texture) return;
    // Recorded before the duplicate test below, because FindUsers needs every view of a texture,
    // not just the first.
    users.push_back({&view, texture, image != nullptr});
    if (std::ranges::find(_textures, texture) != _textures.end()) return;
    _textures.push_back(texture);
    const std::string atlas = AtlasNameOf(*texture);
    if (!atlas.empty() && std::ranges::count(_atlases, atlas) == 0) _atlases.push_back(atlas);
}

// Textures and views may be destroyed during any wait.
Routine<> GDC::Report() {
    std::string summary = fmt::format("textures: {} .. ", _textures.size()), findings;
    for (const Ref<Texture>& texture : _textures) {
        if (texture) summary += texture->Name() + "; ";
    }
    for (const std::string& atlas : _atlases) {
        const std::string finding = FindSplitAtlas(atlas);
        findings += finding;
        if (!finding.empty()) co_await RealSeconds(ScanPauseSeconds);
    }
    for (const Ref<Texture>& texture : _textures) {
        const std::string finding = texture ? FindUsers(*texture) : "";
        findings += finding;
        if (!finding.empty()) co_await RealSeconds(ScanPauseSeconds);
    }
    // The summary only gives context, so it isn't logged without a finding.
    if (!findings.empty()) Log::Error("{}{}", summary, findings);
}

std::string GDC::FindSplitAtlas(const std::string& atlas) {
    const auto pages = std::ranges::count_if(_textures, [&](const Ref<Texture>& texture) {
        return texture && texture->Name().find('-' + atlas + '-') != std::string::npos;
    });
    // The name is inserted only if there are two pages or more, so an atlas with one page now can
    // still be reported in a later pass.
    return pages >= 2 && _reported.insert(atlas).second ? fmt::format("\r\nAtlas {}: {}\r\n", atlas, pages) : "";
}

std::string GDC::FindUsers(const Texture& texture) {
    // 2048 by 1024 gives 3072 and is left out, while 1024 by 1024 is looked at.
    if (IsPacked(texture) || texture.Width() + texture.Height() > MostStandAloneSize) return {};
    const bool isDelivered = DeliverableResourceExists(texture.Name()) || DeliverableResourceExists(texture.AssetId());
    std::string paths;
    for (const User& user : users) {
        if (!user.view || !user.texture || user.texture->Name() != texture.Name()) continue;
        // A delivered texture excuses images only. Sprite views that use it are still listed.
        if (user.isImage && isDelivered) continue;
        const std::string path = Hierarchy(user.view->GetObject());
        if (_reported.insert(path).second) paths += "\r\n" + path + "\r\n";
    }
    return paths.empty() ? "" : "\r\n" + texture.Name() + ": " + paths;
}

}  // namespace Tolvar::SDK

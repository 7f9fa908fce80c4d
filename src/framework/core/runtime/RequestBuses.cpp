/*
 * Defines the static events that carry requests for toasts, dialogs, effects and sounds from
 * callers to listeners.
 */
#include "core/runtime/AudioController.h"
#include "core/runtime/Effects.h"
#include "core/runtime/Messages.h"

namespace Tolvar::SDK {

// `constinit` makes these events ready before any dynamic initialisation, so static objects
// elsewhere can use them in any order.
constinit StaticEvent<const std::string&, float> Messages::OnMessageShowRequested;
constinit StaticEvent<> Messages::OnMessageHideRequested;
constinit StaticEvent<const Messages::Dialog&, bool> Messages::OnDialogRequested;
constinit StaticEvent<Vec3, std::string_view> Effects::OnEffectRequested;
constinit StaticEvent<Ref<SceneObject>(Vec3, std::string_view)> Effects::OnPuffRequested;
constinit StaticEvent<std::string_view, float> AudioController::OnAudioRequested2D;
constinit StaticEvent<const AudioController::Request3D&> AudioController::OnAudioRequested3D;

}  // namespace Tolvar::SDK

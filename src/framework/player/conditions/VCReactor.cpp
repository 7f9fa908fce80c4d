#include "player/conditions/VCReactor.h"

namespace Tolvar::SDK {

void VCReactor::Describe(TypeBuilder<VCReactor>& type) {
    type.Base<Component>().Field("TargetVersion", &VCReactor::targetVersion);
}

void VCPackBase::Describe(TypeBuilder<VCPackBase>& type) {
    type.Field("AnyVersion", &VCPackBase::AnyVersion).Field("UpdateTo", &VCPackBase::UpdateTo);
}

void VCSerializationConverter::Describe(TypeBuilder<VCSerializationConverter>& type) {
    type.Base<Component>().Field("TargetVersion", &VCSerializationConverter::targetVersion);
}

void VCSerializationConverter::OnEnable() {
    Player::SerializationConverter.Add<&VCSerializationConverter::ValidateSaveFile>(this);
}

void VCSerializationConverter::OnDisable() {
    Player::SerializationConverter.Remove<&VCSerializationConverter::ValidateSaveFile>(this);
}

void VCSerializationConverter::ValidateSaveFile(PlayerStoredBase& component, Shared<JsonObject>& global,
                                                Shared<JsonObject>& scene, SerializationSystem systemInSave) {
    if (VCReactor::IsCrossed(targetVersion, Player::Current()->VersionLoaded())) {
        CallVersionChanged(component, global, scene, systemInSave);
    }
}

}  // namespace Tolvar::SDK

/*
 * Describes the fields of the version migration classes and runs the save converter. While
 * enabled, the converter is subscribed to the player's conversion event and passes on sections
 * only from saves older than its target version.
 */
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

void VCSerializationConverter::ValidateSaveFile(const Player::SavedSections& saved) {
    // With a target of 1.3 and a running version of 1.4, a save from 1.2 is converted, but one
    // from 1.3 is not.
    if (VCReactor::IsCrossed(targetVersion, saved.component.GetPlayer()->VersionLoaded())) {
        CallVersionChanged(saved.component, saved.global, saved.scene, saved.systemInSave);
    }
}

}  // namespace Tolvar::SDK

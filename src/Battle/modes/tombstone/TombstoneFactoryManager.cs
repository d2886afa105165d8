/*
 * Joins the duel rules of DuelFactory to the dynamic camera and the tombstone field.
 */
namespace Fablemarch.Battle;

public sealed class TombstoneFactoryManager : DuelFactory<DynamicCameraManager, TombstoneSettingManager>;

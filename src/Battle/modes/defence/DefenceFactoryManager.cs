/*
 * Closes the generic defence factory over DefenceSettingManager and adds nothing to it.
 */
namespace Fablemarch.Battle;

public sealed class DefenceFactoryManager : DefenceFactory<DefenceSettingManager>;

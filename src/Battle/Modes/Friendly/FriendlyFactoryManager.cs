/*
 * Sets up a friendly battle like a league battle, except that FriendlySettingManager prepares the
 * stage.
 */
namespace Fablemarch.Battle;

public sealed class FriendlyFactoryManager : LeagueFactoryManager
{
    protected override ISettingManager CreateStageSetup() => new FriendlySettingManager();
}

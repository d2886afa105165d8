/*
 * Reads the start options, then loads the scene StartFlow, where the sign-in runs.
 */
namespace Fablemarch.Lobby;

/// <summary>Scene that starts the game itself, exactly as for players.</summary>
public sealed class GameStartExhibit : Exhibit
{
    public override string About =>
        "the game: as=NAME signs in by this name without a password, tap=jpn/Paper,Ok presses buttons";

    public override float Moment => 6;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings)
    {
        // Options come before the scene, because LogInHandler chooses the version for ReqKey and
        // the way in by Developer.
        LogInHandler.ReadOptions(settings);
        PlatformService.ReadOptions(settings);
        FirebasePush.ReadOptions(settings);
        loop.Scenes.Load("StartFlow");
    }
}

using System.Globalization;
using Fablemarch.Game.Kesto;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Skips a tutorial up to the next step that needs a decision of the player. The server names this step.
/// </summary>
public sealed class TutorialSkip : BackgroundRequest
{
    public int play_id { get; set; }

    protected override string[] Needed => ["play_id"];

    public static void Request(int id) =>
        HttpAgent.NEW.Request<TutorialSkip>("play_id", id.ToString(CultureInfo.InvariantCulture), null,
            checkState: false, needData: false);

    public override void Succeed()
    {
        var manager = TutorialManager.Instance;
        int skipped = SentInt("play_id");
        if (play_id != 0 && play_id != TutorialScript.LAST_TUTORIAL_ID)
        {
            manager.isPlay = false;
            manager.SetActiveTutorialID(skipped, play_id);
            manager.goTutorialIndex(play_id);
            return;
        }
        if (play_id == 0) manager.close(immediately: false);
        manager.Follow(skipped, play_id); // No step is left, so this ends the tutorial.
    }

    public override void Failed() => PopupMessage.MSG_TOP_PARENT("", Lang.MSG("NetworkError"), true, SceneUtil.Quit);
}

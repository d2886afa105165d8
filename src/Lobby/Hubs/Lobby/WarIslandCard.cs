namespace Fablemarch.Lobby;

/// <summary>
/// Button to the war island, the screen that leads to defence, summon and conquest battles. It alternates between
/// pictures of the island and of the player's super monster.
/// </summary>
public sealed class WarIslandCard : Component
{
    const float FadeSpeed = 0.8f; // One picture fades into the other at this share per second.
    const float PictureSeconds = 5; // Seconds for which each picture is shown.

    (int Left, int Most)? shown; // The numbers on the label.

    public required ScenePreview WarIslandImage { get; set; }
    public required ScenePreview SuperMonster { get; set; }

    /// <summary>Label with the number of today's remaining battles, defence and summon together.</summary>
    public required Label Tries { get; set; }

    protected override void OnShow()
    {
        shown = null;
        string? monster = StageUnitScript.GET(UserRecord.Instance.SummonID)?.template;
        Object.Part("Tries").Active = !LobbyDestinations.All["WarislandButton"].IsLocked;
        SuperMonster.Object.Active = monster != null;
        Fade(0);
        if (monster == null) return;
        SuperMonster.Preparing = place => place.Part<Figure>("Giant").Model = Loop.Assets.Load<Model>(monster);
        Start(TakeTurns());
    }

    /// <summary>Updates the number of battles, which also changes when a new day begins.</summary>
    protected override void OnFrame()
    {
        var record = UserRecord.Instance;
        var left = Math.Max(0, record.GetRemainDefenceChallengeCount());
        var most = record.GetMaxDefenceChallengeCount();
        if (UserData.Instance.IsCompletedStage(SummonRanks.UnlockStage))
        {
            left += Math.Max(0, record.GetRemainSummonChallengeCount());
            most += record.GetMaxSummonChallengeCount();
        }
        if (shown == (left, most)) return;
        shown = (left, most);
        Tries.Text = Lang.Format("SQUARE_DRUMROCK", left, most);
    }

    /// <summary>Shows the giant and the bridge in turn.</summary>
    IEnumerator<Wait> TakeTurns()
    {
        for (bool isGiant = true; ; isGiant = !isGiant)
        {
            yield return Wait.Seconds(PictureSeconds);
            yield return Wait.Over(1 / FadeSpeed, share => Fade(isGiant ? share : 1 - share));
        }
    }

    /// <summary>
    /// Fades only the super monster, which lies over the picture of the island. Fading both would show the background
    /// through them.
    /// </summary>
    void Fade(float monster) => SuperMonster.Object.GetOrAdd<Group>().Alpha = monster;
}

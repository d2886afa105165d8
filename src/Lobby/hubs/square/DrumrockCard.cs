namespace Fablemarch.Lobby;

/// <summary>The window to Drumrock: now the rock itself, now the colossal that the player has woken there.</summary>
public sealed class DrumrockCard : Component
{
    const float Pace = 0.8f, Rest = 5;

    public required Vista WarIslandImage { get; set; }
    public required Vista SuperMonster { get; set; }
    public required Label Tries { get; set; }

    protected override void OnShow()
    {
        var record = UserRecord.Instance;
        var (left, most) = UserData.Instance.IsCompletedStage(Colossals.FromTale) // Until then there is only the bridge.
            ? (record.GetRemainSummonChallengeCount(), record.GetMaxSummonChallengeCount())
            : (record.GetRemainDefenceChallengeCount(), record.GetMaxDefenceChallengeCount());
        Tries.Text = Lang.FILLED("SQUARE_TRIES", Math.Max(0, left), most);
        string? giant = StageUnitScript.GET(record.SummonID)?.template;
        Object.Part("Tries").Active = !Doors.All["WarislandButton"].IsLocked;
        SuperMonster.Object.Active = giant != null;
        Fade(0);
        if (giant == null) return;
        SuperMonster.Opening = place => place.Part<Figure>("Giant").Model = Loop.Assets.Load<Model>(giant);
        Start(TakeTurns());
    }

    IEnumerator<Wait> TakeTurns()
    {
        for (bool isGiant = true; ; isGiant = !isGiant)
        {
            yield return Wait.Seconds(Rest);
            for (float time = 0; time < 1; time += Pace * Clock.Delta)
            {
                Fade(isGiant ? time : 1 - time);
                yield return Wait.Frame;
            }
            Fade(isGiant ? 1 : 0);
        }
    }

    /// <summary>The giant comes over the rock, so that no wall shines through.</summary>
    void Fade(float giant) => SuperMonster.Object.GetOrAdd<Group>().Alpha = giant;
}

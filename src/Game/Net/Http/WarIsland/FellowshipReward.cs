namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that collects a mod when the player has enough fellowship points, which he gets for battles, and raises his
/// fellowship level.
/// </summary>
public sealed class FellowshipReward : HttpHandler
{
    /// <summary>
    /// Whether the game waits for the reply to such a request. Further requests are ignored until then.
    /// </summary>
    public static bool IsSending { get; private set; }

    public int mod_id { get; set; }

    public bool mod_message { get; set; }

    protected override string[] Needed => ["mod_id"];

    /// <param name="kind">Number of a <see cref="FellowshipKind"/>.</param>
    public static void Request(int kind, Action<FellowshipReward>? callback)
    {
        if (IsSending) return;
        IsSending = true;
        Ask(new { kind }, callback);
    }

    public override void Succeed()
    {
        IsSending = false;
        var record = UserRecord.Instance;
        var (name, level) = ("", 0);
        switch ((FellowshipKind)SentInt("kind"))
        {
            case FellowshipKind.Summon:
                record.IncFellowshipSummonLv();
                (name, level) = ("KAREN_NAME", record.FellowshipSummonLv);
                break;
            case FellowshipKind.Defence:
                record.IncFellowshipDefenceLv();
                (name, level) = ("JOE_NAME", record.FellowshipDefenceLv);
                break;
            case FellowshipKind.Conquest:
                record.IncFellowshipConquesCompetitiontLv();
                (name, level) = ("KIM_NAME", record.FellowshipConquestCompetitionLv);
                break;
        }
        UserData.Instance.IncResouce(RewardPlace.Fellowship,
            new AddResourceData().AddMod(NotByMail(mod_id, mod_message)),
            FormattableString.Invariant($"{name},{level}"), true);
    }

    public override void Failed()
    {
        IsSending = false;
        base.Failed();
    }

    internal static new void ResetStatics() => IsSending = false;
}

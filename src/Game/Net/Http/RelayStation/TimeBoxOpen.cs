namespace Fablemarch.Game.Net.Http;

/// <summary>Request that collects the rewards of the time box, which fills again after some hours.</summary>
public sealed class TimeBoxOpen : HttpHandler
{
    public int r_gold { get; set; }

    public int r_chip { get; set; }

    public int r_mod { get; set; }

    /// <summary>Whether the mod from the box was sent by mail.</summary>
    public bool mod_message { get; set; }

    /// <summary>Time at which the box can be opened again, in Unix seconds.</summary>
    public double next_time { get; set; }

    protected override string[] Needed => ["r_gold", "r_chip", "r_mod", "next_time"];

    public static void Request(Action<TimeBoxOpen>? callback) => Ask(new { t = 1 }, callback);

    public override void Succeed()
    {
        var user = UserData.Instance;
        user.IncResouce(RewardPlace.TimeBox,
            new AddResourceData().AddGold(r_gold).AddChip(r_chip).AddMod(NotByMail(r_mod, mod_message)),
            user.ValidSuperPassTime() ? "superpass" : "normal", true);
        user.SetTimeBoxTime(next_time);
    }
}

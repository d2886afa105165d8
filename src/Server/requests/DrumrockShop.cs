using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>One more try, a little luck, and gifts of friends.</summary>
[Answers("Game")]
static class DrumrockShop
{
    const int Bridge = 0, Colossal = 1, Stones = 2, MostCharges = 3;

    public static object ContentPlayCharge(Call call)
    {
        var (account, records) = (call.Account, call.Account.Records);
        int kind = call.Int("kind"),
            bought = kind switch
            {
                Bridge => records.d_d_p_c,
                Colossal => records.d_s_p_c,
                Stones => account.Tombstone.d_t_p_c,
                _ => throw new Refusal(ErrorCode.Unclear)
            };
        if (bought >= MostCharges) throw new Refusal(ErrorCode.Unclear);
        account.Pay(ballSuper: call.World.Economy.prices.extra_play_ball_super);
        if (kind == Bridge) records.d_d_p_c++;
        else if (kind == Colossal) records.d_s_p_c++;
        else account.Tombstone.d_t_p_c++;
        return call.WithTotals();
    }

    public static object ContentSuperDiceUp(Call call)
    {
        var (account, records) = (call.Account, call.Account.Records);
        int kind = call.Int("kind");
        if (kind switch { Bridge => records.d_d_u, Colossal => records.s_d_u, Stones => account.Tombstone.t_d_u, _ => true })
            throw new Refusal(ErrorCode.Unclear);
        account.Pay(ballSuper: call.World.Economy.prices.extra_play_ball_super);
        if (kind == Bridge) records.d_d_u = true;
        else if (kind == Colossal) records.s_d_u = true;
        else account.Tombstone.t_d_u = true;
        return call.WithTotals();
    }

    public static object FellowshipReward(Call call)
    {
        var (records, world) = (call.Account.Records, call.World);
        int kind = call.Int("kind");
        var (exp, level) = kind switch
        {
            0 => (records.s_f_e, records.s_f_l),
            1 => (records.d_f_e, records.d_f_l),
            2 => (records.q_p_f_e, records.q_p_f_l),
            _ => throw new Refusal(ErrorCode.Unclear)
        };
        if (level >= 100 || exp < world.Drumrock.FriendshipOf(level + 1)) throw new Refusal(ErrorCode.Missing);
        level++;
        if (kind == 0) records.s_f_l = level;
        else if (kind == 1) records.d_f_l = level;
        else records.q_p_f_l = level;
        int mod_id = call.Any("mod", level is 50 or 100 ? Super : level % 10 == 0 ? Legendary : Rare);
        return new { mod_id,
            mod_message = call.Give("mod", mod_id,
                new(Origin.Place.Fellowship, kind switch { 0 => "KAREN_NAME", 1 => "JOE_NAME", _ => "KIM_NAME" }, $"{level}")) };
    }
}

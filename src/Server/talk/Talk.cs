namespace Fablemarch.Server;

/// <summary>What everybody on this server says to everybody.</summary>
[Hears(Circle.Talk, nameof(NormalConnect))]
static class Talk
{
    public static object NormalConnect(Call call) => new { t_h = Array.Empty<object>(), n_h = Array.Empty<object>(), s_h = Array.Empty<object>() };

    public static object? NormalChat(Call call)
    {
        call.Lines.Tell(Circle.Talk, nameof(NormalChat), new { nickname = call.Account.Nickname, msg = call.Text("msg"), time = Seconds(call) }, call.Lines.Listeners(Circle.Talk));
        return null;
    }

    static long Seconds(Call call) => new DateTimeOffset(call.Now, TimeSpan.Zero).ToUnixTimeSeconds();
}

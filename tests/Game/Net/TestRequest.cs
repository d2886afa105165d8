using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

/// <summary>A request that records its result.</summary>
public sealed class TestRequest : HttpHandler
{
    public static List<string> Heard { get; } = [];

    public int size { get; set; } = 1;

    public override void Succeed() => Heard.Add($"succeeded {size} {HasMembers("size")}");

    public override void Failed() => Heard.Add($"failed {E:D}");

    public override void Resend() => Heard.Add("sent again");
}

namespace Fablemarch.Game.Net.Http;

/// <summary>Trades a proof of who the player is for a password, and logs in with it. One at a time is on its way.</summary>
public abstract class SignInRequest : HttpHandler
{
    static Action<ErrorCode>? failed;

    public string bin { get; set; } = "";

    protected override string[] Needed => ["bin"];

    public override void Succeed()
    {
        failed = null;
        Remember();
        Login.Request(Decipher<Result>(bin).map["otp"]);
    }

    public override void Failed()
    {
        var tell = failed;
        failed = null;
        tell?.Invoke(E);
    }

    protected static void Ask<T>(object proof, Action<ErrorCode>? failCallback) where T : SignInRequest, new()
    {
        failed = failCallback;
        HttpAgent.NEW.RequestAuth<T>(new() { ["bin"] = Encipher(proof) }, null);
    }

    /// <summary>By which way he comes in again.</summary>
    protected virtual void Remember() { }

    sealed record Result(Dictionary<string, string> map);
}

namespace Fablemarch.Game.Net.Http;

/// <summary>Exchanges a proof of the player's identity for a one-time password and signs in with it. Only one such request can be open.</summary>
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

    /// <summary>Stores the way of signing in for the next start.</summary>
    protected virtual void Remember() { }

    sealed record Result(Dictionary<string, string> map);

    internal static new void ResetStatics() => failed = null;
}

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Base class of sign-in requests. They exchange a proof of identity for a one-time password, and sign in with that.
/// Only one can be open at a time.
/// </summary>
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

    /// <summary>Saves the chosen way of signing in, so that the next start uses it.</summary>
    protected virtual void Remember() { }

    sealed record Result(Dictionary<string, string> map);

    internal static new void ResetStatics() => failed = null;
}

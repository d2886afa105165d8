using System.Globalization;

namespace Fablemarch.Game.Net.Http;

/// <summary>Where messages reach the player while he does not play.</summary>
public sealed class FcmRegister : HttpHandler
{
    public static void Request(string nickname, string reg_id) => HttpAgent.NEW.RequestAuth<FcmRegister>(
        new() { ["nickname"] = nickname, ["reg_id"] = reg_id, ["lang"] = SettingManager.Instance.getLocal().ToString(CultureInfo.InvariantCulture) }, null);

    public override void Failed() { }
}

/*
 * Sends the nickname, reg_id and language setting without a callback, and drops a failure
 * silently.
 */
using System.Globalization;

namespace Fablemarch.Game.Net.Http;

/// <summary>Request that registers the device for push messages.</summary>
public sealed class FcmRegister : BackgroundRequest
{
    /// <summary>
    /// The invariant culture keeps lang independent of the device's regional format.
    /// </summary>
    public static void Request(string nickname, string reg_id) => HttpAgent.NEW.RequestAuth<FcmRegister>(
        new() { ["nickname"] = nickname, ["reg_id"] = reg_id,
            ["lang"] = SettingManager.Instance.getLocal().ToString(CultureInfo.InvariantCulture) }, null);

    public override void Failed() { }
}

using System.Net.NetworkInformation;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Fablemarch.Desktop;

/// <summary>
/// Updates the engine's <see cref="Device"/>: fixed properties at the start, battery and network every few seconds.
/// </summary>
sealed unsafe class DeviceMonitor
{
    const double SecondsBetweenQueries = 10;

    readonly int memory = SDL_GetSystemRAM();
    readonly string? language = Language();
    Device device = new();
    double askedAt = double.MinValue;

    /// <summary>Returns the charge of the battery in percent; below 0 if there is none.</summary>
    internal Func<int> ReadCharge { get; init; } = static () =>
    {
        int percent;
        SDL_GetPowerInfo(null, &percent);
        return percent;
    };

    /// <summary>Sets the fixed properties of the device, and updates it from then on.</summary>
    public void Watch(Device watched)
    {
        device = watched;
        if (memory > 0) device.Memory = memory;
        if (language != null) device.Language = language;
        device.Browse = page => SDL_OpenURL(page);
    }

    public void Update(double now)
    {
        if (now - askedAt < SecondsBetweenQueries) return;
        askedAt = now;
        int percent = ReadCharge();
        device.Battery = percent < 0 ? -1 : percent / 100f;
        device.Network = FindNetwork();
    }

    static Network FindNetwork()
    {
        var found = Network.None;
        foreach (var way in NetworkInterface.GetAllNetworkInterfaces())
        {
            if (way.OperationalStatus == OperationalStatus.Down
                || way.NetworkInterfaceType == NetworkInterfaceType.Loopback)
            {
                continue;
            }
            if (way.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2)
                found = Network.Mobile;
            else return IsWireless(way) ? Network.Wireless : Network.Cable;
        }
        return found;
    }

    /// <summary>Linux describes a wireless connection like one with a cable, but has an extra folder for it.</summary>
    static bool IsWireless(NetworkInterface way) =>
        way.NetworkInterfaceType == NetworkInterfaceType.Wireless80211
        || Directory.Exists($"/sys/class/net/{way.Name}/wireless");

    /// <summary>
    /// Language of the player's system in two letters. Null if unknown, and for traditional Chinese, which the game
    /// doesn't have.
    /// </summary>
    public static string? Language()
    {
        int count;
        var wishes = SDL_GetPreferredLocales(&count);
        if (wishes == null) return null;
        string? first = count > 0
            ? Readable(Marshal.PtrToStringUTF8((nint)wishes[0]->language),
                Marshal.PtrToStringUTF8((nint)wishes[0]->country))
            : null;
        SDL_free(wishes);
        return first;
    }

    /// <summary>
    /// Returns the language, or null for traditional Chinese, which has other characters than the game's texts. A Mac
    /// names the characters in the country, as in Hant_TW.
    /// </summary>
    internal static string? Readable(string? language, string? country)
    {
        if (language != "zh" || country == null) return language;
        bool isTraditional = country is "TW" or "HK" or "MO" || country.StartsWith("Hant");
        return isTraditional ? null : language;
    }
}

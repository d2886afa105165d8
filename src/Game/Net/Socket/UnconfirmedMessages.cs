using System.Text.Json.Serialization;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Messages that the server hasn't confirmed yet. If the connection breaks, the next one sends them again. The server
/// recognizes them by their numbers, so each counts once.
/// </summary>
sealed class UnconfirmedMessages
{
    const int Most = 100;

    /// <summary>
    /// Number of the last message. All connections share it, because a new one can replace another of the same login.
    /// </summary>
    static int lastNumber;

    /// <summary>The messages, oldest first.</summary>
    readonly List<Message> all = [];

    /// <summary>Number of the last message that needs no confirmation any more.</summary>
    public int Confirmed { get; private set; } = lastNumber;

    /// <summary>The messages, oldest first.</summary>
    public IReadOnlyList<Message> All => all;

    /// <param name="Header">Name of the message.</param>
    /// <param name="Time">Real time at which the game wanted to send it.</param>
    /// <param name="Lifetime">See <see cref="Messages.GetLifetime"/>.</param>
    public sealed record Message(int Number, string Header, object? Payload, double Time, float Lifetime)
    {
        public string Text => Write(Header, Payload, Number);

        /// <summary>Whether it would be too late to send the message again.</summary>
        public bool IsExpired => Time + Lifetime < Loop.Current.Clock.RealNow;
    }

    public static string Write(string header, object? payload, int? number) =>
        MessageJson.Write(new Envelope(payload, header, number));

    public Message Add(string header, object? payload, float lifetime)
    {
        if (all.Count == Most) all.RemoveAt(0);
        all.Add(new(++lastNumber, header, payload, Loop.Current.Clock.RealNow, lifetime));
        return all[^1];
    }

    /// <summary>Removes a confirmed message and all before it.</summary>
    /// <returns>False if the message was confirmed before.</returns>
    public bool Confirm(int number)
    {
        if (number <= Confirmed) return false;
        Confirmed = number;
        all.RemoveAll(one => one.Number <= number);
        return true;
    }

    /// <summary>Removes the messages that must not be sent any more.</summary>
    public void RemoveExpired() => all.RemoveAll(static one => one.IsExpired);

    public void Clear() => all.Clear();

    internal static void ResetStatics() => lastNumber = 0;

    /// <summary>A message to the server: payload, name and number. Members that are null aren't sent.</summary>
    sealed record Envelope(
        [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] object? C, string H,
        [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] int? N);
}

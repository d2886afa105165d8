using System.Collections.Frozen;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Registry of all WebSocket messages that the game accepts from the server, by name.</summary>
static class Messages
{
    public static FrozenDictionary<string, Type> All { get; } = new[]
    {
        typeof(BattleLog), typeof(CheckConnect), typeof(NormalConnect), typeof(NormalChat), typeof(NormalChatReport),
        typeof(NormalMacroChat),
        typeof(SystemChat),
        typeof(Connect), typeof(ClanAnswer), typeof(ClanChat), typeof(ClanEventChat), typeof(ClanMacroChat),
        typeof(ExitMember),
        typeof(ConquestLogin), typeof(ConquestCreate), typeof(ConquestJoin), typeof(ConquestInvite),
        typeof(ConquestInviteJoin),
        typeof(ConquestInviteDecline), typeof(ConquestExile),
        typeof(ConquestExit), typeof(ConquestMandate),
        typeof(ConquestReady), typeof(ConquestSecret), typeof(ConquestMacroChat), typeof(ConquestFight),
        typeof(ConquestRest), typeof(ConquestSignal),
        typeof(ConquestRecord),
    }.ToFrozenDictionary(type => type.Name);

    /// <summary>
    /// For how many seconds the game sends a message again if the connection breaks before the server has confirmed it.
    /// 0: it is sent only once. All other messages are sent again until they are confirmed.
    /// </summary>
    static readonly FrozenDictionary<string, float> lifetimes = new Dictionary<string, float>
    {
        // The game sends them anew over each connection.
        [nameof(NormalConnect)] = 0, [nameof(Connect)] = 0, [nameof(ConquestLogin)] = 0, [nameof(CheckConnect)] = 0,
        [nameof(BattleLog)] = 0, [nameof(ConquestJoin)] = 0,
        // They would surprise others if they came later.
        [nameof(ConquestMacroChat)] = 30, [nameof(ConquestReady)] = 30, [nameof(ConquestSignal)] = 30,
        [nameof(ConquestInvite)] = 30,
        [nameof(ConquestSecret)] = 30, [nameof(ConquestMandate)] = 30, [nameof(ConquestExile)] = 30,
        // They cost gold, and the player has done something else since.
        [nameof(ConquestCreate)] = 30, [nameof(ConquestRest)] = 30, [nameof(ConquestInviteJoin)] = 60,
        // News.
        [nameof(SystemChat)] = 600, [nameof(ClanEventChat)] = 600,
    }.ToFrozenDictionary();

    public static float GetLifetime(string message) => lifetimes.GetValueOrDefault(message, float.PositiveInfinity);

    /// <summary>Whether a message signs the player in on a connection.</summary>
    public static bool IsSignIn(string? message) =>
        message is nameof(NormalConnect) or nameof(Connect) or nameof(ConquestLogin);
}

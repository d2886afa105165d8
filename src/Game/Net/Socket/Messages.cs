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
}

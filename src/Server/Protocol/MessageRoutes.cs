/*
 * Maps message names and channel closings to static handlers, in two tables that are built once,
 * when the class is first used, and can't change afterwards. Threads can therefore read them
 * without a lock. A handler in the first table gets the request context and returns the reply,
 * while one in the second returns nothing, as no message awaits an answer. Both tables are keyed
 * without regard to each other, so a new channel may need an entry in each.
 */
using System.Collections.Frozen;

namespace Fablemarch.Server;

/// <summary>
/// All WebSocket messages that a game can send: the name of each, its channel, and the method that handles it.
/// </summary>
static class MessageRoutes
{
    /// <summary>
    /// Names are compared exactly, including case, and share one table across the channels:
    /// "Connect" joins the clan channel, so another channel can't use that name. A repeated name
    /// would silently replace the earlier route, because the entries are set by index. Each channel
    /// here has one joining message, such as "ConquestLogin" for the party. "BattleLog" lacks
    /// HasLog despite its name; only "ConquestFight" sets it.
    /// </summary>
    public static FrozenDictionary<string, MessageRoute> All { get; } = new Dictionary<string, MessageRoute>
    {
        ["NormalConnect"] = new(ChannelKind.Talk, ChatMessages.NormalConnect, IsFirst: true),
        ["NormalChat"] = new(ChannelKind.Talk, ChatMessages.NormalChat),
        ["NormalMacroChat"] = new(ChannelKind.Talk, ChatMessages.NormalMacroChat),
        ["SystemChat"] = new(ChannelKind.Talk, ChatMessages.SystemChat),
        ["NormalChatReport"] = new(ChannelKind.Talk, ChatMessages.NormalChatReport),

        ["BattleLog"] = new(ChannelKind.Talk, SpectatorMessages.BattleLog),

        ["Connect"] = new(ChannelKind.Clan, ClanChannel.Connect, IsFirst: true),

        ["ClanChat"] = new(ChannelKind.Clan, ClanChatMessages.ClanChat),
        ["ClanMacroChat"] = new(ChannelKind.Clan, ClanChatMessages.ClanMacroChat),
        ["ClanEventChat"] = new(ChannelKind.Clan, ClanChatMessages.ClanEventChat),

        ["ConquestFight"] = new(ChannelKind.Party, ConquestFightMessages.ConquestFight, HasLog: true),
        ["ConquestRest"] = new(ChannelKind.Party, ConquestFightMessages.ConquestRest),

        ["ConquestLogin"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestLogin, IsFirst: true),
        ["ConquestCreate"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestCreate),
        ["ConquestJoin"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestJoin),
        ["ConquestInviteJoin"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestInviteJoin),
        ["ConquestInviteDecline"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestInviteDecline),
        ["ConquestInvite"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestInvite),
        ["ConquestReady"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestReady),
        ["ConquestSignal"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestSignal),
        ["ConquestSecret"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestSecret),
        ["ConquestMandate"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestMandate),
        ["ConquestExile"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestExile),
        ["ConquestExit"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestExit),
        ["ConquestMacroChat"] = new(ChannelKind.Party, ConquestPartyMessages.ConquestMacroChat)
    }.ToFrozenDictionary();

    /// <summary>Methods that are called when a player's last connection to a channel has closed.</summary>
    public static FrozenDictionary<ChannelKind, Action<RequestContext>> Closed { get; } =
        new Dictionary<ChannelKind, Action<RequestContext>>
        {
            [ChannelKind.Clan] = ClanChannel.HandleClosed,
            [ChannelKind.Party] = ConquestPartyMessages.HandleClosed
        }.ToFrozenDictionary();
}

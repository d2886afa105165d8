namespace Fablemarch.Server;

/// <summary>Purpose of a WebSocket connection, such as chat or party. The first message determines it.</summary>
enum ChannelKind
{
    Talk,
    Clan,
    Party,
}

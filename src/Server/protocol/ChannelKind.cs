namespace Fablemarch.Server;

/// <summary>Purpose of a WebSocket connection. Its first message decides that.</summary>
enum ChannelKind
{
    Talk,
    Clan,
    Party,
}

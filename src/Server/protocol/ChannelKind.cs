namespace Fablemarch.Server;

/// <summary>What a line is for. Its first message tells.</summary>
enum ChannelKind
{
    Talk,
    Clan,
    Party,
}

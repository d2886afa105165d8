namespace Fablemarch.Server;

/// <summary>What a line is for. Its first message tells.</summary>
enum Circle
{
    Talk,
    Company,
    Party,
}

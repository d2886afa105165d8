namespace Fablemarch.Server;

/// <summary>Grade of a clan member, with the numbers that the game knows.</summary>
enum Grade
{
    Waiting = 1,
    Member = 2,
    Mate = 3,
    Captain = 4,
}

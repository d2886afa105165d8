namespace Fablemarch.Server;

/// <summary>As the game numbers them.</summary>
enum Grade
{
    Waiting = 1,
    Member = 2,
    Mate = 3,
    Captain = 4,
}

namespace Fablemarch.Server;

/// <summary>
/// Position of a player in a clan: applicant, member, mate or captain. The game uses the same numbers.
/// </summary>
enum Grade
{
    Waiting = 1,
    Member = 2,
    Mate = 3,
    Captain = 4,
}

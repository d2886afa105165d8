namespace Fablemarch.Server;

/// <summary>
/// Origin of a reward, shown with letters and in the history of rewards. Up to two values are inserted into the
/// displayed text, such as a stage and its number.
/// </summary>
sealed record RewardSource(RewardPlace From, string First = "", string Second = "");

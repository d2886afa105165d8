namespace Fablemarch.Server;

/// <summary>
/// Origin of a reward, shown with letters and in the history. It has up to two values for the text, such as a stage and its number,
/// or a hero and hours.
/// </summary>
sealed record RewardSource(RewardPlace From, string First = "", string Second = "");

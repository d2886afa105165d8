namespace Fablemarch.Server;

/// <summary>Something that waits in the mailbox, because there was no room for it or because it is a present.</summary>
/// <param name="Kind">mod, item, spray, gold and so on.</param>
sealed record Parcel(string Kind, int Value);

namespace Fablemarch.Server;

/// <summary>What a player has asked. Nobody sits behind this server: he is answered by the advice that helps with such things.</summary>
/// <param name="kind">What it is about.</param>
sealed record Question(int seq, string subject, string contents, int kind, string model, string os_info, string run_time, DateTime Asked)
{
    const int Unseen = 1, Seen = 2, Answered = 4;

    static readonly string[] kinds = ["Account", "ConnectAndExecute", "Payment", "Bug", "Restore", "Suggest", "Event", "Etc"];

    public static int Kinds => kinds.Length;

    /// <summary>The text with the advice.</summary>
    public string Answer => $"ANSWER_{kinds[kind]}";

    /// <summary>Somebody opens it after a minute and takes his time, but never an hour.</summary>
    public DateTime AnsweredAt => Asked.AddMinutes(12 + seq * 17 % 40);

    public int StateAt(DateTime now) => now >= AnsweredAt ? Answered : now >= Asked.AddMinutes(1) ? Seen : Unseen;
}

namespace Fablemarch.Server;

/// <summary>
/// A player's question to customer service. It is answered automatically with a text about its subject.
/// </summary>
/// <param name="kind">Subject of the question, as an index in <see cref="kinds"/>.</param>
sealed record Question(int seq, string subject, string contents, int kind, string model, string os_info,
    string run_time, DateTime Asked)
{
    const int StateUnseen = 1; // State of a question in its first minute.
    const int StateSeen = 2; // State of a question until the answer appears.
    const int StateAnswered = 4; // State of a question that was answered.

    static readonly string[] kinds = ["Account", "ConnectAndExecute", "Payment", "Bug", "Restore", "Suggest", "Event",
        "Etc"];

    public static int Kinds => kinds.Length;

    /// <summary>Text key of the answer.</summary>
    public string Answer => $"ANSWER_{kinds[kind]}";

    /// <summary>When the answer appears: 12 to 51 minutes after the question.</summary>
    public DateTime AnsweredAt => Asked.AddMinutes(12 + seq * 17 % 40);

    public int StateAt(DateTime now)
    {
        if (now >= AnsweredAt) return StateAnswered;
        return now >= Asked.AddMinutes(1) ? StateSeen : StateUnseen;
    }
}

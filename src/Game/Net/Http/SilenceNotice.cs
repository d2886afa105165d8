namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Message box that tells the player that the server is silent. It closes by itself when a reply comes. Each silence is
/// told once, however many requests wait.
/// </summary>
public sealed class SilenceNotice
{
    const float UntouchableSeconds = 0.5f; // Time for which a touch that was meant for the closed box has no effect.

    PopupMessage? box;
    bool isQuestion, isTold;
    double askedAt = double.MinValue; // Real time of the last question.

    bool IsOpen => box != null && !box.Destroyed;

    /// <summary>
    /// Tells that a reply takes long. Does nothing if the player has been told since the last one.
    /// </summary>
    public void ShowSlow()
    {
        if (IsOpen || isTold) return;
        Show(PopupMessage.MSG(null, "", Lang.MSG("NetworkSlow"), true, null), isQuestion: false);
    }

    /// <summary>
    /// Asks whether the game should go on sending. The other answer leads to the first page, where the player signs in
    /// again and sees what the server knows. Does nothing if he was asked less than
    /// <see cref="HttpTransport.Patience"/> seconds ago.
    /// </summary>
    public void Ask()
    {
        double now = Loop.Current.Clock.RealNow;
        if ((IsOpen && isQuestion) || now - askedAt < HttpTransport.Patience) return;
        askedAt = now;
        Close();
        var question = PopupMessage.QUESTION_TOP_PARENT(Lang.MSG("NOTICE"), Lang.MSG("NetworkError"), "", true, null,
            static () => GameEnd.DestorySingletonAndGameStart(false))
            .setLabel(Lang.MSG("RESULT_SEND_AGAIN"), Lang.MSG("FIRST_PAGE"));
        // The back key must not lead to the first page.
        question.Object.Get<Popup>()!.CloseAction = question.clickYes;
        Show(question, isQuestion: true);
    }

    public void Close()
    {
        isTold = false;
        if (!IsOpen) return;
        box!.clickClose();
        box = null;
        IgnoreClicks.ON(UntouchableSeconds);
    }

    void Show(PopupMessage newBox, bool isQuestion)
    {
        (box, this.isQuestion) = (newBox, isQuestion);
        isTold = true;
    }
}

namespace Fablemarch.Lobby;

/// <summary>Dials below each other. "Number", "Switch", "Choice" and "Deed" are the patterns of its rows.</summary>
public sealed class DialPanel : Widget
{
    IReadOnlyList<Dial> shown = [];

    public void Show(IReadOnlyList<Dial> dials)
    {
        if (ReferenceEquals(shown, dials)) return;
        shown = dials;
        foreach (var row in Object.Children)
            if (row.Active) row.DestroyNow();
        foreach (var dial in dials)
        {
            var row = Object.Find(dial.IsDeed ? "Deed" : dial.IsSwitch ? "Switch" : dial.Choices.Count > 0 ? "Choice" : "Number")!.Copy(Object);
            row.Name = dial.Key;
            row.Active = true;
            row.Get<DialRow>()!.Show(dial);
        }
    }
}

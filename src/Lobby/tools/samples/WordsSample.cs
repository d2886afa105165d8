namespace Fablemarch.Lobby;

/// <summary>Writes into the label beside it what a bookmark does, where a screen is only to be looked at.</summary>
public sealed class WordsSample : Component
{
    public int Mod { get; set; }

    protected override void OnFirstFrame() => Object.Get<Label>()!.Text = ModScript.GET(Mod)!.GetBuffStrings();
}

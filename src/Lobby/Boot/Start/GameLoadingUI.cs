namespace Fablemarch.Lobby;

/// <summary>Progress screen for the download of content packs.</summary>
public sealed class GameLoadingUI : Screen
{
    public required Label loadingText { get; set; }
    public required Label loadingAllAmountT { get; set; }
    public required Image loadingAllImg { get; set; }
    public required Image loadingOneImg { get; set; }

    /// <summary>Shows how many packs have been downloaded or, if isDownload is false, checked for damage.</summary>
    public void SetAllProgress(int now, int all, bool isDownload)
    {
        loadingText.Key = string.Create(Lang.Notation,
            $"{(isDownload ? "PATCH_UPDATE_FILE_DOWNLOAD" : "PATCH_INTEGRITY_CHECK")}|{now}|{all}");
        loadingAllImg.Amount = all == 0 ? 0 : (float)now / all;
    }

    /// <summary>Shows the progress of all packs together, from 0 to 1.</summary>
    public void SetProgressText(float share) =>
        loadingAllAmountT.Text = string.Create(Lang.Notation, $"{MathF.Max(0, share) * 100:N1}{Lang.PERCENT}");

    /// <summary>Shows the progress of the current pack, from 0 to 1.</summary>
    public void SetProgress(float share) => loadingOneImg.Amount = share;

    protected override void OnCreate()
    {
        SetProgress(0);
        SetProgressText(0);
    }
}

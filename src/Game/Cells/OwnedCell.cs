namespace Fablemarch.Game;

/// <summary>
/// Base class of cells for equipment that the player may own. He can lock a piece, so that it can't be taken apart.
/// </summary>
public abstract class OwnedCell(RecordManager.Kind kind) : Screen
{
    public Label? NameText { get; set; }

    /// <summary>Label for the number of pieces. If it is null, the number is written behind the name.</summary>
    public Label? CountText { get; set; }

    /// <summary>Whether the name is written on paper, and not on a dark label.</summary>
    public bool IsOnPaper { get; set; }

    public SceneObject? New { get; set; }

    public SceneObject? Unlock { get; set; }

    public SceneObject? Lock { get; set; }

    private protected abstract int Owned { get; }

    bool IsLocked => RecordManager.Instance.IsLockItem(kind, Owned);

    private protected virtual bool IsLockable => true;

    public void ChangeLock()
    {
        if (!IsLockable) return;
        RecordManager.Instance.SetLock(kind, Owned, !IsLocked);
        initLock(true);
    }

    public void UpdateNewIcon()
    {
        if (Owned != 0) New!.Active = RecordManager.Instance.IsNewItem(kind, Owned);
    }

    private protected void ShowName(string name, bool isShown)
    {
        NameText!.Object.Active = isShown;
        NameText.Text = IsOnPaper ? UIColor.OnPaper(name) : UIColor.OnDark(name);
        if (CountText != null) CountText.Object.Active = false;
    }

    private protected void ShowCount(string name, int count)
    {
        if (CountText == null) NameText!.Text = UIDefine.TEXT_WITH_COUNT(UIColor.OnDark(name), count);
        else (CountText.Object.Active, CountText.Text) = (true, count.ToString(Notation.Times, Lang.Notation));
        UpdateNewIcon();
    }

    /// <summary>Shows whether the piece is locked.</summary>
    /// <param name="isShown">Whether the lock state is shown. Only the inventory shows it.</param>
    private protected void initLock(bool isShown)
    {
        isShown &= IsLockable;
        Unlock!.Active = isShown && !IsLocked;
        Lock!.Active = isShown && IsLocked;
    }
}

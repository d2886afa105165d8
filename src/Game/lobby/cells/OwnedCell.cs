namespace Fablemarch.Game;

/// <summary>
/// A cell of something that the player may own: it can be locked, so that nobody takes it apart by mistake. Locks are written to
/// the records at once; the screen around saves them.
/// </summary>
public abstract class OwnedCell(RecordManager.Kind kind) : Screen
{
    bool isLock;

    public SceneObject? Unlock { get; set; }

    public SceneObject? Lock { get; set; }

    private protected abstract int Owned { get; }

    private protected virtual bool IsLockable => true;

    public void ChangeLock()
    {
        if (!IsLockable) return;
        RecordManager.Instance.SetLock(kind, Owned, !isLock);
        initLock(true);
    }

    /// <param name="isShown">Only where things are kept; elsewhere both marks are hidden.</param>
    private protected void initLock(bool isShown)
    {
        isShown &= IsLockable;
        if (isShown) isLock = RecordManager.Instance.IsLockItem(kind, Owned);
        Unlock!.Active = isShown && !isLock;
        Lock!.Active = isShown && isLock;
    }

    private protected bool IsNew => RecordManager.Instance.IsNewItem(kind, Owned);
}

namespace Fablemarch.Engine;

/// <summary>Handle of a method call that runs later, once or repeatedly. See <see cref="Component.After"/>.</summary>
public readonly struct DelayedCall
{
    readonly ReusableHandle<Entry> handle;

    internal DelayedCall(Entry entry) => handle = new(entry);

    public bool Pending => handle.Held is { Pending: true };

    public void Cancel() => handle.Held?.Pending = false;

    internal sealed class Entry : Reusable
    {
        public bool Pending { get; set; }
        public Destroyable Owner { get; set; } = null!;
        public Action Action { get; set; } = null!;
        public float Period { get; set; }

        public override void Clear() => (Owner, Action) = (null!, null!);
    }
}

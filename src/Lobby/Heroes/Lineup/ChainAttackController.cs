namespace Fablemarch.Lobby;

/// <summary>
/// Panel that lists the possible chain attacks (combined attacks of up to three heroes) of a lineup. The player chooses
/// one.
/// </summary>
public sealed class ChainAttackController : Screen
{
    LineupManager.KIND lineupkind;

    /// <summary>
    /// Called when the server has accepted the selected chain attack, so that the panel can be closed.
    /// </summary>
    public Action TurnOffAction { get; set; } = () => { };

    public required ScrollArea View { get; set; }
    public required Layout Content { get; set; }
    public required SceneObject NoChainAttackSetDesc { get; set; }

    /// <summary>Returns the names of the heroes in a chain attack, in one line.</summary>
    /// <param name="isNew">Whether the line says that the chain attack has changed.</param>
    public static string NoticeOf(int[] chain, bool isNew)
    {
        if (chain is [0, ..] or []) return Lang.MSG("NO_CHAIN_ATTACK_ATTACKER");
        var names = chain.Where(id => id > 0).Select(id => StageUnitScript.GET(id)?.name);
        return Lang.Format(isNew ? "CHAIN_ATTACK_ATTACKER_SET_NEW" : "CHAIN_ATTACK_ATTACKER_SET_READY",
            string.Join(Lang.GET_COMMA_WITH_SPACE(), names));
    }

    public void SetChainAttackSet(LineupManager.KIND kind)
    {
        lineupkind = kind;
        Object.Active = true;
        var lineups = LineupManager.Instance;
        var sets = LineupManager.ChainAttackSets(lineups.GetLineup(kind, completed: false));
        int[] used = lineups.GetChainAttack(kind);
        int now = sets.FindLastIndex(set => Ids(set).SequenceEqual(used));
        NoChainAttackSetDesc.Active = sets.Count == 0;
        View.Object.Active = sets.Count > 0;
        Content.Show([.. sets.Index()], (row, set) =>
        {
            int[] chain = Ids(set.Item);
            row.Get<ChainAttackSet>()!.SetData(set.Item, isUsed: set.Index == now, () => ApplySetting(chain));
        });
        View.RelativeOffset = Vector2.Zero;
        Interface.LayOutNow();
        if (now >= 0) View.Show(Content.Object.Children[now].Get<Rect>()!);
    }

    static int[] Ids(HeroData?[] set) => Array.ConvertAll(set, hero => hero?.ID ?? 0);

    void ApplySetting(int[] chain)
    {
        var kind = lineupkind;
        LineupManager.Instance.ChooseChain(kind, chain, TurnOffAction, WhileAlive(() => SetChainAttackSet(kind)));
    }
}

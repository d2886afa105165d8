namespace Fablemarch.Tools;

/// <summary>Who stands on the turntable: one of all units and their costumes. Each is made when he is first shown, and leaves as a whole.</summary>
public sealed class ModelManager(TestBattle battle, Vector2 place)
{
    const int Rank = 30;

    readonly IReadOnlyList<(StageUnitScript Unit, SkinScript? Skin)> _models =
    [
        .. from unit in StageUnitScript.GET_LIST()
           where unit.kind != Unit.KIND.SUPERMONSTER_PARTS
           orderby unit.kind, unit.id
           from skin in SkinScript.GET_LIST_FROM_HERO(unit.id).Prepend(null)
           select (unit, skin),
    ];

    int _selectedModel;
    DateTime clipsRead;

    public int Count => _models.Count;

    public StageUnitScript Script => _models[_selectedModel].Unit;

    public SkinScript? Skin => _models[_selectedModel].Skin;

    public SceneObject Model { get; private set; } = null!;

    /// <summary>A colossal only ever fights heroes.</summary>
    public bool IsBlue => Script.kind != Unit.KIND.SUPERMONSTER;

    public StageBuffHandler Buffs => Model.Get<StageBuffHandler>()!;

    /// <summary>The place of a unit in the row of all.</summary>
    public int IndexOf(int unit) => Math.Max(0, _models.ToList().FindIndex(one => one.Unit.id == unit));

    /// <summary>Who comes after him, or before; after the last comes the first.</summary>
    public int IndexOfNext(int way) => (_selectedModel + way + Count) % Count;

    public void Show(int index)
    {
        if (Model != null)
        {
            battle.Remove(Model);
            foreach (var called in battle.Field.unitController.getAll(true, []))
                if (called.Get<StageAIHandler>() is { isBlueSummon: true } or { isRedSummon: true }) battle.Remove(called);
        }
        _selectedModel = index;
        resetAnimation();
        var hero = new HeroData(Script.id, Rank, 0);
        if (Skin != null) hero.ApplySkin(Skin.ID);
        Model = battle.Place(hero, IsBlue, place.X, place.Y);
        if (hero.Item != null)
            ItemTransfromScript.EQUIP_ITEM(Model, hero.ID, hero.Item, ItemTransfromScript.Part.Auto, IsChangeItem: Skin?.Rank != UIDefine.RANK.LEGENDARY);
        if (Skin != null) ItemEffectTransfromScript.SET_EFFECT_SKIN(Model, Skin.ID, hero.Item?.GetItemEffectIndex() ?? 0);
        Wake(Model);
    }

    /// <summary>Reads clips anew that somebody has changed meanwhile: what is being written is seen at the next showing.</summary>
    void resetAnimation()
    {
        var newest = EditorFiles.Of(battle.Field.Loop).ChangedAt("clips", "built/clips");
        if (clipsRead != default && newest > clipsRead) battle.Field.Loop.Assets.Forget();
        clipsRead = newest;
    }

    /// <summary>Lets somebody take part in the fight without a will of his own.</summary>
    internal static void Wake(SceneObject unit)
    {
        unit.Get<StageAIHandler>()!.startAI();
        unit.Get<StageAIHandler>()!.isPause = true;
        unit.Get<StageAnimationHandler>()!.playIdle(); // Who still comes in is nobody's target.
    }

    /// <summary>Gives him a buff, whatever he resists.</summary>
    public void addBuff(int id) => Command.send(Model, Command.Type.commandAddActiveBuff,
        new AddActiveBuffCommand(Model.Get<CommandName>()!.id, id, IsLoop: false, IsForAllParts: false, IsInteraction: false));

    public void removeAllBuff()
    {
        for (int i = Buffs.buffList.Count - 1; i >= 0; i--)
            if (i < Buffs.buffList.Count) Buffs.removeActiveBuff(i);
    }
}

namespace Fablemarch.Tools;

/// <summary>
/// Manages the unit that the show room presents, with its skin. The unit is created when it is chosen, and destroyed
/// when another one is.
/// </summary>
public sealed class ModelManager(TestBattle battle, Vector2 place)
{
    const int UnitRank = 30; // Rank of the unit that is shown, and of its equipment.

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

    /// <summary>
    /// Whether the unit fights on the blue side, that of the heroes. False for super monsters, which can only fight
    /// against heroes.
    /// </summary>
    public bool IsBlue => Script.kind != Unit.KIND.SUPERMONSTER;

    public StageBuffHandler Buffs => Model.Get<StageBuffHandler>()!;

    /// <summary>Index of a unit in the list of all.</summary>
    public int IndexOf(int unit) => Math.Max(0, _models.ToList().FindIndex(one => one.Unit.id == unit));

    /// <summary>
    /// Index of the next unit (1) or the previous one (-1) in the list. After the last unit comes the first.
    /// </summary>
    public int IndexOfNext(int way) => (_selectedModel + way + Count) % Count;

    public void Show(int index)
    {
        if (Model != null)
        {
            battle.Remove(Model);
            foreach (var called in battle.Field.unitController.getAll(true, []))
                if (called.Get<StageAIHandler>() is { isBlueSummon: true } or { isRedSummon: true })
                    battle.Remove(called);
        }
        _selectedModel = index;
        resetAnimation();
        var hero = new HeroData(Script.id, UnitRank, 0);
        if (Skin != null) hero.ApplySkin(Skin.ID);
        Model = battle.Place(hero, IsBlue, place.X, place.Y);
        if (hero.Item != null)
            ItemTransfromScript.EQUIP_ITEM(Model, hero.ID, hero.Item, ItemTransfromScript.Part.Auto,
                IsChangeItem: Skin?.Rank != UIDefine.RANK.LEGENDARY);
        if (Skin != null)
            ItemEffectTransfromScript.SET_EFFECT_SKIN(Model, Skin.ID, hero.Item?.GetItemEffectIndex() ?? 0);
        Wake(Model);
    }

    /// <summary>
    /// Clears the asset cache if files of animation clips have changed, so that an edited clip is visible when the unit
    /// is chosen again.
    /// </summary>
    void resetAnimation()
    {
        var newest = EditorFiles.Of(battle.Field.Loop).ChangedAt("clips", "built/clips");
        if (clipsRead != default && newest > clipsRead) battle.Field.Loop.Assets.Forget();
        clipsRead = newest;
    }

    /// <summary>Makes a unit part of the battle, but with its AI paused.</summary>
    internal static void Wake(SceneObject unit)
    {
        unit.Get<StageAIHandler>()!.startAI();
        unit.Get<StageAIHandler>()!.isPause = true;
        unit.Get<StageAnimationHandler>()!.playIdle(); // A unit that is still entering can't be attacked.
    }

    /// <summary>Adds a buff to the unit, even if the unit is resistant to it.</summary>
    public void addBuff(int id) => Command.send(Model, Command.Type.commandAddActiveBuff,
        new AddActiveBuffCommand(Model.Get<CommandName>()!.id, id, IsLoop: false, IsForAllParts: false,
            IsInteraction: false));

    public void removeAllBuff()
    {
        for (int i = Buffs.buffList.Count - 1; i >= 0; i--)
            if (i < Buffs.buffList.Count) Buffs.removeActiveBuff(i);
    }
}

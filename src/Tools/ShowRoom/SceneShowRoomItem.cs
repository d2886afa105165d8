namespace Fablemarch.Tools;

/// <summary>
/// Weapon of the unit in the show room: which one it is, in which hand, and the positions of the weapon and its glow.
/// </summary>
public sealed class SceneShowRoomItem
{
    /// <summary>Parts that the user can move: the weapon, and the glow on either side.</summary>
    public enum Part { Weapon, GlowLeft, GlowRight }

    public enum EditMode { Move, Turn, Size }

    readonly ModelManager models;
    SceneObject? equipItemObject;
    bool isWeaponMoved, isGlowMoved;

    SceneShowRoomItem(ModelManager models, ItemScript own)
    {
        (this.models, Chosen) = (models, own);
        Items = [.. ItemScript.GET_LIST().Where(item => item.KindID == own.KindID)];
        Hand = ItemTransfromScript.GET_PART(models.Script.id);
        Fit();
    }

    /// <summary>All weapons that the unit could carry.</summary>
    public IReadOnlyList<ItemScript> Items { get; }

    /// <summary>The weapon in its hand; null for none.</summary>
    public ItemScript? Chosen { get; private set; }

    public ItemTransfromScript.Part Hand { get; private set; }

    public Part Moves { get; set; }

    public EditMode How { get; set; }

    /// <summary>Strength of the glow from 1, a few sparks, to 3; 0 for none.</summary>
    public int Glow { get; private set; }

    /// <summary>
    /// Parts that can currently be moved. A weapon that belongs to the hero's model can't be, only its glow.
    /// </summary>
    public IReadOnlyList<Part> Movable => [.. Enum.GetValues<Part>().Where(part => ThingOf(part) != null)];

    /// <summary>Position, rotation or scale that is being edited, as x, y and z.</summary>
    public Vector3 Values => Thing.OrNull() is not { } thing ? Vector3.Zero : How switch
    {
        EditMode.Move => thing.Transform.LocalPosition,
        EditMode.Turn => thing.Transform.LocalEuler,
        _ => thing.Transform.LocalScale,
    };

    int Skin => models.Skin?.ID ?? 0;

    SceneObject? Thing => ThingOf(Moves);

    SceneObject? ThingOf(Part part) =>
        part switch
        {
            Part.Weapon => equipItemObject,
            Part.GlowLeft => GlowOn("TagItemEffectL"),
            _ => GlowOn("TagItemEffectR"),
        };

    /// <summary>
    /// Creates the weapon settings for the unit on show. Returns null for a unit that carries nothing.
    /// </summary>
    public static SceneShowRoomItem? Of(ModelManager models) =>
        Unit.isHeroDirectionKind(models.Script.kind) && ItemScript.GET(models.Script.default_item) is { } own
            ? new(models, own)
            : null;

    /// <summary>Puts a weapon into the hand. The one that is there already is taken away.</summary>
    public void changeItem(ItemScript item)
    {
        Chosen = Chosen == item ? null : item;
        Fit();
    }

    public void equipHand(ItemTransfromScript.Part hand)
    {
        Hand = hand;
        Fit();
        isWeaponMoved = Chosen != null;
    }

    public void changeValue(int axis, float value)
    {
        if (Thing.OrNull() is not { } thing) return;
        var values = Values;
        values[axis] = value;
        var place = thing.Transform;
        if (How == EditMode.Move) place.LocalPosition = values;
        else if (How == EditMode.Turn) place.LocalEuler = values;
        else place.LocalScale = values;
        if (Moves == Part.Weapon) isWeaponMoved = true;
        else isGlowMoved = true;
    }

    /// <summary>Sets the strength of the weapon's glow.</summary>
    public void SetGlow(int strength)
    {
        Glow = strength;
        ItemEffectTransfromScript.SET_EFFECT_PUBLIC(models.Model, strength - 1);
    }

    /// <summary>
    /// Saves the changes. From the next battle on they apply to every unit that carries the weapon as this one does.
    /// </summary>
    public bool Save(EditorFiles files)
    {
        if (isWeaponMoved && equipItemObject.OrNull() is { } weapon)
        {
            ItemTransfromScript.SET(weapon, models.Script.id, models.Script.template, Hand);
            if (!WeaponPlacementTables.Save(files, ItemTransfromScript.HERO_ID[models.Script.id])) return false;
        }
        if (isGlowMoved)
        {
            var (left, right) = (GlowOn("TagItemEffectL"), GlowOn("TagItemEffectR"));
            if (Skin > 0) ItemEffectTransfromScript.SET_SKIN_DATA(left, right, Skin, BoneOf(left), BoneOf(right));
            else ItemEffectTransfromScript.SET_ITEM_DATA(left, right, Chosen!.ID, BoneOf(left), BoneOf(right));
            if (!WeaponPlacementTables.Save(files,
                Skin > 0 ? ItemEffectTransfromScript.GET_SKIN(Skin)! : ItemEffectTransfromScript.GET_ITEM(Chosen!.ID)!))
            {
                return false;
            }
        }
        bool isKept = isWeaponMoved || isGlowMoved;
        (isWeaponMoved, isGlowMoved) = (false, false);
        return isKept;
    }

    /// <summary>Puts the chosen weapon into the hand.</summary>
    void Fit()
    {
        HandAttachments.LayDown(models.Model, Chosen == null);
        if (Chosen == null)
        {
            equipItemObject = null;
            Glow = 0;
            isWeaponMoved = false;
            isGlowMoved = false;
            return;
        }
        equipItemObject = ItemTransfromScript.EQUIP_ITEM(models.Model, models.Script.id, Chosen, Hand,
            IsChangeItem: models.Skin?.Rank != UIDefine.RANK.LEGENDARY);
        Glow = Chosen.GetItemEffectIndex() + 1;
        if (ThingOf(Moves) == null) Moves = Movable is [var first, ..] ? first : Part.Weapon;
    }

    /// <summary>Returns the glow on one side of the unit; null if there is none.</summary>
    SceneObject? GlowOn(string side)
    {
        var worn = new List<EquipmentEffect>();
        models.Model.CollectBelow(worn, hiddenToo: true);
        return worn.Find(one => one.Side == side)?.Object;
    }

    static string BoneOf(SceneObject? effect) => effect == null ? "" : effect.Parent!.Name;
}

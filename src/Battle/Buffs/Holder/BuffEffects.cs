namespace Fablemarch.Battle;

/// <summary>Manages the visible effects of a unit's buffs.</summary>
sealed class BuffEffects
{
    const string None = "0";
    const float DefaultSeconds = 1; // Seconds for which an effect is shown if its template has no length.
    const float FadeSeconds = 0.25f; // Seconds for which an effect fades out at its end.

    readonly StageBuffHandler holder;
    readonly List<Effect> parts = new(4);
    readonly PooledCoroutine<(string, float)> glimpses;

    public BuffEffects(StageBuffHandler holder) => (this.holder, glimpses) = (holder, new(RemoveLater, atOnce: 2));

    /// <summary>Whether effects of lasting buffs were not created because the battle had no window yet.</summary>
    bool isMissing;

    /// <summary>Effect objects of the unit, one for each effect name.</summary>
    public List<SceneObject> List { get; } = new(8);

    /// <summary>Whether buffs of this unit have visible effects. False for super monsters.</summary>
    public bool IsOn { get; set; } = true;

    /// <summary>Creates the effects that were left out while the battle had no window.</summary>
    public void AddMissing()
    {
        if (!isMissing || !holder.Loop.View.HasWindow) return;
        isMissing = false;
        Add(holder.Actives.List);
        Add(holder.Passives.List);

        void Add(List<IBuff> buffs)
        {
            foreach (var buff in buffs)
                if (buff.Script.EffectLoop != 0 && buff.HasEffect) this.Add(buff.Script);
        }
    }

    public void Add(BuffScript script)
    {
        if (!holder.Loop.View.HasWindow) // PERF: in a large battle many buffs come and go in each frame.
        {
            isMissing = true;
            return;
        }
        Add(script, script.Effect1);
        Add(script, script.Effect2);
    }

    public void Add(BuffScript script, string name)
    {
        if (!IsOn || name == None || Find(name) != null) return;
        // Opacity of effects that surround a unit for a long time, so that they don't hide the fight. Those of debuffs
        // stay as they are, because they explain why a unit does nothing.
        const float Pale = 0.4f;
        bool isLasting = script.EffectLoop != 0;
        if (!isLasting && !holder.Object.ActiveInScene) return;
        if (!SettingManager.Instance.GetBattleSettings(SettingPanel.SETTING_TYPE.EFFECT_EFFECT)) return;
        var effect = FxEffectUtil.MakeFxEffectAtActorNode(Resources.Load<SceneObject>(name), holder.Object,
            EffectLayerManager.LAYER.buff_debuff_effect, 1);
        if (effect == null) return;
        effect.Name = name;
        List.Add(effect);

        // All effects repeat until they are removed, so that the pool gets them back.
        parts.Clear();
        effect.CollectBelow(parts);
        float length = 0;
        foreach (var part in parts)
        {
            part.Repeats = true;
            part.LastingOpacity = isLasting && !script.IsDebuff() ? Pale : 1;
            length = MathF.Max(length, part.Length > 0 ? part.Length : DefaultSeconds);
        }
        if (!isLasting) holder.Start(RemoveLater(name, length));
    }

    /// <summary>Removes an effect, unless a lasting buff still needs it.</summary>
    public void Remove(string name)
    {
        if (IsNeeded(holder.Actives.List, name) || IsNeeded(holder.Passives.List, name) || Find(name) is not { } effect)
            return;
        List.Remove(effect);
        parts.Clear();
        effect.CollectBelow(parts);
        foreach (var part in parts) part.FadeOut(FadeSeconds);
        ObjectPool.Instance.doDestroy(effect, FadeSeconds);
    }

    public IEnumerator<Wait> RemoveLater(string name, float seconds) => glimpses.With((name, seconds));

    public SceneObject? Find(string name)
    {
        List.DropDestroyed();
        foreach (var effect in List)
            if (effect.Name == name) return effect;
        return null;
    }

    /// <summary>Whether another buff still shows the effect.</summary>
    static bool IsNeeded(List<IBuff> buffs, string name)
    {
        foreach (var buff in buffs)
            if (buff.Script.EffectLoop != 0 && (buff.Script.Effect1 == name || buff.Script.Effect2 == name)
                && buff.IsAddEffectOK())
            {
                return true;
            }
        return false;
    }

    IEnumerable<Wait> RemoveLater(CoroutineArguments<(string, float)> arguments)
    {
        var (name, seconds) = arguments.Value;
        try
        {
            yield return Wait.Seconds(seconds);
        }
        finally
        {
            Remove(name); // Also runs if the unit leaves the field earlier.
        }
    }
}

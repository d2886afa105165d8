namespace Fablemarch.Battle;

// Plays one row after the other.
public sealed partial class EventSceneHandler
{
    static bool IsBossToCome => BattleContext.Controller is { IsBossToCome: true };

    /// <summary>
    /// Whether a text that belongs to the fight must wait: until a chain attack is over, which would cover it, or until
    /// the player has seen who has defeated a boss. A text that asks for the next chain attack doesn't wait.
    /// </summary>
    bool MustWait(StageEventScript row) =>
        row.section_kind is StageEventScript.SECTION_KIND.START_LAST_MOB_APPEAR
            or StageEventScript.SECTION_KIND.START_FIRST_HERO_IN_BATTLE
            or StageEventScript.SECTION_KIND.LOW_HP_BOSS
        && (BattleContext.Field.chainAttackManager is { Destroyed: false, IsShown: true }
            || BattleContext.Camera.CloseUps.Striker != null)
        && !IsAskedNext;

    /// <summary>Whether a text about a boss's low health had to wait until the boss was dead.</summary>
    static bool IsTooLate(StageEventScript row) =>
        row.section_kind == StageEventScript.SECTION_KIND.LOW_HP_BOSS
        && BattleContext.Units.boss?.Get<StageUnitStatus>()?.isDie() != false;

    /// <summary>Whether the camera shows how the speaker of a text falls.</summary>
    static bool IsSpeakerFalling(StageEventScript row) =>
        BattleContext.Camera.CloseUps.Fallen?.Get<StageUnitStatus>()?.getUnit().template == SpeakerOf(row);

    /// <summary>Returns the speaker of a text, as it is called in the table.</summary>
    internal static string SpeakerOf(StageEventScript row)
    {
        bool isLeft = row.character_left_alpha == 0 && row.character_left != TalkEvent.NoSpeaker;
        return isLeft ? row.character_left : row.character_right;
    }

    /// <summary>Plays the next table row of the current section's story scene for this moment of the battle.</summary>
    public void Play(StageEventScript.SECTION_KIND kind)
    {
        if (IsTooEarly(kind)) return;
        if (GetEventScript(section, kind, isRemove: true) is not { } row)
        {
            EndUnlessTyping();
            return;
        }
        curEventScript = row;
        if (kind == StageEventScript.SECTION_KIND.START_FIRST_HERO)
        {
            BattleContext.Camera.playDefaultCamera();
            BattleContext.Units.GroupControl.CalmHeroes();
        }
        bool isSilent = row.direction_kind == StageEventScript.DIRECTION_KIND.MSG
            && row.description_kind != StageEventScript.DESCRIPTION_KIND.NORMAL;
        if (isSilent) PlayNextEvent(row.section_kind);
        else Play(row);
    }

    public void Play(StageEventScript? eventScript)
    {
        if (eventScript == null)
        {
            EndUnlessTyping();
            return;
        }
        curEventScript = eventScript;
        waited = 0;
        isLate = false;
        stage.Begin(isWord: !IsActing);
        if (eventScript.direction_kind != StageEventScript.DIRECTION_KIND.SOUND)
        {
            // The chain attack is offered each time, because the player does it.
            if (eventScript.screen_direction != StageEventScript.SCREEN_DIRECTION.PLAY_CHAIN_ATTACK_FOR_LOW_HP_TARGET)
                GameMaster.Instance.ShownStoryRows?.Add(eventScript.ID);
            // The panel would cover the speaker.
            BattleContext.Display?.CloseHeroInfo();
        }
        switch (eventScript.direction_kind)
        {
            case StageEventScript.DIRECTION_KIND.MSG when IsBossToCome || MustWait(eventScript):
                Start(PlayAfterEntrance(eventScript));
                break;
            case StageEventScript.DIRECTION_KIND.MSG: PlayTalkEvent(eventScript); break;
            case StageEventScript.DIRECTION_KIND.SOUND: PlaySoundEvent(eventScript); break;
            case StageEventScript.DIRECTION_KIND.SCREEN: PlayActEvent(eventScript, isSameTimeEvent: false); break;
            case StageEventScript.DIRECTION_KIND.MSG_AND_SCREEN: PlayTalkAndActEvent(eventScript); break;
            default: PlayNextEvent(eventScript.section_kind); break;
        }
    }

    public void PlayNextEvent() => PlayNextEvent(section_kind);

    public void PlayNextEvent(StageEventScript.SECTION_KIND kind)
    {
        switch (curEventScript)
        {
            case { sort: StageEventScript.SORT.DEFENCE }: PlayNextOfList(); break;
            case { sort: StageEventScript.SORT.LEAGUE } row: PlayLeagueEvent(row.section_kind); break;
            // A single line, which no other row follows.
            case { sort: StageEventScript.SORT.ALL }: EndUnlessTyping(); break;
            default: Play(kind); break;
        }
    }

    public StageEventScript.DESCRIPTION_KIND getNextDescriptionKind()
    {
        var row = curEventScript is { sort: StageEventScript.SORT.DEFENCE or StageEventScript.SORT.LEAGUE }
            ? curEventScript
            : GetEventScript(section, section_kind, isRemove: false);
        return row?.description_kind ?? StageEventScript.DESCRIPTION_KIND.INVALID;
    }

    /// <summary>Ends the story scene, unless a text is still being typed.</summary>
    void EndUnlessTyping()
    {
        if (IsTyping) return;
        curEventScript = null;
        Done();
    }

    StageEventScript? GetEventScript(int section, StageEventScript.SECTION_KIND kind, bool isRemove)
    {
        for (int i = 0; i < eventScripts.Count; i++)
            if (eventScripts[i].SECTION == section && eventScripts[i].section_kind == kind) return TakeAt(i, isRemove);
        return null;
    }

    /// <summary>Returns a row, and removes it if wanted.</summary>
    StageEventScript TakeAt(int index, bool isRemove)
    {
        var row = eventScripts[index];
        if (isRemove) eventScripts.RemoveAt(index);
        return row;
    }

    /// <summary>
    /// Whether to skip a table row because the player has completed this sub-stage in an earlier battle.
    /// </summary>
    static bool checkEventSkip(StageEventScript.DIRECTION_KIND kind)
    {
        var master = GameMaster.Instance;
        return kind != StageEventScript.DIRECTION_KIND.SOUND
            && master.SelectedStageNow < master.nowPlayingStage;
    }

    /// <summary>
    /// Waits for the boss's entrance and for everything that delays the text, then shows the text, unless the speaker
    /// has fallen meanwhile.
    /// </summary>
    IEnumerator<Wait> PlayAfterEntrance(StageEventScript row)
    {
        bool hasFallen = false;
        for (; IsBossToCome || MustWait(row); isLate |= !IsBossToCome)
        {
            hasFallen |= IsSpeakerFalling(row);
            yield return Wait.Frame;
        }
        if (curEventScript != row) yield break;
        if (hasFallen || IsTooLate(row)) PlayNextEvent(row.section_kind);
        else PlayTalkEvent(row);
    }

    void PlayTalkEvent(StageEventScript row)
    {
        SoundManager.instance.PlayEventScene();
        // Tells why the battle is lost, while the player sees it.
        bool isVerdict = row.sort == StageEventScript.SORT.ALL;
        isAside |= BattleContext.IsOver || isVerdict || stage.IsInSight
            || row.section_kind is StageEventScript.SECTION_KIND.LOW_HP_BOSS or StageEventScript.SECTION_KIND.DIE_BOSS
                or StageEventScript.SECTION_KIND.START_FIRST_HERO_IN_BATTLE
                or StageEventScript.SECTION_KIND.START_LAST_MOB_APPEAR;
        // The words take the place of the results.
        BattleContext.Display?.HideChainAttackResultUI();
        talkevent!.IsAside = isAside;
        talkevent.BossBar = isAside ? FindBossBar(row) : null;
        talkevent.StartTalk(PictureOf(row.character_left), PictureOf(row.character_right), row.character_left_alpha,
            row.character_right_alpha,
            NameOf(row.character_left, row.character_left_name), NameOf(row.character_right, row.character_right_name),
            row.description_type, GetRandomDescription(row.descriptions));
        stage.Speak(row);

        string PictureOf(string speaker)
        {
            bool isHidden = speaker != TalkEvent.NoSpeaker && (isVerdict || talkevent.BossBar != null);
            return isHidden ? TalkEvent.SpeakerWithoutPicture : stage.FindPicture(speaker);
        }

        string NameOf(string speaker, string name) =>
            talkevent.BossBar != null ? "" : GetCharacterName(speaker == TalkEvent.Player, name);
    }

    /// <summary>Returns the bar of the boss who speaks a text during the fight. Null for all other speakers.</summary>
    static Rect? FindBossBar(StageEventScript row) =>
        BattleContext.IsOver ? null : BattleContext.Display?.FindBossBar(SpeakerOf(row));

    /// <summary>Plays the direction in a row of a story scene.</summary>
    /// <param name="isSameTimeEvent">True if the row accompanies another one, which continues the scene.</param>
    void PlayActEvent(StageEventScript script, bool isSameTimeEvent)
    {
        // An offered chain attack keeps the last words on the screen until the player has pressed the button.
        if (script.screen_direction != StageEventScript.SCREEN_DIRECTION.PLAY_CHAIN_ATTACK_FOR_LOW_HP_TARGET)
            ClearTalk();
        Start(Act());
        if (!isSameTimeEvent) PlaySameTimeEvent(script);

        IEnumerator<Wait> Act()
        {
            if (stage.StepsOf(script) is { } steps)
            {
                var acting = Start(steps);
                if (!IsFarewell(script)) yield return acting;
            }
            // Otherwise another scene has started meanwhile.
            if (!isSameTimeEvent && curEventScript == script) PlayNextEvent(script.section_kind);
        }
    }

    /// <summary>
    /// Whether a row is the last gesture of an actor after the battle. Otherwise, the player would wait for "Victory!"
    /// without a word.
    /// </summary>
    bool IsFarewell(StageEventScript row)
    {
        if (!BattleContext.IsOver || !Loop.View.HasWindow) return false;
        if (row.screen_direction != StageEventScript.SCREEN_DIRECTION.SKILL_PLAY) return false;
        return !eventScripts.Exists(next => next.SECTION == row.SECTION && next.section_kind == row.section_kind
            && next.direction_kind != StageEventScript.DIRECTION_KIND.SCREEN);
    }

    /// <summary>
    /// Plays the table row for a second group of actors, which walks at the same time as the first one.
    /// </summary>
    void PlaySameTimeEvent(StageEventScript row)
    {
        var partner = StageEventScript.GetSameTimeDirection(row.screen_direction);
        if (partner == StageEventScript.SCREEN_DIRECTION.NO) return;
        int index = eventScripts.FindIndex(one =>
            one.SECTION == row.SECTION && one.section_kind == row.section_kind && one.screen_direction == partner);
        if (index < 0) return;
        var other = TakeAt(index, isRemove: true);
        GameMaster.Instance.ShownStoryRows?.Add(other.ID);
        PlayActEvent(other, isSameTimeEvent: true);
    }

    void PlaySoundEvent(StageEventScript row)
    {
        ClearTalk();
        Loop.Scenes.Get<StageSoundManager>()?.StartWaveSound(row.sound_id, row.sound_probability);
        PlayNextEvent(row.section_kind);
    }

    void PlayTalkAndActEvent(StageEventScript row)
    {
        stage.LookAtWatcher();
        PlayTalkEvent(row);
    }

    internal void ClearTalk()
    {
        talkevent!.clear();
        talkevent.Object.Active = false;
    }

    /// <summary>
    /// Returns the name of a speaker. The player's own name gets the colour that the table row defines.
    /// </summary>
    static string GetCharacterName(bool isUserName, string name)
    {
        if (!isUserName) return name;
        string nickname = UserData.Instance.Nickname ?? "";
        int mark = name.IndexOf('#') + 1;
        return mark > 0 && name.Length >= mark + 6 ? $"<color=#{name.Substring(mark, 6)}>{nickname}</color>" : nickname;
    }

    string GetRandomDescription(List<string> descriptions) =>
        descriptions.Count == 0 ? "" : Loop.VisualDice.Pick(descriptions);
}

namespace Fablemarch.Battle;

// How the heroes cheer under the banner.
sealed partial class VictoryCheer
{
    /// <summary>Lets the heroes cheer, and wave to the player in turn. A tap ends it.</summary>
    public IEnumerator<Wait> Cheer(float seconds)
    {
        const float FirstWave = 0.2f, BetweenWaves = 0.32f, LongestWave = 1.8f;
        var pointer = Interface.Get(Controller.Loop).Pointer;
        int cheering = 0, waving = 0;
        for (float t = 0; t < seconds && !pointer.Pressed; t += Controller.Clock.Delta)
        {
            for (; cheering < cast.Count && t >= cheering * Later; cheering++)
                GoOnCheering(cast[cheering]);
            bool isWaveDue = t >= FirstWave + waving * BetweenWaves && t < seconds - LongestWave;
            if (isWaveDue && waving < cast.Count && Controller.Loop.View.HasWindow)
                Controller.Start(Wave(cast[waving++]));
            yield return Wait.Frame;
        }
    }

    /// <summary>Lets a cheering hero wave to the player once.</summary>
    static IEnumerator<Wait> Wave(SceneObject hero)
    {
        const float Blending = 0.15f;
        if (hero == null
            || hero.Get<StageAnimationHandler>()?.Clips is not { Cheer: { On: true } cheer, Player: { } player })
        {
            yield break;
        }
        if (player.CrossFade("skill6", Blending, StopMode.All) is not { } wave) yield break;
        yield return Wait.Seconds(wave.Length - Blending);
        if (hero != null) player.CrossFade(cheer.Name, Blending, StopMode.All);
    }

    /// <summary>Lets a hero cheer until the field is left. Does nothing if the hero already does.</summary>
    static void GoOnCheering(SceneObject hero)
    {
        if (hero == null || hero.Get<StageAnimationHandler>() is not { Clips.Cheer: { } cheer } actor
            || cheer is { On: true, Wrap: Wrap.Loop })
        {
            return;
        }
        cheer.Wrap = Wrap.Loop;
        actor.Clips.PlayAnew(cheer, 1);
    }
}

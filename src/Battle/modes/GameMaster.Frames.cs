using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

// What is due in every scene: a sign of life for the server, and the back key.
public sealed partial class GameMaster
{
    double sessionCheckTime;

    /// <summary>What the back key does once the interface has found no button for it.</summary>
    public void GoBack()
    {
        if (IgnoreClicks.isOn || !isLoadingComplete || LoadedScene == SceneType.NONE) return;
        if (IsTutorialPlaying())
        {
            if (!GameEnd.Withdraw() && !TutorialHurries()) GameEnd.Show();
        }
        else if (PopupManager.Instance.ClosePopup()) return;
        else if (LoadedScene != SceneType.UIFLOW) AskToLeaveBattle();
        else if (!LobbyGoesBack()) GameEnd.Show();
    }

    protected override void OnCreate()
    {
        sessionCheckTime = Clock.RealNow;
        Interface.Of(Loop).BackPressed += GoBack;
    }

    protected override void OnDestroy()
    {
        Interface.Of(Loop).BackPressed -= GoBack;
        base.OnDestroy();
    }

    protected override void OnFrame()
    {
        if (Clock.RealNow - sessionCheckTime <= SignOfLife.Every) return;
        sessionCheckTime = Clock.RealNow;
        if (HttpAgent.SESSION.Count > 0) SessionCheck.Request(); // Else there is none that could be lost.
    }

    static void AskToLeaveBattle()
    {
        if (Battle.IsOpen && !BatterySavingManager.Instance.isSavingMode) Battle.Display.ClickQuestionExitButton();
    }
}

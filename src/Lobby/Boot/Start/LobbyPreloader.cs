using System.Text.Json;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Prepares the lobby while a known player sees the logo, so that the loading screen has less to do. Everything stays
/// in the cache. Each step takes one frame.
/// </summary>
static class LobbyPreloader
{
    static IEnumerable<string> Templates => [.. SceneTransition.LobbyPanels, .. UIViewManager.FirstTemplates];

    public static IEnumerator<Wait> Run(Loop loop)
    {
        // The first reply of a type takes long to read, because the reader has to be built by reflection.
        foreach (var reply in (Type[])[typeof(GuestLogin), typeof(TestLogin)])
            loop.RunInBackground(() => JsonSerializerOptions.Default.GetTypeInfo(reply));
        foreach (string template in Templates)
        {
            yield return Wait.Frame;
            _ = Resources.Load<SceneObject>(template);
        }
        // This portrait is on the loading screen. The first portrait takes longest, because the driver has to compile
        // shaders for it.
        _ = Portraits.Of(loop).Still("rubadub", PortraitCrop.Whole);
        yield return Wait.Frame;
        _ = loop.Assets.Load<SceneObject>("scenes/" + GameMaster.GetSceneName(GameMaster.SceneType.UIFLOW));
        Portraits.Of(loop).Expect(
            from unit in StageUnitScript.GET_LIST() where unit.kind == Unit.KIND.HERO select unit.template);
    }
}

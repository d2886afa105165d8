using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Lets the player choose one of several servers. The choice is stored.</summary>
public sealed class SelectServer : Screen
{
    const float UnselectedOpacity = 0.5f; // Opacity of the servers that aren't selected.

    ServerList.Server[] severList = [];
    string selectedServerGameCode = "";

    public required Column ButtonGroup { get; set; }

    public Action? Chosen { get; set; }

    /// <summary>
    /// Whether the player needn't choose a server, because there is only one or his choice is stored. Also sets the
    /// server's address.
    /// </summary>
    public static bool IsSettled(ServerList.Server[] servers)
    {
        string stored = SettingManager.Instance.settingData.server;
        if (servers.Length > 1 && !servers.Any(server => server.game_code == stored)) return false;
        ContentManager.SET_SERVER_URL(servers.Length > 1 ? stored : "GAME1");
        return true;
    }

    public void setServerList(ServerList.Server[] servers)
    {
        severList = servers;
        ButtonGroup.Show(servers, (row, server) =>
        {
            row.Part<Label>("Label").Text = server.game_code;
            row.Part<Label>("state/Label").Key = $"PATCH_SERVER_STATE_{server.state}";
            row.Get<Button>()!.Tapped = () => ServerSelect(Array.IndexOf(severList, server));
        });
        ServerSelect(-1);
    }

    /// <summary>Marks a server as selected. -1 selects none.</summary>
    public void ServerSelect(int index)
    {
        selectedServerGameCode = index < 0 ? "" : severList[index].game_code;
        for (int i = 0; i < severList.Length; i++)
            ButtonGroup.Object.Children[i].GetOrAdd<Group>().Alpha = i == index ? 1 : UnselectedOpacity;
    }

    public void ClickSelectOK()
    {
        if (selectedServerGameCode == "") return;
        SettingManager.Instance.settingData.server = selectedServerGameCode;
        SettingManager.Instance.SaveSetting();
        ContentManager.SET_SERVER_URL(selectedServerGameCode);
        Chosen?.Invoke();
    }
}

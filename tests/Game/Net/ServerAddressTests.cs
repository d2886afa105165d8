namespace Fablemarch.Game.Tests;

public sealed class ServerAddressTests : GameBed
{
    [Test]
    public void Request_addresses_follow_the_server()
    {
        foreach (string server in new[] { "http://one/", "http://two/" })
        {
            ContentManager.SET_GAME_SERVER_URL(server);
            ContentManager.SET_SERVER_URL("GAME1");
            Assert.That((ContentManager.URL_TEST_LOGIN, ContentManager.URL_AUTH, ContentManager.URL_GAME),
                Is.EqualTo((server + "TestLogin", server + "Auth/", server + "Game/")));
        }
    }

    [TestCase("http://127.0.0.1:5000/Auth/", "http://127.0.0.1:5000/Auth/")]
    [TestCase("http://game.example/Auth/", "https://game.example/Auth/")]
    [TestCase("ws://game.example:8080/chat", "wss://game.example:8080/chat")]
    public void Connection_to_another_machine_is_encrypted(string url, string used) =>
        Assert.That(Net.ServerAddress.ToEncrypted(url).AbsoluteUri, Is.EqualTo(used));

    [TestCase("ja", Lang.Language.jpn, false)]
    [TestCase("zh", Lang.Language.chi, false)]
    [TestCase("fi", Lang.Language.eng, false)]
    [TestCase("ar", Lang.Language.eng, true)]
    public void New_installation_uses_the_system_language_if_it_exists(string system, Lang.Language first,
        bool rightToLeft)
    {
        Loop.Device.Language = system;
        Assert.That(ContentManager.GetDefaultLang(), Is.EqualTo(first));
        Assert.That(ContentManager.IS_ON_LANGUAGE(first));
        ContentManager.SET_LANGUAGE(rightToLeft ? Lang.Language.ara : first);
        Assert.That(ContentManager.IsRTL, Is.EqualTo(rightToLeft));
    }
}

namespace Fablemarch.Tests;

static class ClickExtensions
{
    /// <summary>Taps the visible button that calls a method of a screen.</summary>
    public static void Click(this Interface ui, Component screen, string method)
    {
        List<Button> buttons = [];
        screen.Object.CollectBelow(buttons);
        var called = buttons.FindAll(button => button.Calls == method);
        Assert.That(called, Is.Not.Empty, $"visible buttons of {screen} that call {method}");
        ui.Click(called[0].Object);
    }
}

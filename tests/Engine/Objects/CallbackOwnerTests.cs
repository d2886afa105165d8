/*
 * Puts one statement at a time into a small source text, compiles it through CompilerFaults.Of and
 * checks whether CallbackOwnerAnalyzer reports FM003, exactly once for a refused callback and not
 * at all for an allowed one.
 */
using Fablemarch.Analyzers;

namespace Fablemarch.Engine.Tests;

public sealed class CallbackOwnerTests
{
    /// <summary>
    /// In these cases a callback passes if it is null, wrapped by WhileAlive, an [Owned] parameter,
    /// or a lambda that calls nothing but such a parameter; a further call to Show spoils it. The
    /// Derived case shows that the attribute counts even if only the base method carries it.
    /// </summary>
    [TestCase("Open.Request(reply => Show(reply));", false)]
    [TestCase("Open.Request(Show);", false)]
    [TestCase("Open.Request(static reply => { });", false)]
    [TestCase("Open.Request(unmarked);", false)]
    [TestCase("Open.Request(_ => unmarked(null!));", false)]
    [TestCase("Open.Request(_ => { told(); Show(null!); });", false)]
    [TestCase("Open.Request(Wrapped());", false)]
    [TestCase("Pass(() => Show(null!));", false)]
    [TestCase("new Derived().Run(() => Show(null!));", false)]
    [TestCase("Open.Request(null);", true)]
    [TestCase("Open.Request(WhileAlive((Open reply) => Show(reply)));", true)]
    [TestCase("Open.Request(WhileAlive<Open>(Show));", true)]
    [TestCase("Open.Request(_ => told());", true)]
    [TestCase("Pass(told);", true)]
    public async Task Callback_for_a_reply_needs_an_owner(string line, bool allowed)
    {
        // Two dollar signs make the doubled braces the inserted part, so that single braces stay
        // plain C#.
        string code = $$"""
            using System;
            using Fablemarch.Engine;
            public abstract class HttpHandler;
            public class Open : HttpHandler { public static void Request(Action<Open>? callback) => callback?.Invoke(new()); }
            public abstract class Base { public abstract void Run([Owned] Action told); }
            public class Derived : Base { public override void Run(Action told) => told(); }
            public class Unit : Component
            {
                void Show(Open reply) { }
                Action<Open> Wrapped() => Show;
                static void Pass([Owned] Action told) => Open.Request(_ => told());
                public void Try(Action<object> unmarked, [Owned] Action told) { {{line}} }
            }
            """;
        Assert.That(await CompilerFaults.Of(code, new CallbackOwnerAnalyzer()),
            Is.EqualTo(allowed ? [] : new[] { "FM003" }));
    }
}

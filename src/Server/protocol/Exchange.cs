using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Primitives;

namespace Fablemarch.Server;

/// <summary>Takes connections that stay open, and answers each message in a turn of its own, like a request.</summary>
sealed class Exchange(AccountStore accounts, Lines lines, Turns turns, Func<IFormCollection, Line, BattleLog?, Call> call)
{
    public const string Address = "/lines";

    public async Task Listen(HttpContext context)
    {
        string way = context.Request.Path.Value![Address.Length..].TrimStart('/');
        long account = context.WebSockets.IsWebSocketRequest ? accounts.Together(() => lines.Admit(way)) : 0;
        if (account == 0)
        {
            context.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        using var socket = await context.WebSockets.AcceptWebSocketAsync();
        var line = new Line(new TextSocket(socket, Line.MostUnread, Line.LongestText), account);
        var carrying = line.Socket.Carry();
        if (accounts.Together(() => Join(line, way)))
            while (await line.Socket.Hear() is { } text && !line.Socket.IsClosed) Answer(line, text);
        line.Socket.Close();
        await carrying;
        turns.Take("the end of a line", () => Leave(line));
    }

    /// <summary>He may have logged in anew while it was opened.</summary>
    bool Join(Line line, string way)
    {
        if (lines.Admit(way) == 0) return false;
        lines.Add(line);
        return true;
    }

    void Leave(Line line)
    {
        if (lines.Remove(line) && Spoken.Last.TryGetValue(line.Circle!.Value, out var hear)) hear(call(FormCollection.Empty, line, null));
    }

    void Answer(Line line, string text)
    {
        if (Read(text) is not var (message, fields) || !Spoken.All.TryGetValue(message, out var spoken)) return; // Nobody would know what a refusal is about.
        var battle = fields.TryGetValue("result", out var result) ? BattleLog.Unpack(result.ToString()) : null; // Outside the turn: it may be long.
        turns.Take(message, () =>
        {
            if (spoken.IsFirst) lines.Seat(line, spoken.Circle);
            if (line.Circle != spoken.Circle) throw new Refusal(ErrorCode.NotConnected);
            var turn = call(fields, line, battle);
            if (spoken.Answer(turn) is not { } reply) return;
            string said = Lines.Envelope(message, turn.WithTidings(reply));
            accounts.WhenKept(() => line.Socket.Send(said));
        }, refusal => line.Socket.Send(Lines.Refusal(message, refusal.Code)));
    }

    /// <summary>The members of "C" become fields, so that <see cref="Call"/> reads them as those of a request.</summary>
    static (string Message, IFormCollection Fields)? Read(string text)
    {
        try
        {
            using var envelope = JsonDocument.Parse(text);
            string? message = envelope.RootElement.GetProperty("H").GetString();
            var fields = new Dictionary<string, StringValues>();
            if (envelope.RootElement.TryGetProperty("C", out var payload))
                foreach (var member in payload.EnumerateObject()) fields[member.Name] = member.Value.ToString();
            return message == null ? null : (message, new FormCollection(fields));
        }
        catch (Exception fault) when (fault is JsonException or KeyNotFoundException or InvalidOperationException)
        {
            return null;
        }
    }
}

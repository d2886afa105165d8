namespace Fablemarch.Server;

/// <summary>In by a name alone, for those who build the game. A server for players refuses it.</summary>
[Answers("", Replies = "Login")]
static class DeveloperLogin
{
    [Packed]
    public static object TestLogin(Call call)
    {
        if (!call.IsDevelopment) throw new Refusal(ErrorCode.NoAccount);
        string nickname = call.Text("nickname");
        var account = call.Accounts.ByNickname(nickname);
        if (account == null)
        {
            // Whoever is known from the rankings is as far as he says there.
            account = call.World.People.Find(nickname) ?? NewAccount.Of(nickname, "", call.Now, call.World);
            var place = Companies.Of(call, account.Id)?.Find(account.Id);
            account.Guest = Guid.NewGuid().ToString("n");
            call.Accounts.Add(account, call.Text("machine_id"));
            place?.Id = account.Id;
        }
        call.Sessions.Enter(call.Session, account.Id);
        return Presence.ComeIn(call);
    }
}

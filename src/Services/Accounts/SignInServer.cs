namespace Thornmaw.Services;

/// <summary>Signs clients in, resumes their sessions, and manages the credentials that open an account.</summary>
internal sealed class SignInServer
{
    private const int MinSecretLength = 16;
    private const int MaxEmailLength = 254;
    private const int MaxFormerCredentials = 4;

    private readonly ServiceCore _core;
    private readonly AccountBook _book;
    private readonly ICollection<string> _developers;
    private readonly Func<string, string, InfoRequestParameters, InfoResultPayload> _payloadOf;
    private readonly Worker _hashing;
    private readonly AttemptCounter _wrongPasswords;
    private readonly AttemptCounter _newAccounts;

    public SignInServer(ServiceCore core, AccountBook book, ServiceOptions options, Func<string, string, InfoRequestParameters, InfoResultPayload> payloadOf)
    {
        (_core, _book, _developers, _payloadOf) = (core, book, options.Developers, payloadOf);
        _hashing = core.StartWorker("Passwords");
        _wrongPasswords = new(options.Time, Limits.FailedSignIns, TimeSpan.FromMinutes(10));
        _newAccounts = new(options.Time, Limits.NewAccountsPerAddressAndHour, TimeSpan.FromHours(1));
        core.Handle("SignIn", (visitor, body) => Json.Write(SignIn(visitor, Json.ReadRequest<SignInRequest>(body))), beforeSignIn: true);
        core.Handle<ResumeSession>(Resume, beforeSignIn: true);
        Handle<AddCredentialsRequest>("AddCredentials", AddCredentials);
        Handle<LinkRequest>("Link", Link);
        Handle<LinkRequest>("Unlink", Unlink);
    }

    private void Handle<TRequest>(string name, Action<Visitor, TRequest> carryOut) where TRequest : class, new() => _core.Handle(name, (visitor, body) =>
    {
        carryOut(visitor, Json.ReadRequest<TRequest>(body));
        return null;
    });

    private SignInResult SignIn(Visitor visitor, SignInRequest request)
    {
        if (request.Credential.Length == 0)
        {
            var code = request.Kind == CredentialKind.Social ? ServiceError.SocialNetworkFailed : ServiceError.WrongCredentials;
            throw new RefusedException(code, "Nothing was given to sign in with.");
        }
        if (request.Kind == CredentialKind.Email)
            CheckPassword(visitor, request.Credential, request.Password ?? "");
        var id = _book.FindByCredential(request.Kind, request.Credential) ?? CarryOver(request);
        var account = id is null ? Create(visitor, request) : _book.Get(id);
        MarkDeveloper(account);
        var result = new SignInResult
        {
            BackendId = account.Id,
            Entity = new EntityKey { Id = account.EntityId },
            SessionTicket = _book.OpenSession(account.Id),
            NewlyCreated = id is null,
            InfoResultPayload = request.InfoRequestParameters is { } parts ? _payloadOf(account.Id, account.Id, parts) : null,
        };
        Become(visitor, account.Id, result.SessionTicket);
        visitor.Credential = (request.Kind, request.Credential);
        return result;
    }

    private string? CarryOver(SignInRequest request)
    {
        var former = request.FormerCredentials.OfType<string>().Take(MaxFormerCredentials)
            .Select(credential => _book.FindByCredential(request.Kind, credential));
        if (request.Kind == CredentialKind.Email || former.FirstOrDefault(found => found is not null) is not { } id)
            return null;
        if (_book.CredentialsOf(id).Count < Limits.CredentialsPerAccount)
            _book.Link(id, request.Kind, request.Credential);
        return id;
    }

    private void Resume(Visitor visitor, ResumeSession request)
    {
        var account = _book.FindBySession(request.Ticket) ?? throw new RefusedException(ServiceError.NotSignedIn, "Sign in again.");
        // The client has given up its old line. That would hold the player's seat until it times out, and then mark the player as offline.
        SignOut(_core.Visitors.Where(other => other != visitor && other.SessionTicket == request.Ticket));
        MarkDeveloper(_book.Get(account));
        Become(visitor, account, request.Ticket);
    }

    private void Become(Visitor visitor, string account, string ticket)
    {
        if (visitor.AccountId != account)
            _core.SignOut(visitor);
        (visitor.AccountId, visitor.SessionTicket) = (account, ticket);
    }

    private void CheckPassword(Visitor visitor, string email, string password)
    {
        // Counted for each network address, so that a stranger's wrong guesses don't lock the owner out.
        var key = $"{visitor.Address} {AccountBook.KeyOf(CredentialKind.Email, email)}";
        // This runs again when the hash is ready, so guesses that were sent at the same time on many lines are counted too.
        if (_wrongPasswords.IsSpent(key))
            throw new RefusedException(ServiceError.TooManyRequests, "You have tried too many wrong passwords. Try again in ten minutes.");
        var hash = _book.PasswordHashOf(email);
        if (email.Length <= MaxEmailLength)
        {
            if (visitor.Await(_hashing, () => Passwords.Matches(password, hash)) && hash is not null)
                return;
            _wrongPasswords.Count(key);
        }
        throw new RefusedException(ServiceError.WrongCredentials, "The e-mail address or the password is wrong.");
    }

    private Account Create(Visitor visitor, SignInRequest request)
    {
        if (!request.CreateAccount || !Enum.IsDefined(request.Kind))
            throw new RefusedException(ServiceError.AccountNotFound, "There is no account for this sign-in.");
        // A short secret could be guessed.
        if (request.Credential.Length < MinSecretLength)
            throw new RefusedException(ServiceError.WrongCredentials, $"A new account needs a secret of at least {MinSecretLength} letters.");
        if (visitor.AccountsCreated >= Limits.NewAccountsPerLine || (visitor.Address is not null && _newAccounts.IsSpent(visitor.Address)))
            throw new RefusedException(ServiceError.TooManyRequests, "Too many accounts were made from here. Try again in an hour.");
        visitor.AccountsCreated++;
        if (visitor.Address is not null)
            _newAccounts.Count(visitor.Address);
        var account = _book.Create();
        _book.Link(account.Id, request.Kind, request.Credential);
        return account;
    }

    private void MarkDeveloper(Account account)
    {
        // Asks the account book whose name it is, because only the book knows which spellings mean the same name.
        var isDeveloper = _developers.Any(name => name == account.Id || _book.FindByName(name) == account.Id);
        if (isDeveloper == account.Data.ContainsKey("DevTag"))
            return;
        account.SetData("DevTag", "Developer");
        if (!isDeveloper)
            account.Data.Remove("DevTag");
        _book.Save(account);
    }

    private void AddCredentials(Visitor visitor, AddCredentialsRequest request)
    {
        var self = visitor.RequireAccount();
        if (!request.Email.Contains('@') || request.Email.Length > MaxEmailLength)
            throw new RefusedException(ServiceError.InvalidRequest, "This is no e-mail address.");
        if (_book.FindByCredential(CredentialKind.Email, request.Email) is { } owner && owner != self)
            throw new RefusedException(ServiceError.CredentialTaken, "This e-mail address belongs to another account.");
        if (request.Password.Length < Passwords.MinLength)
            throw new RefusedException(ServiceError.InvalidRequest, $"A password needs at least {Passwords.MinLength} letters.");
        var isNew = !_book.CredentialsOf(self).Contains(CredentialKind.Email);
        if (!isNew && visitor.Credential is null)
            throw new RefusedException(ServiceError.NotSignedIn, "Sign in again before you change the password.");
        var hash = visitor.Await(_hashing, () => Passwords.Hash(request.Password));
        if (!isNew)
            CloseOtherWays(self, visitor.Credential!.Value, visitor.SessionTicket!);
        _book.Link(self, CredentialKind.Email, request.Email, hash);
        _book.Change(self, account => account.Email = request.Email.Trim());
        if (!isNew)
            SignOut(_core.Visitors.Where(other => other != visitor && other.AccountId == self));
    }

    /// <summary>Removes ways to sign in that somebody with the old password may have added; the one in use stays.</summary>
    private void CloseOtherWays(string self, (CredentialKind Kind, string Secret) used, string ticket)
    {
        _book.CloseSessions(self, except: ticket);
        foreach (var kind in _book.CredentialsOf(self).Distinct())
            _book.Unlink(self, kind);
        if (used.Kind != CredentialKind.Email)
            _book.Link(self, used.Kind, used.Secret);
    }

    private void SignOut(IEnumerable<Visitor> lines)
    {
        foreach (var line in lines.ToArray())
        {
            line.CutOff();
            _core.SignOut(line);
        }
    }

    private void Link(Visitor visitor, LinkRequest request)
    {
        var self = visitor.RequireAccount();
        if (request.Kind == CredentialKind.Email)
            throw new RefusedException(ServiceError.InvalidRequest, "An e-mail address is added with its password.");
        if (request.Credential.Length < MinSecretLength || !Enum.IsDefined(request.Kind))
            throw new RefusedException(ServiceError.WrongCredentials, "There is nothing to link.");
        var owner = _book.FindByCredential(request.Kind, request.Credential);
        if (owner == self)
            return;
        if (owner is not null && !request.ForceLink)
            throw new RefusedException(ServiceError.CredentialTaken, "This sign-in belongs to another account.");
        if (_book.CredentialsOf(self).Count >= Limits.CredentialsPerAccount)
            throw new RefusedException(ServiceError.TooManyRequests, "This account has too many ways to sign in: unlink one first.");
        _book.Link(self, request.Kind, request.Credential);
    }

    private void Unlink(Visitor visitor, LinkRequest request)
    {
        var self = visitor.RequireAccount();
        if (_book.CredentialsOf(self).All(kind => kind == request.Kind))
            throw new RefusedException(ServiceError.InvalidRequest, "This is the only way into the account: add another one first.");
        _book.Unlink(self, request.Kind);
    }
}

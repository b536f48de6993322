using System.Text.Json;

namespace Thornmaw.Services;

/// <summary>Runs the functions that clients call by name. A script that fails changes nothing.</summary>
internal sealed class ScriptRunner
{
    private readonly ScriptWorld _world;
    private readonly Dictionary<string, Func<ScriptCall, object?>> _functions = [];

    public ScriptRunner(ScriptWorld world, Action<string> log)
    {
        _world = world;
        new SignInScripts(world).AddTo(_functions);
        new ProfileScripts(world).AddTo(_functions);
        new UpgradeScripts(world).AddTo(_functions);
        new ChestScripts(world).AddTo(_functions);
        var referee = new MatchReferee(world, log);
        new MatchScripts(world, referee).AddTo(_functions);
        new SeasonScripts(world, referee).AddTo(_functions);
    }

    public ScriptResult Run(Visitor visitor, ScriptRequest request)
    {
        var call = new ScriptCall(visitor, _world.Book.Get(visitor.RequireAccount()), request.FunctionParameter as JsonElement?);
        try
        {
            if (!_functions.TryGetValue(request.FunctionName, out var function))
                throw new ScriptException($"There is no script '{request.FunctionName}'.");
            var result = function(call);
            _world.Book.Save(call.Self);
            return new ScriptResult
            {
                FunctionResult = result is null ? null : Json.Read<JsonElement>(Json.Write(result)),
                Logs = call.Logs,
            };
        }
        catch (Exception fault) when (fault is ScriptException or FormatException or RefusedException { Error.Code: not ServiceError.NotKept })
        {
            _world.Core.Undo();
            return new ScriptResult
            {
                Error = new ScriptError { Error = "ScriptRefused", Message = fault.Message, StackTrace = $"at {request.FunctionName}" },
                Logs = call.Logs,
            };
        }
    }
}

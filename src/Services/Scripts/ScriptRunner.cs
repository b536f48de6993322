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
        new MatchScripts(world).AddTo(_functions);
        new SeasonScripts(world).AddTo(_functions);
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
                FunctionResult = result is null ? null : JsonSerializer.SerializeToElement(JsonDocument.Parse(Json.Write(result)).RootElement),
                Logs = call.Logs,
            };
        }
        catch (Exception fault) when (fault is ScriptException or RefusedException or FormatException)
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

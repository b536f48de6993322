using Microsoft.CodeAnalysis;
using static Thornmaw.SchemaGenerator.Symbols;

namespace Thornmaw.SchemaGenerator;

/// <summary>Writes a signal's interface and the operation that raises it in all enabled systems, in their order.</summary>
internal static class SignalWriter
{
    public static string Write(GeneratorAttributeSyntaxContext marked)
    {
        var method = (IMethodSymbol)marked.TargetSymbol;
        var arguments = string.Join(", ", method.Parameters.Select(p => p.Name));
        return Header + $$"""
            namespace Thornmaw.Simulation;

            {{method.Summary()}}public unsafe interface ISignal{{method.Name}} : ISignal
            {
                void {{method.Name}}({{method.Parameters("Frame frame")}});
            }

            {{Raiser(method.Name, method.Parameters(), arguments, "partial ")}}
            """;
    }

    public static string Raiser(string signal, string parameters, string arguments, string modifier = "") => $$"""
        unsafe partial class FrameSignals
        {
            private ISignal{{signal}}[]? _{{signal}};

            public {{modifier}}void {{signal}}({{parameters}})
            {
                foreach (var system in _{{signal}} ??= Implementers<ISignal{{signal}}>())
                    if (Hears(system))
                        system.{{signal}}(_frame{{(arguments == "" ? "" : ", " + arguments)}});
            }
        }

        """;
}

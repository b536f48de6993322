using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Wires the views of the HUD to their mediators.</summary>
public sealed class BrakkaUIContext : ContextPlugin
{
    public override Promise BindComponents(StandardContext context)
    {
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
    }
}

using Vexil.framework;

namespace Vexil.extensions.mediation;

/// <summary>The mediators of a view, in the order in which they are added.</summary>
public sealed class MediationBinding() : Binding<MediationBinding>(BindingConstraintType.ONE, BindingConstraintType.MANY)
{
    /// <summary>The type under which mediators get the view, in place of its own.</summary>
    public Type? Abstraction { get; private set; }

    public MediationBinding ToAbstraction<T>() => ToAbstraction(typeof(T));

    /// <exception cref="MediationException">The view does not have that type.</exception>
    public MediationBinding ToAbstraction(Type abstraction)
    {
        var view = (Type)Keys[0]!;
        if (!abstraction.IsAssignableFrom(view))
            throw new MediationException(MediationExceptionType.VIEW_NOT_ASSIGNABLE,
                $"The View {view} has been bound to the abstraction {abstraction} which the View neither extends nor implements. ");
        Abstraction = abstraction;
        return Register();
    }
}

namespace Vexil.framework;

/// <summary>Files bindings by key and name, and notices when two claim the same place.</summary>
public abstract class Binder<TBinding> where TBinding : Binding<TBinding>, new()
{
    private readonly Dictionary<object, Dictionary<object, TBinding>> bindings = [];
    private readonly Dictionary<object, HashSet<TBinding>> conflicts = [];

    public TBinding Bind<T>() => Bind(typeof(T));

    /// <summary>Begins a new binding, which takes effect when it gets a value or a name.</summary>
    public virtual TBinding Bind(object key) => new TBinding { Resolver = Resolve }.Bind(key);

    public TBinding? GetBinding<T>(object? name = null) => GetBinding(typeof(T), name);

    /// <exception cref="BinderException">Any two bindings, not only those of this key, claim the same key and name.</exception>
    public virtual TBinding? GetBinding(object key, object? name = null)
    {
        if (conflicts.Count == 0)
            return Find(key, name);
        throw new BinderException(BinderExceptionType.CONFLICT_IN_BINDER,
            $"Binder cannot fetch Bindings when the binder is in a conflicted state.\nConflicts: {string.Join(", ", conflicts.Keys)}");
    }

    public void Unbind<T>(object? name = null) => Unbind(typeof(T), name);

    public virtual void Unbind(object key, object? name = null)
    {
        if (bindings.TryGetValue(key, out var named))
            named.Remove(name ?? BindingConst.UNNAMED);
        conflicts.Remove(key);
    }

    /// <summary>Files a binding under one of its keys.</summary>
    public virtual void ResolveBinding(TBinding binding, object key)
    {
        if (!IsFreeOfConflict(binding, key))
            return;
        if (!bindings.TryGetValue(key, out var named))
            bindings[key] = named = [];
        if (named.TryGetValue(binding.Name, out var stored) && stored != binding)
        {
            if (!stored.IsWeak && !binding.IsWeak)
            {
                conflicts[key] = [stored, binding];
                return;
            }
            if (stored.IsWeak && (!binding.IsWeak || stored.Value is null or Type))
                named.Remove(binding.Name);
        }
        // The binding may have been filed as unnamed before it got its name.
        if (named.GetValueOrDefault(BindingConst.UNNAMED) == binding)
            named.Remove(BindingConst.UNNAMED);
        named.TryAdd(binding.Name, binding);
    }

    /// <summary>Removes a binding that is about to be moved to another binder.</summary>
    protected void Withdraw(TBinding binding, object key)
    {
        if (Find(key, binding.Name) == binding)
            bindings[key].Remove(binding.Name);
        if (conflicts.TryGetValue(key, out var rivals) && rivals.Contains(binding))
            conflicts.Remove(key);
    }

    protected TBinding? Find(object key, object? name) =>
        bindings.TryGetValue(key, out var named) ? named.GetValueOrDefault(name ?? BindingConst.UNNAMED) : null;

    private void Resolve(TBinding binding)
    {
        foreach (var key in binding.Keys)
            ResolveBinding(binding, key!);
    }

    // A conflict ends when the binding has been given a name that none of its rivals has.
    private bool IsFreeOfConflict(TBinding binding, object key)
    {
        if (!conflicts.TryGetValue(key, out var rivals) || !rivals.Contains(binding))
            return true;
        if (rivals.Any(other => other != binding && other.Name.Equals(binding.Name)))
            return false;
        conflicts.Remove(key);
        return true;
    }
}

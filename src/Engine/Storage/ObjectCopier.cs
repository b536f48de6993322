using System.Collections;

namespace Thornmaw.Engine;

/// <summary>
/// Copies stored members from one tree of objects to a new one. Each original knows its counterpart while the copy is being made,
/// so references inside the tree can be redirected without a search.
/// </summary>
internal sealed class ObjectCopier
{
    private static readonly Stack<ObjectCopier> Idle = new();

    // Counterpart of whatever is left out: references to it become empty, or the copy would reach into the original.
    private static readonly EngineObject Nothing = new SceneObject(new Transform());

    private readonly List<EngineObject> _originals = [];
    private readonly List<IStorageCallbacks> _filled = [];

    /// <summary>Copies an asset, or the whole object of a component; the copy is complete, but in no scene.</summary>
    public static EngineObject Copy(EngineObject original)
    {
        // Constructors and callbacks may make copies of their own, so another copier may be at work already.
        if (!Idle.TryPop(out var copier))
            copier = new();
        try
        {
            return copier.CopyAll(original);
        }
        finally
        {
            copier._filled.Clear();
            Idle.Push(copier);
        }
    }

    private EngineObject CopyAll(EngineObject original)
    {
        EngineObject copy;
        try
        {
            if ((original as SceneObject ?? (original as Component)?.SceneObject) is { } root)
            {
                CreateTree(root);
            }
            else
            {
                Pair(original, (EngineObject)Activator.CreateInstance(original.GetType())!);
                original.Twin!.Name = original.Name;
            }
            copy = original.Twin!;
            using var filling = Filling.Begin();
            foreach (var source in _originals)
                if (source.Twin != Nothing)
                    CopyMembers(source, source.Twin!);
        }
        finally
        {
            foreach (var source in _originals)
                source.Twin = null;
            _originals.Clear();
        }
        foreach (var filled in _filled)
            Log.Guard(filled.OnAfterDeserialize, filled);
        return copy;
    }

    private SceneObject CreateTree(SceneObject source)
    {
        var copy = new SceneObject((Transform)Activator.CreateInstance(source.Transform.GetType())!)
        {
            Name = source.Name,
            Tag = source.Tag,
            Layer = source.Layer,
            IsHidden = source.IsHidden,
        };
        copy.SetActiveLoose(source.ActiveSelf);
        Pair(source, copy);
        Pair(source.Transform, copy.Transform);
        for (var i = 1; i < source.Components.Count; i++)
            if (!source.Components[i].IsDestroyed)
                Pair(source.Components[i], copy.AddComponent(source.Components[i].GetType())!);
        foreach (var child in source.Transform.Children)
        {
            if (child.SceneObject.IsHidden)
                LeaveOut(child);
            else
                CreateTree(child.SceneObject).Transform.PutBelow(copy.Transform);
        }
        return copy;
    }

    private void LeaveOut(Transform helper)
    {
        Pair(helper.SceneObject, Nothing);
        foreach (var component in helper.SceneObject.Components)
            Pair(component, Nothing);
        foreach (var child in helper.Children)
            LeaveOut(child);
    }

    private void Pair(EngineObject source, EngineObject copy)
    {
        source.Twin = copy;
        _originals.Add(source);
    }

    private void CopyMembers(object source, object copy)
    {
        (source as IStorageCallbacks)?.OnBeforeSerialize();
        foreach (var member in StoredType.Of(source.GetType()).Members)
        {
            var value = member.Get(source);
            if (member.CanSet)
                member.Set(copy, CopyValue(member.Form, value));
            else if (value is not null && member.Get(copy) is { } inPlace)
                CopyMembers(value, inPlace);
        }
        if (copy is IStorageCallbacks callbacks)
            _filled.Add(callbacks);
    }

    private object? CopyValue(StoredForm form, object? value)
    {
        if (value is null || form.Kind == StoredKind.Value)
            return value;
        switch (form.Kind)
        {
            case StoredKind.Reference:
                var twin = ((EngineObject)value).Twin;
                return twin == Nothing ? null : twin ?? value;
            case StoredKind.Nested:
                var nested = Activator.CreateInstance(value.GetType(), nonPublic: true)!;
                CopyMembers(value, nested);
                return nested;
            default:
                var list = (IList)value;
                var copy = list is Array array ? (IList)array.Clone() : (IList)Activator.CreateInstance(value.GetType())!;
                if (copy is Array && form.IsPlain)
                    return copy;
                for (var i = 0; i < list.Count; i++)
                {
                    if (copy is Array)
                        copy[i] = CopyValue(form.Item!, list[i]);
                    else
                        copy.Add(CopyValue(form.Item!, list[i]));
                }
                return copy;
        }
    }
}

using System.Reflection;

namespace Thornmaw.Engine;

/// <summary>A stored field or property of a class.</summary>
internal sealed class StoredMember
{
    private readonly FieldInfo? _field;
    private readonly PropertyInfo? _property;

    public StoredMember(FieldInfo field, StoredForm form)
    {
        (_field, Form, Name, CanSet) = (field, form, field.Name, !field.IsInitOnly);
        (FormerNames, NamesControl) = (Former(field), field.IsDefined(typeof(ControlNameAttribute)));
    }

    public StoredMember(PropertyInfo property, StoredForm form)
    {
        (_property, Form, Name, CanSet) = (property, form, property.Name, property.SetMethod is not null);
        (FormerNames, NamesControl) = (Former(property), property.IsDefined(typeof(ControlNameAttribute)));
    }

    public string Name { get; }

    public IReadOnlyList<string> FormerNames { get; }

    public StoredForm Form { get; }

    /// <inheritdoc cref="ControlNameAttribute"/>
    public bool NamesControl { get; }

    /// <summary>False for a member whose value can only be filled in place.</summary>
    public bool CanSet { get; }

    public object? Get(object owner) => _field is null ? _property!.GetValue(owner) : _field.GetValue(owner);

    public void Set(object owner, object? value)
    {
        if (_field is null)
            _property!.SetValue(owner, value);
        else
            _field.SetValue(owner, value);
    }

    private static string[] Former(MemberInfo member) =>
        [.. member.GetCustomAttributes<FormerNameAttribute>().Select(former => former.Name)];
}

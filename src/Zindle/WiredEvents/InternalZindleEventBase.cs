using System.Reflection;
using Thornmaw.Engine;
using ZindleTools.API;
using ZindleTools.Utilities;

namespace ZindleTools.Events;

public abstract partial class ZindleEventBase
{
    /// <summary>
    /// Changes the listeners that are stored with an event. A change takes effect when the event is next raised; one that is
    /// refused changes nothing.
    /// </summary>
    public sealed class InternalZindleEventBase(ZindleEventBase zindleEvent)
    {
        private const string error_NullMethod = "Can not register null method on {0} for callback!";
        private const string error_StaticMethod = "Could not register listener {0} on {1}. static functions are not supported.";
        private const string error_InValidMethod = "Could not register listener {0}.{1} on {2}. The method is not valid and cannot be supported.";
        private static readonly string error_InvalidTargetType =
            "Could not register callback {0} on {1}. The class {2} does not derive from " + typeof(EngineObject).AssemblyQualifiedName;

        private SerializedZindleCallerGroup Records => zindleEvent.m_PersistentCalls;

        public IReadOnlyList<Type> GetParameterTypes() => zindleEvent.GetParameterTypes();

        public void AddCall(ZindleBaseInvoker invoker) => zindleEvent.m_Calls.AddListener(invoker);

        public int GetRuntimeListenerCount() => zindleEvent.m_Calls.RuntimeCount;

        /// <summary>The method that a record means, or nothing.</summary>
        public MethodInfo? FindMethod(SerializedZindleCaller record) => ListenerMethods.Find(record, GetParameterTypes());

        public static MethodInfo? GetValidMethodInfo(SerializedZindleCaller record, IReadOnlyList<Type> argumentTypes) =>
            ListenerMethods.FindBest(record.Target?.GetType(), record.MethodName, argumentTypes);

        /// <summary>Whether files could hold, or the event bring, a value for every parameter.</summary>
        public bool IsMethodValid(object target, MethodInfo method) =>
            target.GetType().Is(method.DeclaringType) && !method.IsStatic
            && method.GetCachedParameters().All(parameter =>
                ZindleArgumentCache.SupportedTypes.Concat(GetParameterTypes()).Any(type => parameter.ParameterType.Is(type)));

        /// <summary>Adds an empty record and returns its index.</summary>
        public int AddPersistentListener()
        {
            Records.AddListener();
            return Records.Count - 1;
        }

        /// <summary>Adds a listener without arguments.</summary>
        public int AddPersistentListener(EngineObject? target, MethodInfo? method)
        {
            var index = AddPersistentListener();
            SetVoidCall(index, target, method);
            return index;
        }

        /// <summary>Adds a listener with fixed arguments. Those that are not listed keep their empty value.</summary>
        public void AddPersistentListener(EngineObject? target, MethodInfo? method, IReadOnlyList<int> indices, IReadOnlyList<object?> values)
        {
            var index = AddPersistentListener();
            if (method is not null)
                Records.GetListener(index).InitalizeArgumentList(method);
            SetStaticArguments(index, target, method, indices, values);
        }

        public void SetVoidCall(int index, EngineObject? target, MethodInfo? method)
        {
            if (!ValidateCallContract(method, target))
                return;
            Bind(index, target, method);
        }

        /// <summary>Changes one argument of a record that is bound already.</summary>
        public void SetStaticArgument(int index, EngineObject? target, MethodInfo? method, int argumentIndex, object? value)
        {
            if (!ValidateCallContract(method, target) || !ValidateSetArgument(index, argumentIndex))
                return;
            Records.SetStaticArgument(index, argumentIndex, value);
            zindleEvent.DirtyCalls();
        }

        public void SetStaticArguments(
            int index, EngineObject? target, MethodInfo? method, IReadOnlyList<int> argumentIndices, IReadOnlyList<object?> values)
        {
            if (!ValidateCallContract(method, target) || !ValidateSetArgument(index, argumentIndices))
                return;
            Bind(index, target, method);
            Records.SetStaticArguments(index, argumentIndices, values);
        }

        /// <summary>Feeds an argument from one of the event's own values.</summary>
        public void SetDynamicArgument(int index, EngineObject? target, MethodInfo? method, int argumentIndex, int parameterIndex)
        {
            if (!ValidateCallContract(method, target) || !ValidateSetArgument(index, argumentIndex))
                return;
            Bind(index, target, method);
            Records.SetDynamicArgument(index, argumentIndex, parameterIndex);
        }

        public void SetDynamicArguments(
            int index, EngineObject? target, MethodInfo? method, IReadOnlyList<int> argumentIndices, IReadOnlyList<int> parameterIndices)
        {
            if (!ValidateCallContract(method, target) || !ValidateSetArgument(index, argumentIndices))
                return;
            Bind(index, target, method);
            Records.SetDynamicArguments(index, argumentIndices, parameterIndices);
        }

        public void ClearPersistentListener(int index)
        {
            Records.ClearListener(index);
            zindleEvent.DirtyCalls();
        }

        public void RemovePersistentListener(EngineObject? target, MethodInfo? method)
        {
            if (method is null || method.IsStatic || !target.IsAlive())
                return;
            Records.RemoveListeners(target, method.Name);
            zindleEvent.DirtyCalls();
        }

        public void RemovePersistentListener(int index)
        {
            Records.RemoveListener(index);
            zindleEvent.DirtyCalls();
        }

        /// <summary>Takes effect only after another change to the event.</summary>
        public void InitalizeArgumentList(int index, IReadOnlyList<ZindleArgumentType> types) =>
            Records.InitalizeArgumentList(index, types);

        /// <inheritdoc cref="InitalizeArgumentList"/>
        public void SetArgumentType(int index, int argumentIndex, ZindleArgumentType type) =>
            Records.SetArgumentType(index, argumentIndex, type);

        private void Bind(int index, EngineObject? target, MethodInfo? method)
        {
            Records.SetListener(index, target, method!.Name);
            zindleEvent.DirtyCalls();
        }

        private bool ValidateCallContract(MethodInfo? method, EngineObject? target)
        {
            if (method is null)
                throw new ArgumentNullException(nameof(method), string.Format(error_NullMethod, target));
            if (!target.IsAlive())
                throw new ArgumentException(string.Format(error_InvalidTargetType, method.Name, target, target?.GetType().FullName ?? "null"));
            if (method.IsStatic)
                throw new ArgumentException(string.Format(error_StaticMethod, method, typeof(InternalZindleEventBase).FullName));
            if (IsMethodValid(target, method))
                return true;
            Log.Warning(string.Format(error_InValidMethod, target, method, typeof(InternalZindleEventBase).FullName), target);
            return false;
        }

        private bool ValidateSetArgument(int index, IReadOnlyList<int> argumentIndices)
        {
            if (argumentIndices is null)
                throw new ArgumentNullException(nameof(argumentIndices), "the array of argument indices is null");
            return argumentIndices.All(argument => ValidateSetArgument(index, argument));
        }

        private bool ValidateSetArgument(int index, int argumentIndex)
        {
            if (index < 0 || index >= Records.Count)
            {
                Log.Warning("Call Index out of Bounds. cannot set Argument");
                return false;
            }
            if (argumentIndex >= 0 && argumentIndex < Records.GetListener(index).Arguments?.Count)
                return true;
            Log.Warning("Argument Index out of Bounds. cannot set Argument");
            return false;
        }
    }
}

using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.API;

namespace ZindleTools.Events;

// Files hold an event under the name of its class, so each kind of value has one.

public class ActionEvent : ZindleEvent;

public class FloatEvent : ZindleEvent<float>
{
    public FloatEvent() { }
    public FloatEvent(string parameterName) : base(parameterName) { }
}

public class BoolEvent : ZindleEvent<bool>
{
    public BoolEvent() { }
    public BoolEvent(string parameterName) : base(parameterName) { }
}

public class IntEvent : ZindleEvent<int>
{
    public IntEvent() { }
    public IntEvent(string parameterName) : base(parameterName) { }
}

public class StringEvent : ZindleEvent<string>
{
    public StringEvent() { }
    public StringEvent(string parameterName) : base(parameterName) { }
}

public class SystemObjectEvent : ZindleEvent<object>
{
    public SystemObjectEvent() { }
    public SystemObjectEvent(string parameterName) : base(parameterName) { }
}

public class EngineObjectEvent : ZindleEvent<EngineObject>
{
    public EngineObjectEvent() { }
    public EngineObjectEvent(string parameterName) : base(parameterName) { }
}

public class DataAssetEvent : ZindleEvent<DataAsset>
{
    public DataAssetEvent() { }
    public DataAssetEvent(string parameterName) : base(parameterName) { }
}

public class Vector2Event : ZindleEvent<Vector2>
{
    public Vector2Event() { }
    public Vector2Event(string parameterName) : base(parameterName) { }
}

public class Vector3Event : ZindleEvent<Vector3>
{
    public Vector3Event() { }
    public Vector3Event(string parameterName) : base(parameterName) { }
}

public class Vector4Event : ZindleEvent<Vector4>
{
    public Vector4Event() { }
    public Vector4Event(string parameterName) : base(parameterName) { }
}

public class ColorEvent : ZindleEvent<Color>
{
    public ColorEvent() { }
    public ColorEvent(string parameterName) : base(parameterName) { }
}

public class QuaternionEvent : ZindleEvent<Quaternion>
{
    public QuaternionEvent() { }
    public QuaternionEvent(string parameterName) : base(parameterName) { }
}

public class SceneObjectEvent : ZindleEvent<SceneObject>
{
    public SceneObjectEvent() { }
    public SceneObjectEvent(string parameterName) : base(parameterName) { }
}

public class TransformEvent : ZindleEvent<Transform>
{
    public TransformEvent() { }
    public TransformEvent(string parameterName) : base(parameterName) { }
}

public class BehaviourEvent : ZindleEvent<Behaviour>
{
    public BehaviourEvent() { }
    public BehaviourEvent(string parameterName) : base(parameterName) { }
}

public class IPoolableEvent : ZindleEvent<IPoolable>
{
    public IPoolableEvent() { }
    public IPoolableEvent(string parameterName) : base(parameterName) { }
}

public class ColliderEvent : ZindleEvent<Collider>
{
    public ColliderEvent() { }
    public ColliderEvent(string parameterName) : base(parameterName) { }
}

public class CameraEvent : ZindleEvent<Camera>
{
    public CameraEvent() { }
    public CameraEvent(string parameterName) : base(parameterName) { }
}

public class AudioClipEvent : ZindleEvent<AudioClip>
{
    public AudioClipEvent() { }
    public AudioClipEvent(string parameterName) : base(parameterName) { }
}

public class BaseEventDataEvent : ZindleEvent<BaseEventData>
{
    public BaseEventDataEvent() { }
    public BaseEventDataEvent(string parameterName) : base(parameterName) { }
}

public class PointerEventDataEvent : ZindleEvent<PointerEventData>
{
    public PointerEventDataEvent() { }
    public PointerEventDataEvent(string parameterName) : base(parameterName) { }
}

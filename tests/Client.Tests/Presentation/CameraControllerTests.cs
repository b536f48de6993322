using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

public sealed class CameraControllerTests : EngineTest
{
    private static readonly Vector3 Offset = new(0, 12, -9);

    private readonly CameraController _camera;
    private readonly Transform _hero;

    public CameraControllerTests()
    {
        _hero = new SceneObject("Hero").Transform;
        var eye = new SceneObject("Eye", null, active: false);
        eye.AddComponent<Camera>();
        _camera = eye.AddComponent<CameraController>();
        (_camera.cameraOffset, _camera.cameraTargetBounds) = (Offset, new(100, 0, 60));
        eye.SetActive(true);
    }

    private Vector3 Focus => _camera.Transform.Position - Offset;

    [Fact]
    public void ItFollowsUntilATapLetsGoOfWhomADeadPlayerWatches()
    {
        _hero.Position = new(20, 0, 5);
        CameraController.SetCameraTarget.Invoke(_hero);
        Devices.PressMouse(0);
        Step();
        Assert.Equal(new(20, 0, 5), Focus);

        CameraController.playerDead = true;
        Step();
        _hero.Position = new(-40, 0, 0);
        Step();
        Assert.True(_camera.IsFree);
        Assert.Equal(new(20, 0, 5), Focus);

        // Dragging to the left looks further to the right, but never off the map.
        Drag(-0.25f);
        Assert.Equal(20 + _camera.dragMoveSpeedX / 4, Focus.X, 0.01f);
        for (var i = 0; i < 8; i++)
            Drag(-0.25f);
        Assert.Equal(50, Focus.X);

        CameraController.SetCameraTarget.Invoke(_hero);
        CameraController.playerDead = false;
        Step();
        Assert.Equal(new(-40, 0, 0), Focus);
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(6, 0.5f)]
    [InlineData(9.9f, 0.0125f)]
    [InlineData(10.5f, 0)]
    public void ShakesFadeWithTheDistanceAndWithTime(float distance, float strength)
    {
        CameraController.SetCameraTarget.Invoke(_hero);
        CameraController.CameraShakeSignal.Invoke(new()
        {
            CamShakeMagnitudeMax = 1,
            CamShakeSpeedMax = 50,
            CamShakeSpeedMin = 50,
            CamShakeTime = 1,
            ShakeSourcePosition = new(distance, 0, 0),
        });
        var farthest = 0f;
        for (var i = 0; i < 50; i++)
        {
            Step(1, 0.01f);
            farthest = MathF.Max(farthest, Focus.Length());
        }
        Assert.InRange(farthest, strength * 0.3f, strength * 1.42f);
        Step(60, 0.01f);
        Assert.Equal(0, Focus.Length(), 0.0001f);
    }

    private static void Drag(float part)
    {
        Devices.ReleaseMouse(0);
        Devices.MoveMouse(Devices.ScreenSize / 2);
        Step();
        Devices.PressMouse(0);
        Step();
        Devices.MoveMouse(Devices.ScreenSize * new Vector2(0.5f + part, 0.5f));
        Step();
    }
}

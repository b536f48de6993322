using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Lays the server's prizes out as a wheel, each slice as wide as its chance. A spin awards nothing, so only a developer scene has one.</summary>
public sealed class PrizeWheel : InjectedLoader
{
    public Button SpinButton = null!;
    public WheelPrizeView WheelSlicePrefab = null!;
    public Transform WheelContainer = null!;
    public List<Color> SliceColors = [Color.White];

    [Inject] public TitleData TitleData { get; set; } = null!;

    public void PopulateWheelPrizes(bool refetch)
    {
        if (!refetch)
            return;
        foreach (var slice in WheelContainer.Children.ToArray())
            slice.SceneObject.Destroy();
        var (total, degrees) = (TitleData.GetPrizeMaxWeight(), 0f);
        if (total <= 0)
            return;
        foreach (var (index, prize) in TitleData.WheelPrizes!.Index())
        {
            var share = (float)prize.weight / total;
            WheelSlicePrefab.Instantiate(WheelContainer).Show(prize.DisplayName, SliceColors[index % SliceColors.Count], degrees, share);
            degrees += share * 360;
        }
    }

    public void GetPrize() => throw new NotImplementedException("The wheel awards nothing.");

    protected override void OnCreated()
    {
        base.OnCreated();
        Listen(SpinButton.OnClick, GetPrize, Until.Destroyed);
        WhenInjected(() => TitleData.PromiseLoaded.CatchAndDone(() => PopulateWheelPrizes(true)), isShown: false);
    }
}

/// <summary>One slice of the prize wheel.</summary>
public sealed class WheelPrizeView : Behaviour
{
    public Image Slice = null!;
    public new Text Name = null!;

    /// <param name="startDegrees">Counterclockwise from the top.</param>
    /// <param name="share">The slice's part of the whole wheel, from 0 to 1.</param>
    public void Show(string name, Color color, float startDegrees, float share)
    {
        (Name.Value, Slice.Color, Slice.FillAmount) = (name, color, share);
        Slice.Transform.LocalRotation = Turned(startDegrees);
        // The name runs along the middle of the slice.
        Name.Transform.LocalRotation = Turned(90 + share * 180);
    }

    private static Quaternion Turned(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitZ, float.DegreesToRadians(degrees));
}

/// <summary>The wheel's prizes for code that has no title data at hand.</summary>
public static class PrizeWheelTitleData
{
    public static List<PrizeData> PrizeWheelList { get; private set; } = [];

    public static int maxWeight => PrizeWheelList.Sum(static prize => prize.weight);

    public static void ParseTitleData(InfoResultPayload information)
    {
        if (information.TitleData?.GetValueOrDefault("WheelPrizes") is { } prizes)
            PrizeWheelList = Json.Read<List<PrizeData>>(prizes) ?? [];
    }

    /// <summary>Draws the index of a prize by weight; -1 when no prize has a weight.</summary>
    public static int GetPrize()
    {
        var mark = Dice.Range(0, maxWeight);
        return PrizeWheelList.FindIndex(prize => (mark -= prize.weight) < 0);
    }
}

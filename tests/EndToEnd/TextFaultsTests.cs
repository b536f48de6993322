using Thornmaw.Client.Tests;
using Thornmaw.Driver;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.EndToEnd;

public sealed class TextFaultsTests : OnlineGame
{
    [Theory]
    [InlineData("Fits", 0, true, false, null)]
    [InlineData("Far too many words for one line", 0, false, true, "is cut short")]
    [InlineData("Onewordthatislongerthantheline", 0, true, false, "is cut short")]
    [InlineData("Far too many words for one line", 0, false, false, "wider than its place")]
    [InlineData("Far too many words for one line, or for two", 0, true, false, "more lines than its place")]
    [InlineData("Fits", -1000, true, false, "leaves the screen")]
    public void TheTourNoticesTextThatCannotBeReadWhole(string words, float x, bool wraps, bool trims, string? fault)
    {
        var text = new SceneObject("Words").AddComponent<Text>();
        text.Transform.SetParent(new SceneObject("Screen").AddComponent<Canvas>().Transform, false);
        (text.RectTransform.Pin, text.RectTransform.SizeDelta, text.RectTransform.AnchoredPosition) = (Pin.Center, new(160, 40), new(x, 0));
        (text.Value, text.Wrap, text.Trim) = (words, wraps, trims);
        Frames(1);

        if (fault is null)
            Assert.Empty(TextFaults.Find());
        else
            Assert.Contains(fault, Assert.Single(TextFaults.Find()));
    }
}

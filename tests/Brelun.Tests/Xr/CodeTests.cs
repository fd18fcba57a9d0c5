using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Web;
using static Brelun.Xr.DecodedQRCode;

namespace Brelun.Tests.Xr;

public sealed class CodeTests : CloudTest, I_QRCodeTrackingListener
{
    private readonly List<string> m_heard = [];

    void I_QRCodeTrackingListener.QRCodeAquired(int id, DecodedQRCode content, Vector3 position, Quaternion rotation) =>
        m_heard.Add($"{content.qrCodeType} {content.assetId}");
    void I_QRCodeTrackingListener.QRCodeTrackingLost(int id) => m_heard.Add("lost");
    void I_QRCodeTrackingListener.TrackingStateChanged(bool isTracking, string? message) => m_heard.Add($"{isTracking} {message}");
    void I_QRCodeTrackingListener.ForceStopQRCodetracking() { }

    [Theory]
    [InlineData("BRL:A:x", QRCodeType.ASSET, "x")]
    [InlineData("BRL:R:x", QRCodeType.MULTIPLAYER_ROOM, "x")]
    [InlineData("BRL:L:", QRCodeType.LOGIN_TOKEN, "")]
    [InlineData("BRL:S:x", QRCodeType.SPECIAL, "x")]
    [InlineData("brl:A:x")]
    [InlineData("BRL:a:x")]
    [InlineData("BRL:X:x")]
    [InlineData("BRL::x")]
    [InlineData("BRL:A:x:y")]
    [InlineData("BRL:A")]
    [InlineData("")]
    public void Codes_have_three_parts(string text, QRCodeType type = default, string? content = null)
    {
        var expected = new DecodedQRCode(type, content, 7, content is null ? DecodedQRCodeStatus.INVALID : DecodedQRCodeStatus.OK);
        Assert.Equal(expected, Read(7, text));
    }

    [Theory]
    [InlineData(2)]
    [InlineData(5)]
    [InlineData(ScanOptions.k_allGreys)]
    public void Codes_are_read_with_fewer_greys(int greys) =>
        Assert.Equal("BRL:S:hello", ScanCode.Read(
            ScanCode.Draw("BRL:S:hello", new Colour32(20, 0, 60), new Colour32(255, 240, 200), pointsOfCell: 5), new ScanOptions(Greys: greys)));

    [Fact]
    public void Few_greys_bring_out_a_faint_code()
    {
        Texture faint = ScanCode.Draw("BRL:S:hello", new Colour32(124, 124, 124), new Colour32(132, 132, 132), pointsOfCell: 5);
        Assert.Null(ScanCode.Read(faint, new ScanOptions()));
        Assert.Equal("BRL:S:hello", ScanCode.Read(faint, new ScanOptions(Greys: 2)));
    }

    [Fact]
    public void Codes_are_read_from_dropped_pictures_while_somebody_wants_them()
    {
        World world = StartLoggedIn();
        string file = Path.GetTempFileName();
        Texture code = ScanCode.Draw("BRL:S:hello", new Colour32(20, 0, 60), new Colour32(255, 240, 200), pointsOfCell: 5);
        File.WriteAllBytes(file, PictureFile.ToPng(code.Width, code.Height, code.Pixels));
        In(world, () => QRCodeTrackingManager.Instance.AddTrackingListener(this));
        Run(1.1f);
        Drop();
        Assert.Equal("SPECIAL hello", m_heard[^1]);
        Assert.True(In(world, () => QRCodeTrackingManager.Instance.GetTrackingState(1, out _, out _)));
        Drive(world, "click \"Take down\"\nwait 0.1");
        Assert.Equal("lost", m_heard[^1]);

        File.WriteAllBytes(file, PictureFile.ToPng(1, 1, [0, 0, 0, 255]));
        Drop();
        Assert.Equal("True There is no code in this picture", m_heard[^1]);
        File.WriteAllBytes(file, PictureFile.ToPng(code.Width, code.Height, code.Pixels));
        Drop();
        Assert.Equal(["True ", "SPECIAL hello"], m_heard[^2..]);
        Assert.Equal(0, In(world, () => StageOf(world).GetItemCount()));

        In(world, () => QRCodeTrackingManager.Instance.RemoveTrackingListener(this));
        Run(1.1f);
        Assert.False(In(world, () => QRCodeTrackingManager.Instance.IsTracking()));
        Drop();
        Assert.Equal(1, In(world, () => StageOf(world).GetItemCount()));
        File.Delete(file);

        void Drop()
        {
            In(world, () => world.DropFile(file));
            Run(0.3f);
        }
    }

    [Fact]
    public void However_many_codes_hang_in_the_room_each_is_seen()
    {
        World world = StartWithCloud();
        for (int i = 0; i < 14; i++)
            In(world, () => QRCodeTrackingManager.Instance.Desktop!.Enter($"BRL:S:{i}"));
        Run(0.1f);
        Vector3[] places = [.. world.FindAll<CodePoster>().Select(poster => poster.Transform.Position)];
        Assert.Equal(14, places.Length);
        Assert.All(places, place => Assert.DoesNotContain(places, other => other != place && Vector3.Distance(other, place) < 0.03f));
        Assert.DoesNotContain(places[..6], place => places[..6].Any(other => other != place && Vector3.Distance(other, place) < 0.12f));
    }

    [Fact]
    public void Simulated_codes_take_over_from_the_device_and_back()
    {
        World world = StartLoggedIn();
        In(world, () => QRCodeTrackingManager.Instance.AddTrackingListener(this));
        Run(1.1f);
        In(world, () => QRCodeTrackingManager.Instance.SimulateQRCodes(true));
        Run(2.2f);
        Assert.Equal(["True ", "False ", "True ", "ASSET shelf-0"], m_heard);
        In(world, () => QRCodeTrackingManager.Instance.SimulateQRCodes(false));
        Run(1.2f);
        Assert.Equal(["False ", "True "], m_heard[^2..]);
    }

    [Fact]
    public void A_login_does_not_hang_in_the_room()
    {
        World world = StartWithCloud();
        In(world, () => QRCodeTrackingManager.Instance.Desktop!.Enter("BRL:L:x"));
        Assert.Empty(world.FindAll<CodePoster>());
    }

    [Fact]
    public void Whoever_types_at_the_page_for_codes_types_the_code()
    {
        World world = StartLoggedIn();
        Drive(world, "click Import\nwait 0.2\nclick \"Enter a code\"\nwait 0.5");
        UIInputTextField field = world.FindAll<MainMenuScanQRPage>().Single().m_codeField.m_field;
        var desk = new Desk(world);
        desk.Move(desk.ToWindow(field.Transform.Position - field.Transform.Up * 0.1f));
        Step(20);
        foreach (char letter in "brl")
        {
            desk.Press(Key.A + letter - 'a');
            desk.Type($"{letter}");
            Step(5);
            desk.Release(Key.A + letter - 'a');
        }
        Assert.Equal("brl", field.GetTextString());
    }

    [Fact]
    public void A_room_code_leads_to_the_question_and_other_codes_do_not()
    {
        World world = StartLoggedIn();
        Drive(world, "click Multiplayer\nwait 0.2");
        Paste("BRL:A:x");
        Assert.Contains(world.FindAll<FloatingText>(), text => text.m_myText!.GetTextString() == "That is not a room code");
        Assert.Empty(world.FindAll<CodePoster>());
        Script.Answer("POST /cloud/v1/graphql", 200, """{"data":{"room":{"title":"The meadow","description":"","owner":{"uid":"ben"}}}}""");
        Paste("BRL:R:m\"1");
        Assert.Contains("Joining room: The meadow", Drive(world, "texts"));
        Assert.Contains(Script.Received, request => Json.Parse(request.Text)["query"].Text?.Contains(@"m\u00221") == true);
        Drive(world, "click Yes\nwait 4");
        Assert.Equal("m\"1", world.Room.RoomName);
        Drive(world, "click \"Go Offline\"\nwait 0.5\nclick Yes\nwait 4");

        // So does one that was entered where things are imported.
        Drive(world, "click Import\nwait 0.2\nclick \"Enter a code\"\nwait 0.2");
        Script.Answer("POST /cloud/v1/graphql", 200, """{"data":{"room":{"title":"The meadow","description":"","owner":{"uid":"ben"}}}}""");
        Paste("BRL:R:m");
        Assert.Contains("Joining room: The meadow", Drive(world, "click \"Open multiplayer\"\nwait 0.5\ntexts"));

        void Paste(string code)
        {
            world.Text.Clipboard.Text = code;
            Drive(world, "click Paste\nwait 0.5");
        }
    }
}

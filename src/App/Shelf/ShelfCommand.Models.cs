/*
 * Turns a scene object into an entry of the shelf's models: a square picture, a glTF export packed
 * as a zip, and the numbers that describe it. AddPainted makes its own shape, stands it in the
 * studio and takes it away again, while Photograph calls AddModel for things that it has placed
 * itself. AddModel photographs what stands in the studio at that moment, so the thing has to be
 * placed and turned before. The entries gather in m_models, which Fill reads once the photographs
 * and paintings are done.
 */
using System.Numerics;
using Cloud.Shelves;
using Platform.Animation;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models.Gltf;
using Platform.Scene;
using Platform.Storage;

namespace App;

internal sealed partial class ShelfCommand
{
    private const int k_modelPicture = 256;
    /// <summary>
    /// One whole round of a propeller. Its five keys come at 0, 0.125, 0.25, 0.375 and 0.5 seconds.
    /// </summary>
    private const float k_secondsOfTurn = 0.5f;

    private readonly List<ShelfModel> m_models = [];

    /// <summary>A simple shape with a painting on it.</summary>
    private void AddPainted(string name, string words, Mesh mesh, string painting)
    {
        // First throws when no painting has this title, so the titles given in Paint must match
        // Paintings.All to the letter.
        Action<SkiaSharp.SKCanvas, float> paint = Paintings.All.First(known => known.Title == painting).Paint;
        var texture = new Texture(Paintings.k_width, Paintings.k_height, Paintings.Paint(paint, 0, Paintings.k_width, Paintings.k_height));
        SceneObject thing = m_studio.World.CreateObject(name);
        var renderer = thing.Add<MeshRenderer>();
        (renderer.Mesh, renderer.Materials) = (mesh, [new Material(Shading.Lit, Colour.White) { Texture = texture }]);
        m_studio.Place(thing);
        thing.Transform.Rotation = s_view;
        m_studio.ComeNear();
        AddModel(thing, name, words, "Things", Colour.Hex("#F2E3C9"));
        m_studio.GoBack();
        m_studio.Remove(thing);
    }

    /// <summary>
    /// The thing is photographed as it is turned now, but exported unturned. Its rotation is put
    /// back afterwards, because Photograph goes on to publish and film the same thing.
    /// </summary>
    private void AddModel(SceneObject thing, string name, string words, string category, Colour ground)
    {
        byte[] picture = PictureFile.ToPng(k_modelPicture, k_modelPicture, SquareOf(m_studio.Shoot(ground)));
        Quaternion turn = thing.Transform.Rotation;
        thing.Transform.Rotation = Quaternion.Identity;
        var writer = new GltfWriter();
        writer.Add(thing);
        // A propeller can run.
        SceneObject? propeller = thing.GetAllBelow<MeshRenderer>().Select(renderer => renderer.SceneObject)
            .FirstOrDefault(part => part.Parent?.Name == "Propeller" || part.Name == "Propeller");
        // Just the first match turns; a thing without a propeller is listed with 0 animations.
        if (propeller is not null)
            AddTurning(writer, propeller);
        thing.Transform.Rotation = turn;
        (string, byte[])[] files = writer.ToFiles();
        byte[] archive = Archives.Pack(files);
        // A mesh that two renderers share is counted twice below, and renderers without a mesh are
        // left out.
        Mesh[] meshes = [.. thing.GetAllBelow<MeshRenderer>().Select(renderer => renderer.Mesh).OfType<Mesh>()];
        string file = Keep(archive, "zip");
        // The count is read before the entry is added, so the first, third and fifth models are
        // picked, and so on.
        m_models.Add(new ShelfModel(Archives.IdOf(files), name, $"{name}. Made of the program's own parts.", k_author, k_licence, words, category,
            file, archive.Length, Keep(picture, "png"), k_modelPicture, meshes.Sum(mesh => mesh.Vertices.Length), meshes.Sum(mesh => mesh.TriangleCount),
            propeller is null ? 0 : 1, IsPicked: m_models.Count % 2 == 0));
    }

    private static void AddTurning(GltfWriter writer, SceneObject part)
    {
        // Quarter turns from 0 to 360 degrees. Interpolation between two rotations takes the
        // shorter way, so keys at 0 and 360 alone would leave the part standing still.
        Quaternion[] turns = [.. Enumerable.Range(0, 5).Select(i => part.Transform.LocalRotation * Rotation.AngleAxis(90 * i, Vector3.UnitZ))];
        // Four numbers for each key, in the order X, Y, Z, W: 20 values for the 5 times.
        var track = new AnimationTrack(0, TrackTarget.Rotation, Interpolation.Lines,
            [.. Enumerable.Range(0, 5).Select(i => i * k_secondsOfTurn / 4)], [.. turns.SelectMany(turn => (float[])[turn.X, turn.Y, turn.Z, turn.W])], width: 4);
        writer.Add(new AnimationClip("Run", [track]), [part]);
    }

    /// <summary>The middle of a photograph.</summary>
    private static byte[] SquareOf(byte[] pixels)
    {
        using var whole = new SkiaSharp.SKBitmap(
            new SkiaSharp.SKImageInfo(Studio.k_width, Studio.k_height, SkiaSharp.SKColorType.Rgba8888, SkiaSharp.SKAlphaType.Unpremul));
        System.Runtime.InteropServices.Marshal.Copy(pixels, 0, whole.GetPixels(), pixels.Length);
        using var square = new SkiaSharp.SKBitmap(
            new SkiaSharp.SKImageInfo(k_modelPicture, k_modelPicture, SkiaSharp.SKColorType.Rgba8888, SkiaSharp.SKAlphaType.Unpremul));
        using var canvas = new SkiaSharp.SKCanvas(square);
        // Cuts equal strips off both sides and keeps the full height; a photograph of 640 by 480
        // would lose 80 on the left. The photograph must not be higher than wide.
        int left = (Studio.k_width - Studio.k_height) / 2;
        using var image = SkiaSharp.SKImage.FromBitmap(whole);
        canvas.DrawImage(image, SkiaSharp.SKRect.Create(left, 0, Studio.k_height, Studio.k_height),
            SkiaSharp.SKRect.Create(k_modelPicture, k_modelPicture), new SkiaSharp.SKSamplingOptions(SkiaSharp.SKCubicResampler.Mitchell));
        canvas.Flush();
        return square.Bytes;
    }
}

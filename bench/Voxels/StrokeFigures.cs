/*
 * Drives the voxel editor as a user would, with a pointer and a button, and times the frames of
 * eight strokes. Measure starts the product, opens the form for a new model, sets its size, spawns
 * the volume and picks a brush size, with frames run between most of these steps so that they can
 * take effect. The model isn't emptied between strokes, so later ones work on what earlier ones
 * left.
 */
using System.Diagnostics;
using Brelun.Services;
using Brelun.Startup;
using Brelun.Tests.Controls;
using Brelun.UI;
using Brelun.VoxelEditor;
using Brelun.VoxelEngine;
using Platform.Input;

namespace Bench.Voxels;

/// <summary>Somebody scribbles hastily in a model of 90^3 voxels, with the largest brush: frames without drawing.</summary>
internal static class StrokeFigures
{
    private const int k_side = 90, k_strokes = 8, k_framesOfStroke = 120;

    internal static void Measure()
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates(), WaitsForBackgroundWork = false });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        Run(100);
        var desk = new Desk(world);
        // Whoever makes a model has pressed something before.
        desk.Press(Key.MouseLeft);
        Run(10);
        desk.Release(Key.MouseLeft);
        Run(10);
        ServiceManager.Instance.DisplayCreateNewServiceItemInterface(1, 0, default, Vector3.One, Quaternion.Identity);
        Run(10);
        // The size sliders are recognised by their maximum of 90, and each is pushed to it.
        foreach (UISlider3D slider in world.FindAll<UISlider3D>().Where(slider => slider.m_maxXValue == k_side))
            slider.SetValue(k_side);
        world.Find<VoxelCreatorController>()!.SpawnVoxelVolume();
        Run(100);
        var editor = (VoxelEditorService)ServiceManager.Instance.GetServiceById(ServiceManager.SERVICE_IDS.VOXEL_EDIT)!;
        VoxelVolume model = editor.EditedVolume!;
        editor.SetPointBrushSize(10);
        for (int stroke = 0; stroke < k_strokes; stroke++)
        {
            PointAt(0);
            Run(5);
            desk.Press(Key.MouseLeft);
            List<double> times = [];
            for (int i = 0; i < k_framesOfStroke; i++)
            {
                // Each stroke begins one radian further along the curve.
                PointAt(i * 0.35f + stroke);
                times.Add(Run(1));
            }
            desk.Release(Key.MouseLeft);
            Run(10);
            int drawn = model.GetCurrentFrame().VoxelArray!.Take(model.Size.Count).Count(voxel => voxel.Active);
            Console.WriteLine($"| stroke {stroke + 1} in {model.Size.X} x {model.Size.Y} x {model.Size.Z}, {drawn} voxels set | "
                + $"median {times.Order().ElementAt(times.Count / 2):0.0} ms, longest {times.Max():0.0} ms |");
        }

        // x and z stay between 7 and 83, inside the 90 voxels; angle 0 gives x = 83, z = 45. The
        // pointer aims half a voxel below the position of the bottom layer.
        void PointAt(float angle)
        {
            (int x, int z) = ((int)(45 + 38 * MathF.Cos(angle)), (int)(45 + 38 * MathF.Sin(1.3f * angle)));
            desk.Move(desk.ToWindow(model.GetVoxelWorldPosition(x, 0, z) - new Vector3(0, model.VoxelSize / 2, 0)));
        }

        double Run(int frames)
        {
            double longest = 0;
            for (int i = 0; i < frames; i++)
            {
                long start = Stopwatch.GetTimestamp();
                world.Step(1 / 72f);
                longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                // Comes after the clock is read. It leaves time between frames for background
                // work, which the world doesn't wait for.
                Thread.Sleep(8);
            }
            return longest;
        }
    }
}

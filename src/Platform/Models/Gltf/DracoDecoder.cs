using System.ComponentModel;
using System.Diagnostics;

namespace Platform.Models.Gltf;

/// <summary>Unpacks shapes in a process of its own, which gets only so much memory and time: strangers have packed them.</summary>
internal static class DracoDecoder
{
    /// <summary>What users read of models that the decoder can't read whole, and where it is missing.</summary>
    internal const string k_needed = "It is compressed with Draco";

    private const long k_memory = 256 * 1024 * 1024;
    private const int k_timesTheShape = 8, k_secondsOfWork = 20, k_notFound = 127;

    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(60);

    /// <param name="size">Of the numbers in it.</param>
    /// <param name="form">"ply" is quicker to read, "obj" takes all kinds of numbers.</param>
    /// <exception cref="ModelException">The decoder is missing.</exception>
    /// <exception cref="InvalidDataException">It is damaged.</exception>
    internal static byte[] Decode(ReadOnlySpan<byte> packed, long size, string form)
    {
        string folder = Directory.CreateTempSubdirectory().FullName;
        string source = Path.Combine(folder, "shape.drc"), target = Path.Combine(folder, "shape." + form);
        try
        {
            File.WriteAllBytes(source, packed);
            long most = k_memory + size * k_timesTheShape;
            Run([$"--as={most}", $"--fsize={most}", $"--cpu={k_secondsOfWork}", "draco_decoder", "-i", source, "-o", target]);
            return File.Exists(target) ? File.ReadAllBytes(target) : throw new InvalidDataException("It can't be unpacked");
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private static void Run(string[] arguments)
    {
        var start = new ProcessStartInfo("prlimit", arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        try
        {
            using Process process = Process.Start(start)!;
            if (!process.WaitForExit(s_patience))
                process.Kill();
            else if (process.ExitCode == k_notFound)
                throw new ModelException(k_needed);
        }
        catch (Win32Exception)
        {
            throw new ModelException(k_needed);
        }
    }
}

using System.Reflection;
using System.Runtime.CompilerServices;

namespace Platform.Jobs;

/// <summary>Code is compiled when it first runs. This does it before, in the background, so that no frame waits for it.</summary>
public static class EarlyCode
{
    private const BindingFlags k_declared = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>Compiles all code in the namespace of each of these types.</summary>
    public static void Prepare(params Type[] examples) =>
        new Thread(() => TryCompile(examples)) { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = "Early code" }.Start();

    private static void TryCompile(Type[] examples)
    {
        try
        {
            Compile(examples);
        }
        catch (Exception e)
        {
            Log.Error("Some code is compiled only when it runs", e);
        }
    }

    private static void Compile(Type[] examples)
    {
        foreach (Type example in examples)
        {
            foreach (Type type in example.Assembly.GetTypes().Where(type => type.Namespace == example.Namespace && !type.ContainsGenericParameters))
            {
                foreach (MethodBase method in type.GetMembers(k_declared).OfType<MethodBase>().Where(method => !method.IsAbstract && !method.ContainsGenericParameters))
                    RuntimeHelpers.PrepareMethod(method.MethodHandle);
            }
        }
    }
}

using Xunit;

namespace Tests.Shared;

/// <summary>Tests walk at random, each time on the same ways. More of them by the environment: WALKS=20, and FIRST_WALK=7 for one that failed.</summary>
public static class Walks
{
    public static TheoryData<int> Seeds => new(Enumerable.Range(Number("FIRST_WALK", 1), Number("WALKS", 2)));

    public static int Number(string name, int usual) => int.TryParse(Environment.GetEnvironmentVariable(name), out int number) ? number : usual;
}

using Bench.Rooms;
using BenchmarkDotNet.Running;

switch (args)
{
    case ["relay"]: RelayLoad.Measure(); break;
    case ["relay-server"]: RelayLoad.Serve(); break;
    default: BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args); break;
}

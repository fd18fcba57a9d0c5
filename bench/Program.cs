/*
 * Chooses from the command line what to run: a known word starts one measurement or server, and
 * anything else goes to BenchmarkDotNet. The patterns match the whole argument list, so a known
 * word with the wrong number of arguments also ends up at the switcher.
 */
using Bench;
using Bench.Busy;
using Bench.Drawing;
using Bench.Rooms;
using Bench.Voxels;
using Brelun.Core;
using BenchmarkDotNet.Running;

switch (args)
{
    case ["relay"]: RelayLoad.Measure(); break;
    // RelayLoad.Measure starts this program again with this very word, as MessageFigures does with
    // the two other server words, so the spellings must stay equal on both sides.
    case ["relay-server"]: RelayLoad.Serve(); break;
    case ["drawing"]: CrowdFigures.Measure(); FirstViewFigures.Measure(); ManyToysFigures.Measure(); break;
    case ["messages"]: MessageFigures.Measure(); break;
    case ["message-server"]: MessageFigures.Serve(); break;
    case ["echo-server"]: MessageFigures.ServeEcho(); break;
    case ["view"]: FirstViewFigures.Measure(); break;
    case ["views"]: OtherViewsFigures.Measure(); break;
    case ["room"]: RoomFigures.Measure(); break;
    case ["toys"]: ManyToysFigures.Measure(); break;
    case ["discover"]: DiscoverFigures.Measure(); break;
    case ["content"]: ContentFigures.Measure(); break;
    case ["models"]: ModelFigures.Measure(); break;
    // The slice takes any number of files, none included: a plain `drop` passes an empty array.
    case ["drop", .. string[] files]: DropFigures.Measure(files); break;
    case ["grass"]: GrassFigures.Measure(); break;
    case ["page"]: PageFigures.Measure(); break;
    case ["heavy"]: HeavyModelFigures.Measure(); break;
    case ["voxels"]: VoxelFigures.Measure(); break;
    case ["services"]: ServiceFigures.Measure(); break;
    case ["fields"]: FieldFigures.Measure(); break;
    case ["edits"]: EditFigures.Measure(); break;
    case ["strokes"]: StrokeFigures.Measure(); break;
    case ["films"]: FilmFigures.Measure(); break;
    case ["scan"]: ScanFigures.Measure(); break;
    case ["flight"]: FlightFigures.Measure(); break;
    // A count that is no whole number makes int.Parse throw; it does not fall through to the
    // switcher.
    case ["heap", string toys]: HeapFigures.Measure(int.Parse(toys), 100); break;
    case ["load", string toys]: LoadFigures.Measure(int.Parse(toys)); break;
    case ["keep", string toys]: KeepFigures.Measure(int.Parse(toys)); break;
    case ["crowd"]: CrowdedFigures.Measure(); break;
    case ["group", string toys]: GroupFigures.Measure(int.Parse(toys)); break;
    case ["spot", string toys]: SpotFigures.Measure(int.Parse(toys)); break;
    case ["spot", string toys, string kind]: SpotFigures.Measure(int.Parse(toys), Enum.Parse<ToysItems>(kind)); break;
    // The arguments are handed on, so BenchmarkDotNet's own options work here.
    default: BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args); break;
}

/*
 * Holds each model as a voxel size and a text that stays unread until VoxelFigure.Spawn parses it,
 * which it does on each call. A misspelt colour or a broken range therefore shows only when that
 * figure is spawned. The order of parts matters, since a later part replaces the voxels it shares
 * with an earlier one. Fronts lie towards +z, and the yaw given to Spawn turns them.
 */
namespace Brelun.VoxelEngine;

/// <summary>The voxel models of the first scene, and two that people look for.</summary>
internal static class Figures
{
    /// <summary>
    /// The ranges span x -7:7, y 0:31 and z -5:5, so the grid is 15 x 32 x 11 voxels, or 0.12 x
    /// 0.256 x 0.088 in size. The two crossing brick boxes at y 20:21 make a rim without corners,
    /// and the soil has to follow them to show at y 21.
    /// </summary>
    internal static readonly VoxelFigure Robot = new(0.0080f,
        """
        2 ink 2:4 0:1 -2:3; 2 dough 2:3 2:3 -1:1; 2 sky 6:7 6:10 -1:1; 2 ink 6:7 4:5 -1:1; cream -5:5 4:11 -3:3 c;
        dough -4:4 4 -3:3; gold -1:1 6:9 4; gold -2:2 7:8 4; ink 0 8:9 4; ink -2:2 12 -1:1; clay -6:6 13:19 -4:4 c;
        brick -7:7 20:21 -4:4; brick -6:6 20:21 -5:5; soil -5:5 21 -3:3; ink -4:4 14:18 4; 2 screen 2:3 16:17 4;
        screen -1:1 15 4; stem 0 22:27 0; leaf 1 23 -1:1; leaf 2 24 -1:1; leaf 3 25 -1:1; leaf 4 25 -1:0; leaf -1 24 -1:1;
        leaf -2 25 -1:1; leaf -3 26 -1:1; leaf -4 26 0:1; leaf -3:-2 22:23 2; pink -2:2 28:30 -1:1; pink -1:1 27:31 -1:1;
        gold -1:1 28:30 2
        """);

    /// <summary>An owl that stands on whole soles; a ball stays on its head between ears and brows.</summary>
    internal static readonly VoxelFigure Owl = new(0.0076f,
        """
        blue -6:6 1:17 -4:5 e; cream -4:4 2:6 5; cream -3:3 1:7 5; 2 mist 1 2 5; 2 mist 3 2 5; mist 0 4 5; 2 mist 2 4 5;
        2 mist 4 4 5; 2 mist 1 6 5; 2 mist 3 6 5; 2 navy 7 4:10 -3:3; 2 navy 7 3 -2:1; 2 navy 7 2 -2:-1; 2 cream 1:5 12:15 5;
        2 cream 2:4 11:16 5; 2 ink 2:3 12:14 5; white 2 14 5; white -3 14 5; 2 navy 6:7 17:18 -1:2; 2 navy 6:7 19 0:1;
        2 navy 7 20 0:1; blue -2:2 18 4; blue -2:2 18 -3; 2 gold 2:4 0 -3:6; 2 gold 2 0 7; 2 gold 4 0 7; gold 0 13 5;
        gold 0 11:12 6; gold 0 11 7;
        coral -7:7 8:9 -4:5; coral -6:6 8:9 -5:6; coral -5:-3 3:8 6; cream -5:-3 5 6; coral -5 2 6; coral -3 2 6
        """, ChunkSize: 6);

    /// <summary>
    /// The cream layers from y 12 up must come before the plum and grape rows: at y 12 cream fills
    /// x -6:6, and grape then paints over 5:6 and its mirror image -6:-5. The clay column comes
    /// last because it cuts through the row at y 14.
    /// </summary>
    internal static readonly VoxelFigure Snail = new(0.0086f,
        """
        moss -3:3 0 -12:13; moss -4:4 0:1 -10:11; pear -3:3 1:2 -11:12; pear -2:2 1:8 9:12; pear -1:1 1:8 8:13;
        pear -3:3 8:13 8:13 e; leafy 0 10 13; 2 leafy 1 11 13; 2 blush 3 10 12; 2 moss 2 14:16 11; 2 cream 2:3 17:19 10:12;
        2 ink 2 17:18 12; 2 ink 3 17:18 12; cream -5:5 3:11 -8:4; 2 bark 5 3:11 -8; 2 bark 5 3:11 -2; 2 bark 5 3:11 4;
        2 bark 5 3 -8:4; 2 bark 5 11 -8:4; bark -5:5 3 -8; bark -5:5 3 4; bark -5:5 11 -8; bark -5:5 11 4; 2 amber 5 6:9 0:2;
        2 amber 5 6:9 -6:-4; amber -1:1 6:9 4; teal -1:1 4:8 -8; gold 1 6 -8; cream -6:6 12:12 -8:4; cream -5:5 13:13 -8:4;
        cream -4:4 14:14 -8:4; cream -3:3 15:15 -8:4; cream -2:2 16 -8:4; 2 plum 6:7 11 -9:5; 2 grape 5:6 12 -9:5;
        2 plum 4:5 13 -9:5; 2 grape 3:4 14 -9:5; 2 plum 2:3 15 -9:5; 2 grape 1:2 16 -9:5; plum -1:1 17 -9:5; grape 0 18 -9:5;
        clay 3:4 14:20 -6:-5; cream 3:4 20 -6:-5
        """);

    /// <summary>
    /// A single number is both ends of its range, so it already counts as one end. In "pink -2:2 27
    /// -2:2 e" each voxel on the rim thus has two or more and is left out, which leaves 3 x 3
    /// voxels.
    /// </summary>
    internal static readonly VoxelFigure Cactus = new(0.0080f,
        """
        clay -4:4 0:5 -4:4 c; brick -5:5 5:7 -5:5 c; soil -4:4 7 -4:4 c; leaf -3:3 8:25 -3:3 e; leaf -2:2 26 -2:2;
        leaf 4:6 13:15 -1:1; leaf 6:8 14:21 -1:1 e; leaf 7 22 0; leaf -6:-4 17:19 -1:1; leaf -8:-6 18:24 -1:1 e; leaf -7 25 0;
        2 stem 3 8:25 -1; 2 stem 3 8:25 1; 2 stem 1 8:25 3; pink -2:2 27 -2:2 e; pink -1:1 28 -1:1; gold 0 29 0;
        2 ink 1:2 18:19 4; 2 blush 3 16 3; ink 0 16 4
        """);

    /// <summary>
    /// Two overlapping boxes round the body: the second is one voxel shorter at both ends of x and
    /// z, and one longer at both ends of y. The lowest y is 1, so Spawn places the whale one voxel
    /// above the given position.
    /// </summary>
    internal static readonly VoxelFigure Whale = new(0.0080f,
        """
        blue -7:7 2:12 -8:10 e; blue -6:6 1:13 -7:9 e; mist -6:6 1:3 -7:9 e; mist -5:5 2:5 10:11 e; navy -4:4 5:10 -12:-9 e;
        navy -2:2 7:11 -15:-12; 2 navy 1:6 11:12 -18:-14 e; 2 navy 5:8 12:13 -19:-16 e; 2 navy 8:10 3:4 0:4; 2 navy 9:12 2:3 -1:3;
        2 white 7 8:9 6:7; 2 ink 8 8:9 6:7; 2 blush 8 6 7; mist 0 14:17 2; mist -1:1 18 2; 2 mist 2 17:18 2; 2 mist 3 15:16 2
        """);

    /// <summary>
    /// A range of two numbers has no inside. In "2 bark 7:8 11:19 3:7 e" both 7 and 8 count as
    /// ends, so only y 12:18 and z 4:6 remain of each ear.
    /// </summary>
    internal static readonly VoxelFigure Dog = new(0.0080f,
        """
        2 amber 3:4 0:4 3:5; 2 amber 3:4 0:4 -8:-6; 2 cream 2:4 0 3:6; 2 cream 2:4 0 -8:-5; amber -5:5 4:11 -9:6 e; cream -3:3 4 -8:5;
        amber -1:1 11:15 -10:-9; cream -1:1 16:17 -10:-9; amber -6:6 11:21 1:10 e; cream -4:4 10:15 11:13 e; cream -1:1 16:20 11;
        ink -1:1 14:15 14; pink -1:1 9:10 13; 2 ink 3:4 16:18 11; 2 white 4 18 11; 2 bark 7:8 11:19 3:7 e; 2 bark 6:7 19:20 3:7;
        coral -5:5 10 0:6; gold 0 8:9 7
        """);

    /// <summary>
    /// The brick bands carry no "e", so they also fill voxels that the body's own "e" left out,
    /// such as x 4, y 10, z -6. The tail at x -1:0 isn't doubled; a "2" would widen it to -1:1.
    /// </summary>
    internal static readonly VoxelFigure Cat = new(0.0080f,
        """
        2 clay 2:3 0:4 3:4; 2 clay 2:3 0:4 -8:-7; 2 cream 2:3 0 3:5; 2 cream 2:3 0 -8:-6; clay -4:4 4:10 -9:5 e; brick -4:4 5:10 -6;
        brick -4:4 5:10 -3; brick -4:4 5:10 0; cream -2:2 4 -8:4; clay -6:6 9:18 1:9 e; 2 clay 3:6 19 4:6; 2 clay 4:6 20 4:6;
        2 clay 5:6 21:22 4:6; 2 pink 4:5 19:20 7; brick 0 16:18 10; 2 brick 2 17:18 10; cream -2:2 10:12 10:11; pink 0 12 12;
        2 leaf 3:4 13:15 10; 2 ink 3 13:15 10; 2 cream 7:8 11 9; 2 cream 7:8 13 9; clay -1:0 9:20 -11:-10; cream -1:0 21:23 -11:-10;
        brick -1:0 12:13 -11:-10; brick -1:0 16:17 -11:-10
        """);
}

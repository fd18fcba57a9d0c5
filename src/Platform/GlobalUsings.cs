global using System.Diagnostics.CodeAnalysis;
global using System.Numerics;
global using Platform.Maths;
global using Platform.Scene;
global using Platform.Graphics;
global using Platform.Physics;

global using System.Numerics;
global using Platform;
global using Platform.Graphics;
global using Platform.Maths;
global using Platform.Scene;
global using Texture = Platform.Graphics.Texture;

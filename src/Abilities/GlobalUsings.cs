global using System.Diagnostics.CodeAnalysis;
global using System.Numerics;
global using Engine.Application;
global using Engine.Maths;
global using Engine.Scene;

global using System.Numerics;
global using Engine.Application;
global using Engine.Hosting;
global using Engine.Scene;
global using GAS;
global using GAS.General;
global using GAS.Runtime;

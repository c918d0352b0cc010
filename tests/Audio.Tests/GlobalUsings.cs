global using System.Numerics;
global using Engine.Application;
global using Engine.Audio;
global using Engine.Scene;
global using Tovin.Extension;
global using Tovin.NuvoAudio;
global using Tovin.NuvoAudio.Data;
global using Tovin.NuvoAudio.Runtime;

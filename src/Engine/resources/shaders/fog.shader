{ "name": "Stage/Fog",
  "properties": { "_BlitDepth": "white", "_FogColor": [0.75, 0.82, 0.9, 1], "_FogStart": 50, "_FogEnd": 300 },
  "passes": [ { "vertex": "copy.vert", "fragment": "fog.frag", "cull": "off", "depthTest": "always", "depthWrite": false } ] }

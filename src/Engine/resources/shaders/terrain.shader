{ "name": "Stage/Terrain", "queue": 2000, "keywords": ["_TEXTUREENABLED_ON", "_MAIN_LIGHT_SHADOWS"],
  "properties": { "_MainTex": "white", "_Color": [1, 1, 1, 1], "_Tiling": [1, 1, 1, 1], "_LerpValue": 0 },
  "passes": [ { "tag": "UniversalForward", "vertex": "lit.vert", "fragment": "terrain.frag" } ] }

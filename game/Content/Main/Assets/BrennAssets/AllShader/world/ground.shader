{ "name": "Outpost/Ground", "queue": 2100, "keywords": ["_TEXTUREENABLED_ON", "_MAIN_LIGHT_SHADOWS"],
  "properties": { "_MapTex": "white", "_MainTex": "gray", "_Tiling": [1, 1, 1, 1], "_LerpValue": 0 },
  "passes": [ { "tag": "UniversalForward", "vertex": "lit.vert", "fragment": "ground.frag" } ] }

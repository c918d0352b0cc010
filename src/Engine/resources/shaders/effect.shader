{ "name": "Stage/Effect", "queue": 3000,
  "properties": { "_MainTex": "white", "_TintColor": [1, 1, 1, 1], "_ClipRect": [-1e9, -1e9, 1e9, 1e9],
    "_MinX": -1e9, "_MinY": -1e9, "_MaxX": 1e9, "_MaxY": 1e9 },
  "passes": [ { "tag": "UniversalForward", "vertex": "effect.vert", "fragment": "effect.frag",
    "blend": "alpha", "cull": "off", "depthWrite": false } ] }

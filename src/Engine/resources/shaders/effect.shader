{ "name": "Stage/Effect", "queue": 3000,
  "properties": { "_MainTex": "white", "_TintColor": [1, 1, 1, 1], "_ClipRect": [-9999, -9999, 9999, 9999],
    "_MinX": -9999, "_MinY": -9999, "_MaxX": 9999, "_MaxY": 9999 },
  "passes": [ { "tag": "UniversalForward", "vertex": "effect.vert", "fragment": "effect.frag",
    "blend": "alpha", "cull": "off", "depthTest": "less", "depthWrite": false } ] }

{ "name": "Stage/Outline", "keywords": ["BAKED", "_ALPHATEST_ON"],
  "properties": { "_OutlineColor": [1, 0.8, 0.2, 1], "_OutlineWidth": 2, "_OutlineMask": "white" },
  "passes": [ { "tag": "UniversalForward", "vertex": "outline.vert", "fragment": "outline.frag", "cull": "off", "depthTest": "less", "copies": 8 } ] }

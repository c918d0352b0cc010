{ "name": "Hidden/OutlineMask", "keywords": ["BAKED", "_ALPHATEST_ON"],
  "passes": [ { "tag": "UniversalForward", "vertex": "outline-mask.vert", "fragment": "outline-mask.frag", "cull": "off", "depthWrite": false } ] }

{ "name": "Outpost/Ornament", "keywords": ["_MAIN_LIGHT_SHADOWS"], "properties": { "_MapTex": "white" },
  "passes": [ { "tag": "UniversalForward", "vertex": "ornament.vert", "fragment": "ornament.frag" } ] }

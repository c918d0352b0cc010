{ "name": "Outpost/Landmark", "keywords": ["_MAIN_LIGHT_SHADOWS"],
  "passes": [
    { "tag": "UniversalForward", "vertex": "lit.vert", "fragment": "landmark.frag" },
    { "tag": "ShadowCaster", "vertex": "caster.vert", "fragment": "depth.frag", "colorWrite": false },
    { "tag": "PreZ", "vertex": "lit.vert", "fragment": "depth.frag", "colorWrite": false } ] }

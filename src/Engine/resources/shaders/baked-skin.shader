{ "name": "Stage/BakedSkin", "queue": 2000, "keywords": ["_ALPHATEST_ON", "_MAIN_LIGHT_SHADOWS"], "define": ["BAKED"],
  "properties": { "_MainTex": "white", "_Color": [1, 1, 1, 1], "_Cutoff": 0.5, "_FlagColor": [0, 0, 0, 0], "_FlagWeight": 1,
    "_DissolveColor": [1, 0.5, 0, 1], "_SkinningTex": "clear",
    "_CurFramIndex": 0, "_HorizontalPlane": 0, "_Dissolve": 0 },
  "perInstance": ["_CurFramIndex", "_HorizontalPlane", "_Dissolve"],
  "passes": [
    { "tag": "UniversalForward", "vertex": "lit.vert", "fragment": "lit.frag" },
    { "tag": "ShadowCaster", "vertex": "caster.vert", "fragment": "depth.frag", "colorWrite": false },
    { "tag": "UniqueShadowCaster", "vertex": "unique-caster.vert", "fragment": "depth.frag", "colorWrite": false },
    { "tag": "PlannarShadow", "vertex": "planar-shadow.vert", "fragment": "planar-shadow.frag",
      "blend": "alpha", "cull": "off", "depthTest": "less", "depthWrite": true },
    { "tag": "PreZ", "vertex": "lit.vert", "fragment": "depth.frag", "colorWrite": false } ] }
